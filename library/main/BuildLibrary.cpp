// Makes the fixture library that ships with the program, at build time.
//
//   BuildLibrary SOURCES PICTURES OUTPUT
//
// Every "x.xml" below SOURCES becomes the library file "x.zfl2" in the same place below OUTPUT. Every "x.png" below
// PICTURES becomes the icon "x.ico", and a gobo ("icon/Gx.png") the beam picture "x.evg" as well. An "x.xml"
// below PICTURES is copied. A file below OUTPUT that a user has saved or changed is left alone.
#include "support/ARACrypt.h"
#include "support/ScrambledResource.h"

#include <QBuffer>
#include <QCryptographicHash>
#include <QDir>
#include <QDirIterator>
#include <QGuiApplication>
#include <QHash>
#include <QImage>
#include <QPainter>
#include <QRegularExpression>
#include <QSaveFile>
#include <QSet>
#include <QXmlStreamReader>
#include <QXmlStreamWriter>

#include <cstdio>
#include <cstdlib>

namespace {

constexpr int kIconSize = 48;
const QColor kMetal(0x4d, 0x59, 0x63);

[[noreturn]] void fail(const QString& message)
{
    std::fprintf(stderr, "BuildLibrary: %s\n", qPrintable(message));
    std::exit(1);
}

QByteArray read(const QString& fileName)
{
    QFile file(fileName);
    if (!file.open(QIODevice::ReadOnly)) fail("cannot read " + fileName);
    return file.readAll();
}

void write(const QString& fileName, const QByteArray& content)
{
    QDir().mkpath(QFileInfo(fileName).path());
    QSaveFile file(fileName);
    if (!file.open(QIODevice::WriteOnly) || file.write(content) != content.size() || !file.commit())
        fail("cannot write " + fileName);
}

// The folder that is built. It keeps a list of the checksums of all that was ever built into it: a file with any other
// content is a user's.
class Output
{
public:
    explicit Output(const QDir& folder)
        : folder_(folder), listFile_(folder.filePath(".shipped")), isFirstBuild_(!QFileInfo::exists(listFile_))
    {
        if (isFirstBuild_) return;
        for (const QByteArray& line : read(listFile_).split('\n'))
            shipped_ += line;
    }
    ~Output() { write(listFile_, shipped_.values().join('\n')); }

    void put(const QString& name, const QByteArray& content)
    {
        const QString file = folder_.filePath(name);
        const bool isOurs = isFirstBuild_ || !QFileInfo::exists(file) || shipped_.contains(entry(name, read(file)));
        if (isOurs) write(file, content);
        shipped_ += entry(name, content);
    }

private:
    static QByteArray entry(const QString& name, const QByteArray& content)
    {
        return QCryptographicHash::hash(content, QCryptographicHash::Sha1).toHex() + ' ' + name.toUtf8();
    }

    const QDir folder_;
    const QString listFile_;
    const bool isFirstBuild_;
    QSet<QByteArray> shipped_;
};

QStringList filesBelow(const QString& folder, const QString& pattern)
{
    QStringList files;
    for (QDirIterator i(folder, {pattern}, QDir::Files, QDirIterator::Subdirectories); i.hasNext();)
        files += i.next();
    return files;
}

struct Element
{
    QString name;
    QXmlStreamAttributes attributes;
    QVector<Element> children;

    QString value(const char* attribute) const { return attributes.value(attribute).toString(); }
    void setMissing(const char* attribute, int value)
    {
        if (!attributes.hasAttribute(attribute)) attributes.append(attribute, QString::number(value));
    }
};

// The reader stands at the element's start.
Element readElement(QXmlStreamReader& reader)
{
    Element element{reader.name().toString(), reader.attributes(), {}};
    while (reader.readNextStartElement())
        element.children += readElement(reader);
    return element;
}

// "#RRGGBB" is how people write a colour; library files have a number with red in the low byte.
QString storedValue(const QString& value)
{
    static const QRegularExpression colour("^#([0-9A-Fa-f]{2})([0-9A-Fa-f]{2})([0-9A-Fa-f]{2})$");
    const auto match = colour.match(value);
    if (!match.hasMatch()) return value;
    return QString::number((match.captured(3) + match.captured(2) + match.captured(1)).toInt(nullptr, 16));
}

// Turns what people write into what library files hold.
class Completion
{
public:
    explicit Completion(const QString& fileName) : fileName_(fileName) {}

