/*
 * Counts and opens MIDI ports through RtMidi's ALSA side. Opening builds the object, hooks its
 * handler to the library's callback and only then connects the port, so that no message comes
 * before there is somebody to take it. The library's exceptions end here, as a count of 0 or as
 * null with a text.
 */
#include "app/input/MidiInput.h"

#include <QFile>

#include <RtMidi.h>

namespace {

constexpr char kClientName[] = "RtMidi Input Client";

// The sequencer's file tells whether the system has MIDI at all; asking the library would fill the terminal with
// complaints where it has none.
bool hasSequencer()
{
    return QFile::exists("/dev/snd/seq");
}

} // namespace

MidiInput::MidiInput(Handler handler) : handler_(std::move(handler)) {}

MidiInput::~MidiInput() = default;

int MidiInput::portCount()
{
    if (!hasSequencer()) return 0;
    try {
        return static_cast<int>(RtMidiIn(RtMidi::LINUX_ALSA, kClientName).getPortCount());
    } catch (const RtMidiError&) {
        return 0;
    }
}

std::unique_ptr<MidiInput> MidiInput::open(int port, Handler handler, QString* error)
{
    try {
        std::unique_ptr<MidiInput> input(new MidiInput(std::move(handler)));
        input->input_ = std::make_unique<RtMidiIn>(RtMidi::LINUX_ALSA, kClientName);
        // The lambda captures nothing, as a plain function pointer is wanted. The object comes as
        // user data, and its address outlasts the move to the caller.
        input->input_->setCallback([](double, std::vector<unsigned char>* message,
                                      void* self) { static_cast<MidiInput*>(self)->handler_(*message); },
                                   input.get());
        input->input_->openPort(static_cast<unsigned>(port), "RtMidi Input");
        return input;
    } catch (const RtMidiError& failure) {
        *error = QString::fromStdString(failure.getMessage());
        return nullptr;
    }
}
