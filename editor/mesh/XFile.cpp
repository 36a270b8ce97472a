/*
 * Parses ".x" files into a tree of objects. parseXFile reads the form from the header, unpacks the
 * body if it is compressed and hands it to readText or readBinary. Both feed the same TreeBuilder,
 * so the resulting tree doesn't depend on the form. Names are held back until a brace shows what
 * they belong to, while numbers and strings go straight into the innermost open object.
 */
#include "editor/mesh/XFile.h"

#include <QDataStream>
#include <QtEndian>

#include <zlib.h>

namespace zephora {
namespace {

constexpr int kHeaderSize = 16;
// Counts the root too. It also bounds the recursion of code that walks the tree.
constexpr size_t kMaxDepth = 64;
constexpr int kMaxObjects = 200'000;
// Tested before each block, so the last block may exceed it by up to 65,535 bytes.
constexpr int kMaxInflatedSize = 64 << 20;

// Builds the tree from the tokens of either form.
class TreeBuilder
{
public:
    void addName(const QByteArray& name) { names_.push_back(name); }
    void addNumber(double number) { open_.back().numbers.push_back(number); }
    void addText(const QByteArray& text) { open_.back().text = text; }

    bool open()
    {
        XObject& object = open_.emplace_back();
        // Of the words before the brace, the first is the type and the last the name: "Mesh Box {"
        // opens a "mesh" called "Box". A single word is the type alone.
        if (!names_.empty()) object.type = names_.front().toLower();
        if (names_.size() > 1) object.name = names_.back();
        names_.clear();
        return open_.size() <= kMaxDepth && ++objectCount_ <= kMaxObjects;
    }

    bool close()
    {
        // The root has no brace of its own, so this one is unmatched. Refusing it also keeps open_
        // from becoming empty, which the add methods rely on.
        if (open_.size() == 1) return false;
        XObject object = std::move(open_.back());
        open_.pop_back();
        // "{ Red }" has no word before its brace and so no type. The word inside becomes its name,
        // which makes it a reference.
        if (object.type.isEmpty() && !names_.empty()) object.name = names_.front();
        names_.clear();
        open_.back().children.push_back(std::move(object));
        return true;
    }

