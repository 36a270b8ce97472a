#include "Core/library/CZFLPreset.h"

#include "Core/library/ZflAttributes.h"
#include "Core/show/ShowHost.h"
#include "support/ScrambledResource.h"
#include "support/StoredPath.h"
#include "support/library/LibraryAttributes.h"

#include <QBuffer>
#include <QDir>
#include <QFile>
#include <QHash>
#include <QImageReader>
#include <QMutex>
#include <QXmlStreamReader>
#include <QXmlStreamWriter>

#include <algorithm>

namespace {

constexpr int kPictureSize = 45;
constexpr int kLargestPicture = 4000; // that is read, in pixels a side

// The pictures of presets, for the whole program: loaded on first use and kept. Any thread may ask.
class PictureCache
{
public:
    // `load` makes the picture of a key that is missing. A null picture is not kept, so that its file is found once
    // it exists.
    template <typename Load>
    QImage get(const QString& key, Load load)
    {
        QMutexLocker lock(&mutex_);
        const auto known = pictures_.constFind(key);
        if (known != pictures_.constEnd()) return *known;
        const QImage picture = load();
        if (!picture.isNull()) pictures_.insert(key, picture);
        return picture;
    }

private:
    QMutex mutex_;
    QHash<QString, QImage> pictures_;
};

// The file of a preset's picture. Icon paths come from libraries and shows of other people, so only the library folder
// is open to them.
QString findPicture(const QString& icon, const QString& extension)
{
    const QString libraryName = QStringLiteral("Zephora/");
    const QString path = QString(icon).replace(QLatin1Char('\\'), QLatin1Char('/'));
    if (!path.startsWith(libraryName, Qt::CaseInsensitive)) return {};
    const ShowHost* host = ShowHost::instance();
    const QString libraryFolder = host ? host->libraryFolder() : QDir::current().filePath(libraryName);
    return StoredPath::find(libraryFolder, path.mid(libraryName.size()) + extension);
}

QImage readPicture(const QString& icon, const QString& extension)
{
    const QString fileName = findPicture(icon, extension);
    QFile file(fileName);
    if (fileName.isEmpty() || !file.open(QIODevice::ReadOnly)) return {};
    QByteArray content = file.readAll();
    if (extension == QLatin1String(".evg")) unscrambleResource(content);
    QBuffer buffer(&content);
    QImageReader reader(&buffer);
    // A small file can hold a picture for which there is neither time nor memory.
    const QSize size = reader.size();
    return std::max(size.width(), size.height()) <= kLargestPicture ? reader.read() : QImage();
}

// Beside what the library editor writes, the channel that a gobo or a prism drives where there is one, and the learned
// command.
template <typename Preset, typename Archive>
void exchange(Preset& preset, const Archive& xml)
{
    LibraryAttributes::preset(xml, preset, preset.type);
    if (preset.type == CZFLPreset::Gobo || preset.type == CZFLPreset::Prism)
        xml.index("ZFLPRESETTARGET", preset.target);
    xml("TAPDKSHORTCUT", preset.shortcut);
}

// A preset over the whole range of a channel, from nothing to full.
std::unique_ptr<CZFLPreset> makeLinearPreset(int type, const QString& name)
{
    auto preset = std::make_unique<CZFLPreset>();
    preset->type = type;
    preset->name = name;
    preset->dmxEnd = 255;
    preset->dmxDefault = 255;
    preset->isDefault = true;
    preset->showDimmer = true;
    preset->paramMax = 100;
    return preset;
}

} // namespace

std::unique_ptr<CZFLPreset> CZFLPreset::CreateDimmerPreset()
{
    auto preset = makeLinearPreset(Dimmer, QStringLiteral("Dimmer"));
    preset->icon = QStringLiteral("Zephora\\icon\\Presets\\Dimmer\\Dimmer");
    return preset;
}

std::unique_ptr<CZFLPreset> CZFLPreset::CreateColorPreset(const QString& name, const QColor& atMaximum,
                                                          const QColor& atMinimum)
{
    auto preset = makeLinearPreset(Color, name);
    preset->color = atMaximum;
    preset->color2 = atMinimum;
    return preset;
}

int CZFLPreset::GetPercent(int level) const
{
    return (level - dmxStart) * 100 / (dmxEnd - dmxStart);
}

bool CZFLPreset::CanBeDefault() const
{
    switch (type) {
    case NoFunction:
    case Dimmer:
    case FixedDimmer:
    case DimmerPulse:
    case Iris:
    case FixedIris:
    case Zoom:
    case FixedZoom:
    case ShutterOpen:
    case ShutterClosed:
    case Frost:
    case FixedFrost:
        return true;
    default:
        return false;
    }
}

QImage CZFLPreset::GetEvgImage() const
{
    static PictureCache cache;
    const QString extension = QStringLiteral(".evg");
    const QImage picture = cache.get(icon, [&] {
        const QImage full = readPicture(icon, extension);
        return full.isNull() ? full
                             : full.scaled(kPictureSize, kPictureSize, Qt::KeepAspectRatio, Qt::SmoothTransformation);
    });
    if (!picture.isNull()) return picture;

    QImage white(kPictureSize, kPictureSize, QImage::Format_ARGB32);
    white.fill(Qt::white);
    return white;
}

QImage CZFLPreset::GetIcoImage() const
{
    static PictureCache cache;
    const QString extension = QStringLiteral(".ico");
    return cache.get(icon, [&] { return readPicture(icon, extension); });
}

void CZFLPreset::ReadXml(const QXmlStreamReader& reader)
{
    exchange(*this, ZflReader(reader.attributes()));
    isDefault = isDefault && CanBeDefault();
}

void CZFLPreset::WriteXml(QXmlStreamWriter& writer) const
{
    writer.writeStartElement(QStringLiteral("ZFLPRESET"));
    exchange(*this, ZflWriter(writer));
    writer.writeEndElement();
}
