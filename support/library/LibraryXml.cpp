#include "support/library/LibraryXml.h"

#include "support/ARACrypt.h"

#include <QHash>
#include <QMutex>
#include <QXmlStreamReader>

#include <algorithm>

namespace {

// The key streams of the scrambler. Lists read thousands of files, so each is made once for all.
class KeyStreams
{
public:
    // At least so long.
    QByteArray get(const QString& key, int length)
    {
        QMutexLocker lock(&mutex_);
        QByteArray& stream = streams_[key];
        if (stream.size() < length) {
            // Zero bytes come out of the scrambler as the key stream itself.
            stream = QByteArray(std::max(length, 2 * stream.size()), '\0');
            ARACrypt().ApplyKeyStream(key, stream);
        }
        return stream;
    }

private:
    QMutex mutex_;
    QHash<QString, QByteArray> streams_;
};

QByteArray combine(const QByteArray& content, const QByteArray& keyStream)
{
    QByteArray text(content.size(), Qt::Uninitialized);
    // As ARACrypt does it: a byte that would become 0 stays.
    const auto apply = [](char byte, char key) { return static_cast<char>(byte == key ? byte : byte ^ key); };
    std::transform(content.begin(), content.end(), keyStream.begin(), text.begin(), apply);
    return text;
}

// From the start of the root element on.
bool readRoot(QXmlStreamReader& xml, const std::function<void(QXmlStreamReader& xml)>& read)
{
    bool hasLibrary = false;
    bool hasProperties = false;
    while (xml.readNextStartElement()) {
        if (hasLibrary || xml.name() != QLatin1String("ZFLLIBRARY")) {
            xml.skipCurrentElement();
            continue;
        }
        hasLibrary = true;
        while (xml.readNextStartElement()) {
            hasProperties |= xml.name() == QLatin1String("ZFLPROPERTIES");
            read(xml);
        }
    }
    while (!xml.atEnd())
        xml.readNext();
    return hasProperties && !xml.hasError();
}

} // namespace

QByteArray upToRootEnd(const QByteArray& text)
{
    const int tag = text.indexOf("</KWMFILE");
    const int end = tag < 0 ? -1 : text.indexOf('>', tag);
    return end < 0 ? text : text.left(end + 1);
}

QByteArray unscrambleLibrary(const QByteArray& content, const QString& key)
{
    static KeyStreams streams;
    constexpr int kStart = 1000;
    constexpr int kMostInStreams = 1 << 20;
    // Spares a large file of another kind, such as a film, the work on all of it.
    if (!combine(content.left(kStart), streams.get(key, kStart)).trimmed().startsWith('<')) return {};
    if (content.size() <= kMostInStreams) return upToRootEnd(combine(content, streams.get(key, content.size())));
    QByteArray text = content;
    ARACrypt().ApplyKeyStream(key, text);
    return upToRootEnd(text);
}

bool readLibraryXml(const QByteArray& content, const std::function<void(QXmlStreamReader& xml)>& read)
{
    for (const QString& key : {ARACrypt::legacyKey(), ARACrypt::showFileKey()}) {
        // One byte is one character, whatever encoding the text may claim.
        QXmlStreamReader xml(QString::fromLatin1(unscrambleLibrary(content, key)));
        if (xml.readNextStartElement() && xml.name() == QLatin1String("KWMFILE")) return readRoot(xml, read);
    }
    return false;
}
