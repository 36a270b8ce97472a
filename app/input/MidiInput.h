// One open MIDI input port. Owned by the application object; its messages arrive in the MIDI library's thread.
#pragma once

#include <QString>

#include <functional>
#include <memory>
#include <vector>

class RtMidiIn;

class MidiInput
{
public:
    using Handler = std::function<void(const std::vector<unsigned char>& message)>;

    ~MidiInput();

    // How many ports there are; 0 on a machine without MIDI.
    static int portCount();
    // Opens a port; null with the reason in `error` when that fails.
    static std::unique_ptr<MidiInput> open(int port, Handler handler, QString* error);

private:
    explicit MidiInput(Handler handler);

    Handler handler_;
    std::unique_ptr<RtMidiIn> input_;
};
