#include "Core/file/ShowAttributes.h"

#include "Core/patch/CPatchChannel.h"

#include <QHash>
#include <QXmlStreamWriter>

#include <algorithm>

#include <zlib.h>

namespace {

constexpr int kMaxInflated = 32768;

// Sizes of a compressor's tables, as zlib numbers them.
constexpr int kSmallestTables = 1;
constexpr int kUsualTables = 8;
constexpr int kShortValue = 64;

// A show has up to millions of values. Each thread keeps its compressors, and short values have one with small tables,
// since all of them are cleared for every value.
struct Deflater
{
    z_stream stream{};
    explicit Deflater(int tables)
    {
        deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, MAX_WBITS, tables, Z_DEFAULT_STRATEGY);
    }
    ~Deflater() { deflateEnd(&stream); }
};

struct Inflater
{
    z_stream stream{};
    Inflater() { inflateInit(&stream); }
    ~Inflater() { inflateEnd(&stream); }
};

Bytef* bytesOf(const QByteArray& data)
{
    return reinterpret_cast<Bytef*>(const_cast<char*>(data.constData()));
}

// Learned keys can be control characters, Escape for one.
bool isXmlCharacter(QChar character)
{
    const ushort code = character.unicode();
    return (code >= 0x20 && code < 0xFFFE && !character.isSurrogate()) || code == '\t' || code == '\n' || code == '\r';
}

bool isWritable(const QString& shortcut)
{
    return !shortcut.isEmpty() && std::all_of(shortcut.begin(), shortcut.end(), isXmlCharacter);
}

// -1 for what is no digit.
int hexDigit(char character)
{
    if (character >= '0' && character <= '9') return character - '0';
    const int letter = character | 0x20;
    return letter >= 'a' && letter <= 'f' ? letter - 'a' + 10 : -1;
}

// A damaged byte becomes 0 and leaves the others in their places.
QByteArray fromHex(std::string_view text)
{
    QByteArray bytes(static_cast<int>(text.size() / 2), '\0');
    for (size_t i = 0; i < text.size() / 2; ++i) {
        const int high = hexDigit(text[2 * i]);
        const int low = hexDigit(text[2 * i + 1]);
        if (high >= 0 && low >= 0) bytes.data()[i] = static_cast<char>(high << 4 | low);
    }
    return bytes;
}

} // namespace

QByteArray deflateShowData(const QByteArray& data)
{
    thread_local Deflater forShort(kSmallestTables);
    thread_local Deflater forLong(kUsualTables);
    z_stream& stream = (data.size() <= kShortValue ? forShort : forLong).stream;
    deflateReset(&stream);
    constexpr int kFlushMark = 16;
    QByteArray compressed(static_cast<int>(deflateBound(&stream, static_cast<uLong>(data.size()))) + kFlushMark,
                          Qt::Uninitialized);
    stream.next_in = bytesOf(data);
    stream.avail_in = static_cast<uInt>(data.size());
    stream.next_out = bytesOf(compressed);
    stream.avail_out = static_cast<uInt>(compressed.size());
    deflate(&stream, Z_SYNC_FLUSH);
    compressed.truncate(static_cast<int>(stream.total_out));
    return compressed;
}

QByteArray inflateShowData(const QByteArray& data)
{
    thread_local Inflater inflater;
    z_stream& stream = inflater.stream;
    inflateReset(&stream);
    uchar inflated[kMaxInflated];
    stream.next_in = bytesOf(data);
    stream.avail_in = static_cast<uInt>(data.size());
    stream.next_out = inflated;
    stream.avail_out = kMaxInflated;
    inflate(&stream, Z_SYNC_FLUSH);
    return QByteArray(reinterpret_cast<const char*>(inflated), static_cast<int>(stream.total_out));
}

QByteArray showDataFromText(std::string_view text)
{
    return inflateShowData(fromHex(text));
}