    std::optional<XObject> finish()
    {
        // More than the root here means that a brace was never closed.
        if (open_.size() != 1) return std::nullopt;
        return std::move(open_.front());
    }

private:
    // Holds the objects from the root to the innermost open one, and starts with just the root.
    std::vector<XObject> open_{1};
    std::vector<QByteArray> names_; // read since the last brace
    int objectCount_ = 0;
};

bool isSeparator(char c)
{
    // Without the cast, bytes above 127 would be negative where char is signed, and would count as
    // separators.
    return uchar(c) <= ' ' || c == ',' || c == ';';
}

bool readText(const QByteArray& text, TreeBuilder& tree)
{
    for (int at = 0; at < text.size(); ++at) {
        const char c = text[at];
        if (isSeparator(c)) continue;
        if (c == '{' || c == '}') {
            if (!(c == '{' ? tree.open() : tree.close())) return false;
        } else if (c == '#' || c == '/') {
            // A comment runs to the end of its line, or of the text if no line follows.
            at = text.indexOf('\n', at);
            if (at < 0) break;
        } else if (c == '"' || c == '<') {
            // Both kinds of bracketed text must be closed, but only quoted text is kept.
            const int end = text.indexOf(c == '"' ? '"' : '>', at + 1);
            if (end < 0) return false;
            if (c == '"') tree.addText(text.mid(at + 1, end - at - 1));
            at = end;
        } else {
            int end = at;
            while (end < text.size() && !isSeparator(text[end]) && text[end] != '{' && text[end] != '}')
                ++end;
            const QByteArray word = text.mid(at, end - at);
            bool isNumber = false;
            // A failed conversion returns 0, so an undefined number is stored as 0. It still takes
            // its place, which keeps the numbers after it in position.
            const double number = word.toDouble(&isNumber);
            // Some exporters write an undefined number as "-1.#IND00".
            if (isNumber || word.contains(".#"))
                tree.addNumber(number);
            else
                tree.addName(word);
            // Steps back to the word's last character, so the loop goes on with the brace or
            // separator that ended it.
            at = end - 1;
        }
    }
    return true;
}

bool readBinary(const QByteArray& data, bool doubles, TreeBuilder& tree)
{
    enum Token : quint16 {
        Name = 1,
        String = 2,
        Integer = 3,
        Guid = 5,
        Integers = 6,
        Floats = 7,
        Open = 10,
        Close = 11,
        Template = 31
    };
    QDataStream stream(data);
    stream.setByteOrder(QDataStream::LittleEndian);
    // At single precision the stream takes 4 bytes even when it reads into a double, so one read
    // serves both sizes.
    stream.setFloatingPointPrecision(doubles ? QDataStream::DoublePrecision : QDataStream::SinglePrecision);
    const auto read = [&stream](auto value) {
        stream >> value;
        return value;
    };
    while (!stream.atEnd() && stream.status() == QDataStream::Ok) {
        const quint16 token = read(quint16());
        const bool isCounted = token == Name || token == String || token == Integers || token == Floats;
        // Single tokens have no count in the file and are handled as lists of one.
        const quint32 count = isCounted ? read(quint32()) : 1;
        // Each item takes at least one byte, so a larger count must be wrong. This stops huge
        // loops and allocations early. Lists of wider items that still run out are caught by the
        // stream's status.
        if (isCounted && count > stream.device()->bytesAvailable()) return false;
        switch (token) {
        case Name:
            tree.addName(stream.device()->read(count));
            break;
        case Template:
            // Takes the place of the word in the text form, so both forms give an object of type
            // "template".
            tree.addName("template");
            break;
        case String:
            tree.addText(stream.device()->read(count));
            break;
        case Guid:
            stream.skipRawData(16);
            break;
        case Integer:
        case Integers:
        case Floats:
            for (quint32 i = 0; i < count; ++i)
                tree.addNumber(token == Floats ? read(double()) : read(quint32()));
            break;
        case Open:
        case Close:
            if (!(token == Open ? tree.open() : tree.close())) return false;
            break;
        default: // punctuation, and the keywords of templates
            break;
        }
    }
    return stream.status() == QDataStream::Ok;
}

// After the total size come blocks of: plain size, packed size, "CK", and deflated data that may refer to the
// blocks before. Empty on failure.
QByteArray inflateBlocks(const QByteArray& packed)
{
    constexpr int kWindowSize = 32768;
    QByteArray plain;
    // Each block starts with 6 bytes: two sizes and "CK".
    for (int at = 4; at + 6 <= packed.size();) {
        const char* const block = packed.constData() + at;
        const int packedSize = qFromLittleEndian<quint16>(block + 2);
        // The packed size includes "CK" but not the two sizes. At 100, the next block starts 104
        // bytes on and 98 bytes are deflated data.
        at += 4 + packedSize;
        if (packedSize < 2 || at > packed.size() || plain.size() > kMaxInflatedSize) return {};

        QByteArray part(qFromLittleEndian<quint16>(block), 0);
        const QByteArray window = plain.right(kWindowSize);
        z_stream stream{};
        // Negative window bits select raw deflate data without a zlib header. In that mode the
        // dictionary can be set before the first call of inflate.
        if (inflateInit2(&stream, -MAX_WBITS) != Z_OK) return {};
        inflateSetDictionary(&stream, reinterpret_cast<const Bytef*>(window.constData()), window.size());
        stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(block + 6));
        stream.avail_in = packedSize - 2;
        stream.next_out = reinterpret_cast<Bytef*>(part.data());
        stream.avail_out = part.size();
        const int result = inflate(&stream, Z_SYNC_FLUSH);
        inflateEnd(&stream);
        // The block must fill its stated plain size exactly, because the blocks after it refer
        // back by distance.
        if ((result != Z_OK && result != Z_STREAM_END) || stream.avail_out != 0) return {};
        plain += part;
    }
    return plain;
}

} // namespace

std::optional<XObject> parseXFile(const QByteArray& content)
{
    if (!content.startsWith("xof ")) return std::nullopt;
    // In "xof 0303bin 0064" the form is "bin " and the last four characters give the width of the
    // floats in bits.
    const QByteArray form = content.mid(8, 4);
    const QByteArray body = form.endsWith("zip") ? inflateBlocks(content.mid(kHeaderSize)) : content.mid(kHeaderSize);
    TreeBuilder tree;
    bool isRead = false;
    if (form == "txt " || form == "tzip") isRead = readText(body, tree);
    if (form == "bin " || form == "bzip") isRead = readBinary(body, content.mid(12, 4) == "0064", tree);
    return isRead ? tree.finish() : std::nullopt;
}

} // namespace zephora
