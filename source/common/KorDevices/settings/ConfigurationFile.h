#pragma once

#include <cstdint>
#include <vector>

class VAK_KorDevice;

// The settings that a model keeps as a file in the device's own storage, "Show1\conf.ini": a copy, read when it is
// first needed. Where the device has no such file the model's defaults stand in; they are written only when a setting
// was edited. A part of the model.
class ConfigurationFile
{
public:
    // What becomes of a file that is shorter than the defaults.
    enum class ShortFile { Ignored, FilledWithZeros };

    ConfigurationFile(VAK_KorDevice* device, std::vector<std::uint8_t> defaults,
                      ShortFile shortFile = ShortFile::Ignored);

    // Reads the file unless that was done; true when it did. When the read fails it stays unloaded.
    bool load();
    bool isLoaded() const { return !bytes.empty(); }
    std::vector<std::uint8_t>& getBytes() { return bytes; }
    const std::vector<std::uint8_t>& getBytes() const { return bytes; }
    // The next commit writes the file.
    void setChanged();
    // An edit could not be kept because the file can't be read: the next commit fails.
    void setEditLost();
    // Drops the copy with its edits.
    void forget();
    // Sets `written` when it wrote to the device. What could not be written waits for the next commit.
    bool commit(bool& written);

private:
    VAK_KorDevice* const device;
    const std::vector<std::uint8_t> defaults;
    const ShortFile shortFile;
    std::vector<std::uint8_t> bytes; // empty while not loaded
};
