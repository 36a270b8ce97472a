#include "Core/show/CControlMessage.h"

namespace {

// Spreads the seven bits of a MIDI value over the eight bits of a DMX level: 127 becomes 255.
constexpr double kMidiToLevel = 2.008;

constexpr int kTypeShift = 24;
constexpr quint32 kIdMask = 0xFFFFFF;
// The id of a MIDI command begins with its status byte, whose top bit is set.
constexpr int kFirstMidiKey = 0x800000;
// The status byte without its channel.
constexpr int kMidiStatus = 0xF00000;
constexpr int kNoteOff = 0x800000;
constexpr int kNoteOn = 0x900000;
constexpr int kProgramChange = 0xC00000;
constexpr int kPitchBend = 0xE00000;

} // namespace

// Registered here, since no message can then reach a queued signal before its type is known.
CControlMessage::CControlMessage()
{
    static const int registered = qRegisterMetaType<CControlMessage>("CControlMessage");
    Q_UNUSED(registered)
}

void CControlMessage::assign(int newId, int newValue, int newSource, int newType)
{
    id = newId;
    value = newValue;
    source = newSource;
    type = newType;
}

void CControlMessage::set(const CControlMessage& other)
{
    assign(other.id, other.value, other.source, other.type);
}

void CControlMessage::clear()
{
    assign(0, 0, NoSource, NoElement);
}

void CControlMessage::setKeyboard(int keyCode)
{
    assign(keyCode, 0, Keyboard, NoElement);
}

void CControlMessage::setKeyboard(const QString& keyText, int newValue)
{
    if (!keyText.isEmpty()) assign(keyText.front().unicode(), newValue, Keyboard, NoElement);
}

void CControlMessage::setMidiBytes(int status, int data1, int data2)
{
    setMidi((status & 0xFF) << 16 | (data1 & 0xFF) << 8 | (data2 & 0xFF));
}

void CControlMessage::setMidi(int packed)
{
    // Some pads are let go with a message of its own, others by pressing them with the value 0.
    if ((packed & kMidiStatus) == kNoteOff) packed = kNoteOn | (packed & 0x0FFF00);
    // Many controllers send their faders as pitch bends. These have no number: the first byte is the fine half of a
    // position, and the second the coarse one.
    const bool hasNumber = (packed & kMidiStatus) != kPitchBend;
    assign(packed & (hasNumber ? 0xFFFF00 : 0xFF0000), static_cast<int>((packed & 0xFF) * kMidiToLevel), Midi,
           NoElement);
}

void CControlMessage::setRemote(int elementType, int elementId, int newValue)
{
    assign(elementId, newValue, Remote, elementType);
}

void CControlMessage::setRemoteKey(int key)
{
    const auto bits = static_cast<quint32>(key);
    assign(static_cast<int>(bits & kIdMask), 0, Remote, static_cast<int>(bits >> kTypeShift));
}

void CControlMessage::setInterfaceInput(int portValue)
{
    assign(portValue, 0, InterfaceInput, NoElement);
}

int CControlMessage::getKey() const
{
    return static_cast<int>((static_cast<quint32>(type) << kTypeShift) + static_cast<quint32>(id));
}

void CControlMessage::setKey(int key)
{
    if (key >> kTypeShift)
        setRemoteKey(key);
    else if (key >= kFirstMidiKey)
        setMidi(key);
    else
        setKeyboard(key);
}

bool CControlMessage::hasLevel() const
{
    return source != Midi || (id & kMidiStatus) != kProgramChange;
}

QString CControlMessage::keyText() const
{
    return source == Keyboard ? QString(QChar(static_cast<ushort>(id))) : QStringLiteral("");
}
