#include "support/ARACrypt.h"

namespace {

constexpr int kKeyLength = 12;
const char kDefaultKey[] = "\x5E\x7A\x9C\x0B\x6D\x2F\x8E\x41\xA3\xB7\xC9\x5D";

// Four key characters as one register, the first one on top. Characters count as signed bytes: one of 0x80 and above
// also sets every bit above its own.
quint32 registerFromKey(const QByteArray& key, int first, quint32 seed)
{
    quint32 value = 0;
    for (int i = first; i < first + 4; ++i)
        value = value << 8 | static_cast<quint32>(static_cast<signed char>(key[i]));
    return value == 0 ? seed : value;
}

} // namespace

const QString& ARACrypt::showFileKey()
{
    static const QString key = QStringLiteral("MorwenTally");
    return key;
}

const QString& ARACrypt::legacyKey()
{
    static const QString key = QStringLiteral("Harrowgate-Plumbel");
    return key;
}

void ARACrypt::ApplyKeyStream(const QString& keyText, QByteArray& data)
{
    LoadKey(keyText);
    for (char& byte : data) {
        auto changed = static_cast<quint8>(byte);
        ApplyToByte(changed);
        byte = static_cast<char>(changed);
    }
}

void ARACrypt::LoadKey(const QString& keyText)
{
    keyText_ = keyText;
    QString working = keyText.isEmpty() ? QString::fromUtf8(kDefaultKey, kKeyLength) : keyText;
    // A short text is repeated from its start.
    for (int i = 0; working.size() < kKeyLength; ++i)
        working += working[i];

    QByteArray key;
    for (QChar character : working.leftRef(kKeyLength))
        key += character.toLatin1();
    a_.value = registerFromKey(key, 0, 0x13579BDF);
    b_.value = registerFromKey(key, 4, 0x2468ACE0);
    c_.value = registerFromKey(key, 8, 0xFDB97531);
}

// These steps run eight times for every byte of a show, with bits that no processor can foresee: hence masks in place
// of branches. A mask is all ones for a bit that is set.
inline quint32 ARACrypt::Register::lowBitMask() const
{
    return 0 - (value & 1);
}

inline void ARACrypt::Register::clock(quint32 enabled)
{
    const quint32 bit = lowBitMask();
    const quint32 shifted = (value ^ (feedback & bit)) >> 1;
    const quint32 next = (shifted & (clearMask | bit)) | (setMask & bit);
    value ^= (value ^ next) & enabled;
}

void ARACrypt::ApplyToByte(quint8& byte)
{
    quint32 bitB = b_.lowBitMask();
    quint32 bitC = c_.lowBitMask();
    quint32 key = 0;
    // The first register decides in each step which of the other two moves on and gives a new bit.
    for (int i = 0; i < 8; ++i) {
        const quint32 movesB = a_.lowBitMask();
        a_.clock(~0u);
        bitB ^= (bitB ^ b_.lowBitMask()) & movesB;
        b_.clock(movesB);
        bitC ^= (bitC ^ c_.lowBitMask()) & ~movesB;
        c_.clock(~movesB);
        key = key << 1 | ((bitB ^ bitC) & 1);
    }
    if (byte != key) byte ^= static_cast<quint8>(key);
}
