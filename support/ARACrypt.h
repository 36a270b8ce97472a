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

    // An empty text selects a built-in default key.
    void LoadKey(const QString& keyText);
    // The text as it was given to LoadKey.
    void GetKeyText(QString& keyText) const { keyText = keyText_; }
    // Transforms one byte with the next byte of the key stream. A byte that would become 0 stays as it is, so that
    // texts never get an end in their middle.
    void ApplyToByte(quint8& byte);

private:
    // Three shift registers.
    struct KeyStream
    {
        quint32 a = 0x13579BDF;
        quint32 b = 0x2468ACE0;
        quint32 c = 0xFDB97531;

        void applyTo(quint8& byte);
    };

    QString keyText_;
    KeyStream stream_;
};