// Most values of a step are those of the step before, so each thread remembers some.
QByteArray showDataText(const uchar* data, int size)
{
    constexpr int kRemembered = 2000;
    thread_local QHash<QByteArray, QByteArray> texts;
    const char* bytes = reinterpret_cast<const char*>(data);
    const auto known = texts.constFind(QByteArray::fromRawData(bytes, size));
    if (known != texts.constEnd()) return known.value();

    if (texts.size() >= kRemembered) texts.clear();
    // The bytes are the caller's, who will overwrite them.
    const QByteArray copy(bytes, size);
    return *texts.insert(copy, deflateShowData(copy).toHex());
}

bool hasDamage(const QXmlStreamReader& xml)
{
    if (xml.hasError())
        qDebug("Damage in a show's <%s>, column %lld: %s", qPrintable(xml.name().toString()), xml.columnNumber(),
               qPrintable(xml.errorString()));
    return xml.hasError();
}

CDmxAddr ShowReader::address(int address, int universe)
{
    universe = std::max(1, universe);
    if (address < 1 || address > CDmxAddr::kChannelsPerUniverse || universe > 0xFF) return CDmxAddr(0, 0);
    return CDmxAddr(static_cast<ushort>(address), static_cast<uchar>(universe));
}

ORVTime ShowReader::time(const char* name) const
{
    return ORVTime(std::clamp(number(name), 0, ORVTime::kMaxTicks));
}

QPoint ShowReader::position() const
{
    constexpr int kFarthest = 1000000;
    const auto isNear = [](int coordinate) { return coordinate >= -kFarthest && coordinate <= kFarthest; };
    const QPoint point(number("POSX"), number("POSY"));
    return isNear(point.x()) && isNear(point.y()) ? point : QPoint();
}

void ShowReader::shortcuts(CControlMessage& key, CControlMessage& midi, CControlMessage& remote) const
{
    key.setKeyboard(attributes().value(QLatin1String("SHORTCUT")).toString(), 0);
    if (const int midiKey = number("MIDISHORTCUT")) midi.setMidi(midiKey);
    (*this)("TAPDKSHORTCUT", remote);
}

QByteArray ShowReader::bytes(const QString& name) const
{
    const QByteArray text = attributes().value(name).toLatin1();
    return showDataFromText({text.constData(), static_cast<size_t>(text.size())});
}

int ShowReader::countUniverses(int limit) const
{
    int count = 0;
    while (count < limit && attributes().hasAttribute(universeName(count)))
        ++count;
    return count;
}

QByteArray ShowReader::decimalUniverse(int universe) const
{
    QByteArray levels;
    const QStringRef text = attributes().value(QStringLiteral("UNIVERS_") + QString::number(universe));
    if (text.isEmpty()) return levels;
    for (const QStringRef& level : text.split(QLatin1Char(',')))
        levels += static_cast<char>(level.toInt());
    return levels;
}

void ShowWriter::address(const CDmxAddr& address) const
{
    (*this)("ADDRESS", address.GetAddress());
    (*this)("UNIVERS", address.GetUniverse());
}

void ShowWriter::position(const QPoint& position) const
{
    (*this)("POSX", position.x());
    (*this)("POSY", position.y());
}

void ShowWriter::shortcut(const QString& text) const
{
    if (isWritable(text)) (*this)("SHORTCUT", text);
}

void ShowWriter::channel(const CPatchChannel& channel) const
{
    const QString key = channel.keyShortcut.keyText();
    if (!isWritable(key) && channel.midiShortcut.isNull() && channel.remoteShortcut.isNull()) return;
    writer().writeStartElement(QStringLiteral("CHANNEL"));
    address(channel.address);
    shortcut(key);
    (*this)("MIDISHORTCUT", channel.midiShortcut);
    (*this)("TAPDKSHORTCUT", channel.remoteShortcut);
    writer().writeEndElement();
}

void ShowWriter::bytes(const QString& name, const QByteArray& data) const
{
    const auto* bytes = reinterpret_cast<const uchar*>(data.constData());
    writer().writeAttribute(name, QString::fromLatin1(showDataText(bytes, data.size())));
}

void ShowWriter::universe(int universe, const uchar* levels) const
{
    bytes(ShowReader::universeName(universe),
          QByteArray::fromRawData(reinterpret_cast<const char*>(levels), CDmxAddr::kChannelsPerUniverse));
}
