// One control event, whatever it comes from: a key, a MIDI message, an element of the remote-control app, the input
// ports of the interface. Learnable controls compare it with the commands they have learned; learned commands are kept
// as messages too, and their key is what files store. A plain value that travels between threads in queued signals.
#pragma once

#include <QMetaType>
#include <QString>

class CControlMessage
{
public:
    enum Source { NoSource = 0, Keyboard = 1, Midi = 2, Remote = 3, InterfaceInput = 4 };
    enum RemoteType { NoElement = 0, Slider = 1, Button = 2, ColorWheel = 3, Point = 4, Dial = 5 };
    enum Event { Down = 0, Move = 1, Up = 2 };

    CControlMessage();

    // Takes over another message but keeps the own event: a control stores what was operated, not the gesture.
    void set(const CControlMessage& other);
    // Back to "nothing learned"; the event stays.
    void clear();

    void setKeyboard(int keyCode);
    // An empty text changes nothing.
    void setKeyboard(const QString& keyText, int newValue);
    void setMidiBytes(int status, int data1, int data2);
    // status << 16 | data1 << 8 | data2, the layout of the stored key.
    void setMidi(int packed);
    void setRemote(int elementType, int elementId, int newValue);
    void setRemoteKey(int key);
    void setInterfaceInput(int portValue);

    // Identifies a learned command and is the stored form of one: the element type in the top byte, the id below.
    int getKey() const;
    // The command of a stored key, from any source.
    void setKey(int key);
    bool isNull() const { return getKey() == 0; }
    // False when a MIDI key or controller is let go, which many of them tell by the value 0. Buttons, scenes and
    // presets obey only presses.
    bool isPress() const { return source != Midi || value != 0 || !hasLevel(); }
    // False for a MIDI program change, which is always a press.
    bool hasLevel() const;
    // The character of a keyboard message; empty for every other source.
    QString keyText() const;

    int getValue() const { return value; }
    int getSource() const { return source; }
    int getType() const { return type; }
    int getEvent() const { return event; }

    // Whether the same control was operated; level, source and event are not compared.
    bool operator==(const CControlMessage& other) const { return type == other.type && id == other.id; }
    bool operator!=(const CControlMessage& other) const { return !(*this == other); }

    int id = 0;
    int value = 0;
    int source = NoSource;
    int type = NoElement;
    int event = Move;

private:
    void assign(int newId, int newValue, int newSource, int newType);
};

Q_DECLARE_METATYPE(CControlMessage)
