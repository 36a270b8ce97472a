#pragma once

#include "devices/interfaces/VAK_FileManagerInterface.h"
#include "runtime/VAK_Error.h"

#include <cstdint>
#include <iterator>
#include <map>
#include <string>
#include <vector>

// The files in a simulated device's storage. A device derives from it and hands it out as its file store.
class SimulatedFileStore : public VAK_FileManagerInterface
{
public:
    std::map<std::string, std::vector<unsigned char>> files;
    bool diskFull = false; // writing fails

    using VAK_FileManagerInterface::writeFile;
    bool writeFile(const std::string& path, std::istream& data, std::uint64_t) override
    {
        if (diskFull) return false;
        files[path].assign(std::istreambuf_iterator<char>(data), {});
        return true;
    }
    bool readFile(const std::string& path, std::vector<unsigned char>& data) override
    {
        data = files[path];
        if (data.empty()) createError(VAK_FileNotFound);
        return !data.empty();
    }
    bool vendorCommand23() override { return false; }
    std::uint64_t getStorageSize() override { return 0; }
};
