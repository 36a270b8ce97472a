// The byte scrambler of the system's files: shows and fixture libraries are stored through it. A key stream from three
// shift registers is combined with the data, so the same call scrambles and unscrambles. Made on the stack for one
// operation; nothing is shared.
#pragma once

#include <QByteArray>
#include <QString>

class ARACrypt
{
public:
    // The key of show files.
    static const QString& showFileKey();
    // The key of fixture libraries, and of shows that an interface keeps.
    static const QString& legacyKey();

    // Loads the key, then transforms the data in place. Every call starts the key stream afresh.
    void ApplyKeyStream(const QString& keyText, QByteArray& data);

    // An empty text stands for a built-in default key.
    void LoadKey(const QString& keyText);
    // The text as it was given to LoadKey.
    void GetKeyText(QString& keyText) const { keyText = keyText_; }
    // Transforms one byte with the next byte of the key stream. A byte that would become 0 stays as it is, so that
    // texts never get an end in their middle.
    void ApplyToByte(quint8& byte);

private:
    struct Register
    {
        quint32 value;
        quint32 feedback;
        quint32 clearMask;
        quint32 setMask;

        quint32 lowBitMask() const;
        // Moves on by one step where `enabled` is all ones, and stays where it is 0.
        void clock(quint32 enabled);
    };

    QString keyText_;
    Register a_{0x13579BDF, 0x80000062, 0x7FFFFFFF, 0x80000000};
    Register b_{0x2468ACE0, 0x40000020, 0x3FFFFFFF, 0xC0000000};
    Register c_{0xFDB97531, 0x10000002, 0x0FFFFFFF, 0xF0000000};
};
