#include "support/ARACrypt.h"

#include <QtConcurrentMap>

#include <algorithm>
#include <array>
#include <vector>

namespace {

constexpr int kKeyLength = 12;
const char kDefaultKey[] = "\x5E\x7A\x9C\x0B\x6D\x2F\x8E\x41\xA3\xB7\xC9\x5D";

// A show can have a hundred million bytes, and each takes eight steps of the registers: tables do the eight at once.
constexpr int kSteps = 8;
// As many bytes are one processor's work at a time.
constexpr int kPieceLength = 1 << 20;

// A shift register: the bit that falls out comes back at the feedback bits and fills the top ones.
class Register
{
public:
    constexpr Register(quint32 feedback, quint32 topBits) : feedback_(feedback), topBits_(topBits)
    {
        for (quint32 low = 0; low < 256; ++low) {
            quint32 value = low;
            for (int i = 0; i < kSteps; ++i) {
                low_[i][low] = value;
                bits_[low] = static_cast<quint8>(bits_[low] | (value & 1) << i);
                value = step(value);
            }
            low_[kSteps][low] = value;
        }
        quint32 value = kHighBits;
        for (quint32& high : high_) {
            high = value;
            value = step(value);
        }
    }

    // The bits that fall out in the next eight steps, the first one lowest.
    constexpr quint8 bits(quint32 value) const { return bits_[value & 0xFF]; }
    // The value after up to eight steps. What the low byte becomes and what the other bits become add up.
    constexpr quint32 moved(quint32 value, int steps) const
    {
        return low_[steps][value & 0xFF] ^ (((value & kHighBits) >> steps) & high_[steps]);
    }
    // The value after any number of steps. It is the sum of what becomes of the single bits, and from what so many
    // steps make of them follows what twice as many do.
    quint32 after(quint32 value, int steps) const
    {
        using Bits = std::array<quint32, 32>;
        const auto sum = [](const Bits& bits, quint32 chosen) {
            quint32 result = 0;
            for (int i = 0; i < 32; ++i)
                if (chosen >> i & 1) result ^= bits[i];
            return result;
        };
        Bits bits;
        for (int i = 0; i < 32; ++i)
            bits[i] = step(1U << i);
        for (; steps > 0; steps /= 2) {
            if (steps % 2) value = sum(bits, value);
            const Bits before = bits;
            for (quint32& bit : bits)
                bit = sum(before, bit);
        }
        return value;
    }

private:
    static constexpr quint32 kHighBits = 0xFFFFFF00;

    constexpr quint32 step(quint32 value) const
    {
        const quint32 bit = 0 - (value & 1);
        return (((value ^ (feedback_ & bit)) >> 1) & ~topBits_) | (topBits_ & bit);
    }

    quint32 feedback_;
    quint32 topBits_;
    quint8 bits_[256]{};
    quint32 low_[kSteps + 1][256]{};
    quint32 high_[kSteps + 1]{};
};

constexpr Register kA(0x80000062, 0x80000000);
constexpr Register kB(0x40000020, 0xC0000000);
constexpr Register kC(0x10000002, 0xF0000000);

// What a register that moves only in some of eight steps shows in each of them: the bit it gave last.
struct HeldBits
{
    quint8 after[256][256]{}; // by the steps in which it moves and the bits it gives; the first step is the highest bit
    quint8 moves[256]{};      // how often it moves

    HeldBits()
    {
        for (int steps = 0; steps < 256; ++steps)
            for (int bits = 0; bits < 256; ++bits) {
                int given = 0;
                int held = bits & 1;
                int shown = 0;
                for (int i = 0; i < kSteps; ++i) {
                    if (steps >> i & 1) held = bits >> given++ & 1;
                    shown = shown << 1 | held;
                }
                after[steps][bits] = static_cast<quint8>(shown);
                moves[steps] = static_cast<quint8>(given);
            }
    }
};
const HeldBits kHeldBits;

// How often the second register moves during a whole piece, by the first one's value at its start.
int countMovesOfB(quint32 a)
{
    // Four places at a time: each step waits for the one before.
    constexpr int kPlaces = 4;
    quint32 places[kPlaces] = {a};
    for (int i = 1; i < kPlaces; ++i)
        places[i] = kA.after(places[i - 1], kPieceLength / kPlaces * kSteps);
    int moves = 0;
    for (int i = 0; i < kPieceLength / kPlaces; ++i)
        for (quint32& place : places) {
            moves += kHeldBits.moves[kA.bits(place)];
            place = kA.moved(place, kSteps);
        }
    return moves;
}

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

// The first register decides in each step which of the other two moves on and gives a new bit; a key bit is the sum of
// the two bits given last.
inline void ARACrypt::KeyStream::applyTo(quint8& byte)
{
    const quint8 movesB = kA.bits(a);
    const quint8 movesC = static_cast<quint8>(~movesB);
    const quint8 key = kHeldBits.after[movesB][kB.bits(b)] ^ kHeldBits.after[movesC][kC.bits(c)];
    a = kA.moved(a, kSteps);
    b = kB.moved(b, kHeldBits.moves[movesB]);
    c = kC.moved(c, kHeldBits.moves[movesC]);
    if (byte != key) byte ^= key;
}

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

// The pieces of a large show are several processors' work. Where the registers stand at the start of a piece follows
// from how often the first one let the second one move before.
void ARACrypt::ApplyKeyStream(const QString& keyText, QByteArray& data)
{
    struct Piece
    {
        char* bytes;
        int length;
        KeyStream stream;
        int movesOfB;
    };
    LoadKey(keyText);
    std::vector<Piece> pieces;
    for (int start = 0; start < data.size(); start += kPieceLength) {
        pieces.push_back({data.data() + start, std::min(kPieceLength, data.size() - start), stream_, 0});
        stream_.a = kA.after(stream_.a, kPieceLength * kSteps);
    }
    if (pieces.empty()) return;

    QtConcurrent::blockingMap(pieces.begin(), pieces.end() - 1,
                              [](Piece& piece) { piece.movesOfB = countMovesOfB(piece.stream.a); });
    for (size_t i = 1; i < pieces.size(); ++i) {
        const Piece& before = pieces[i - 1];
        pieces[i].stream.b = kB.after(before.stream.b, before.movesOfB);
        pieces[i].stream.c = kC.after(before.stream.c, kPieceLength * kSteps - before.movesOfB);
    }
    QtConcurrent::blockingMap(pieces, [](Piece& piece) {
        // A copy of its own can stay in the processor's registers.
        KeyStream stream = piece.stream;
        for (char* byte = piece.bytes; byte != piece.bytes + piece.length; ++byte) {
            auto changed = static_cast<quint8>(*byte);
            stream.applyTo(changed);
            *byte = static_cast<char>(changed);
        }
        piece.stream = stream;
    });
    stream_ = pieces.back().stream;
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
    const KeyStream seed;
    stream_ = {registerFromKey(key, 0, seed.a), registerFromKey(key, 4, seed.b), registerFromKey(key, 8, seed.c)};
}

void ARACrypt::ApplyToByte(quint8& byte)
{
    stream_.applyTo(byte);
}