    void complete(Element& element)
    {
        if (element.name == "ZFLMODE") completeMode(element);
        if (element.name == "ZFLPRESET") {
            // The only numbers that aren't 0 in a new preset. The two programs disagree on what a missing one means.
            element.setMissing("ZFLPRESETTARGET", -1);
            element.setMissing("ZFLPRESETLEVELMAX", 255);
        }
        for (Element& child : element.children)
            complete(child);
        for (QXmlStreamAttribute& attribute : element.attributes)
            attribute = {attribute.name().toString(), storedValue(attribute.value().toString())};
        static const QHash<QString, const char*> lengthNames = {
            {"ZFLBEAMS", "ZFLNBBEAM"},     {"ZFLMODES", "ZFLNBMODE"},
            {"ZFLMODE", "ZFLNBCHANNEL"},   {"ZFLCHANNELDMXRANGES", "ZFLCHANNELNBRANGE"},
            {"ZFLPRESETS", "ZFLNBPRESET"}, {"ZFLPRESETS2", "ZFLNBPRESET"}};
        if (const char* length = lengthNames.value(element.name)) element.setMissing(length, element.children.size());
    }

private:
    void completeMode(Element& mode)
    {
        QHash<QString, int> countOfType;
        for (Element& channel : mode.children) {
            const QString name = channel.value("ZFLCHANNELNAME");
            if (channel.attributes.hasAttribute("ZFLCHANNELTYPE"))
                channels_[name] = channel;
            else if (channels_.contains(name))
                channel = channels_[name];
            else
                fail(fileName_ + ": no channel before is called " + name);
            channel.setMissing("ZFLCHANNELTYPEINDEX", countOfType[channel.value("ZFLCHANNELTYPE")]++);
        }
    }

    const QString fileName_;
    QHash<QString, Element> channels_;
};

void writeElement(const Element& element, QXmlStreamWriter& writer)
{
    writer.writeStartElement(element.name);
    writer.writeAttributes(element.attributes);
    for (const Element& child : element.children)
        writeElement(child, writer);
    writer.writeEndElement();
}

QByteArray libraryText(const QByteArray& xml, const QString& fileName)
{
    QXmlStreamReader reader(xml);
    reader.readNextStartElement();
    Element root = readElement(reader);
    if (reader.hasError()) fail(QString("%1:%2: %3").arg(fileName).arg(reader.lineNumber()).arg(reader.errorString()));
    Completion(fileName).complete(root);
    QString text;
    QXmlStreamWriter writer(&text);
    writeElement(root, writer);
    return text.toLatin1();
}

// Buttons show a gobo as the metal disc that it is, with a rim, so that it can be seen on every background.
QImage goboIcon(const QImage& gobo)
{
    const int rim = gobo.width() / 16;
    QImage disc(gobo.size(), QImage::Format_ARGB32_Premultiplied);
    disc.fill(Qt::transparent);
    QPainter painter(&disc);
    painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
    painter.setPen(Qt::NoPen);
    painter.setBrush(kMetal);
    painter.drawEllipse(disc.rect());
    painter.drawImage(disc.rect().adjusted(rim, rim, -rim, -rim), gobo);
    painter.end();
    return disc.scaledToWidth(kIconSize, Qt::SmoothTransformation);
}

} // namespace

int main(int argc, char** argv)
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QGuiApplication application(argc, argv);
    const QStringList arguments = application.arguments();
    if (arguments.size() != 4) fail("SOURCES PICTURES OUTPUT");
    const QDir sources(arguments[1]);
    const QDir pictures(arguments[2]);
    Output output(arguments[3]);
    const auto place = [](const QDir& from, const QString& file, const QString& extension) {
        const QString name = from.relativeFilePath(file);
        return name.left(name.lastIndexOf('.')) + extension;
    };

    for (const QString& file : filesBelow(sources.path(), "*.xml")) {
        QByteArray text = libraryText(read(file), file);
        ARACrypt().ApplyKeyStream(ARACrypt::legacyKey(), text);
        output.put(place(sources, file, ".zfl2"), text);
    }
    for (const QString& file : filesBelow(pictures.path(), "*.png")) {
        if (file.contains("@2x")) continue;
        QImage picture(file);
        if (pictures.relativeFilePath(file).startsWith("icon/G")) {
            QByteArray content = read(file);
            scrambleResource(content);
            output.put(place(pictures, file, ".evg"), content);
            picture = goboIcon(picture);
        }
        QBuffer icon;
        if (!picture.save(&icon, "ico")) fail("cannot make an icon of " + file);
        output.put(place(pictures, file, ".ico"), icon.data());
    }
    for (const QString& file : filesBelow(pictures.path(), "*.xml"))
        output.put(place(pictures, file, ".xml"), read(file));
    return 0;
}
