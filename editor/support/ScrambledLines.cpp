#include "editor/support/ScrambledLines.h"

#include "editor/support/WholeFile.h"

#include <stdexcept>

namespace zephora {
namespace {

constexpr int kRows = 9;

// The substitution table and the multiplier are our own. Text libraries of other origin need theirs here.
constexpr double kMultiplier = 1.625;

struct LineTable
{
    unsigned char scrambled[kRows][256]{};
    unsigned char plain[kRows][256]{};

    // Each row is x -> factor * x + offset over the printable bytes, a permutation since no factor divides their count.
    constexpr LineTable()
    {
        constexpr int kControls = 32;
        constexpr int kPrintable = 256 - kControls;
        constexpr int kFactors[kRows] = {37, 59, 83, 101, 127, 149, 173, 191, 211};
        constexpr int kOffsets[kRows] = {113, 29, 200, 71, 158, 5, 94, 181, 46};
        for (int row = 0; row < kRows; ++row)
            for (int c = 0; c < 256; ++c) {
                const int to = c < kControls ? c : kControls + (kFactors[row] * c + kOffsets[row]) % kPrintable;
                scrambled[row][c] = to;
                plain[row][to] = c;
            }
    }
};
constexpr LineTable kTable;

enum class Direction { Scramble, Unscramble };

int substitute(Direction direction, qint64 key, QByteArray& text, int start, int end)
{
    const auto& rows = direction == Direction::Scramble ? kTable.scrambled : kTable.plain;
    char* const bytes = text.data();
    unsigned checksum = 0;
    signed char previous = 0;
    for (int i = start; i < end; ++i) {
        const qint64 digit =
            key >= 0 ? key : digitalRoot(qint64(text.size() + previous * kMultiplier) - key * (i - start));
        const int row = digit >= 0 && digit < kRows ? int(digit) : 0;
        const char before = bytes[i];
        if (previous != '%' && previous != '/' && previous != '\\') bytes[i] = char(rows[row][quint8(before)]);
        previous = static_cast<signed char>(direction == Direction::Scramble ? before : bytes[i]);
        checksum += i % 2 ? 2 * previous : -previous;
    }
    return int(checksum);
}

} // namespace

int scrambleLine(qint64 key, QByteArray& text)
{
    return substitute(Direction::Scramble, key, text, 0, text.size());
}

int unscrambleLine(qint64 key, QByteArray& text)
{
    return substitute(Direction::Unscramble, key, text, 0, text.size());
}

int scrambleLine(qint64 key, QByteArray& text, int start, int end)
{
    if (start < 0 || start > end || end > text.size()) throw std::invalid_argument("range outside the line");
    return substitute(Direction::Scramble, key, text, start, end);
}

int digitalRoot(qint64 number)
{
    if (number >= 0) return number == 0 ? 0 : int(1 + (number - 1) % 9);
    int sum = '-' - '0';
    for (; number != 0; number /= 10)
        sum -= int(number % 10);
    return sum > 9 ? digitalRoot(sum) : sum;
}

QVector<QByteArray> splitLines(const QByteArray& text)
{
    QVector<QByteArray> lines;
    for (int start = 0; start < text.size();) {
        const int lineFeed = text.indexOf('\n', start);
        const int end = lineFeed < 0 ? text.size() : lineFeed + 1;
        QByteArray line = text.mid(start, end - start);
        if (line.endsWith("\r\n")) line.remove(line.size() - 2, 1);
        lines += line;
        start = end;
    }
    return lines;
}

int countFileLines(const QString& path)
{
    return splitLines(readFileContent(path).value_or(QByteArray())).size();
}

} // namespace zephora
