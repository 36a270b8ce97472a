// Renders the drawings of a table into pictures, at build time.
//
//   RenderPictures TABLE LOOK OUTPUT [PREFIX]
//
// A line of the table names a picture, its size in pixels and its drawing ("icons/fade.svg" beside the table,
// "breeze/edit-undo" in the Breeze icon theme); "#" starts a remark. Colours change with the look as palette.txt says;
// a drawing "x.black.svg" takes the place of "x.svg" in the black look. With a PREFIX, each picture is also made for
// screens of double density, as "x@2x.png", and a resource collection "pictures.qrc" of all of them is written.
//
// Drawings hold no text: letters are drawn, so that no font matters here.
#include <QCoreApplication>
#include <QDir>
#include <QFile>
#include <QImage>
#include <QPainter>
#include <QRegularExpression>
#include <QSvgRenderer>

#include <cstdio>
#include <cstdlib>

namespace {

const QString kIconTheme = QStringLiteral("/usr/share/icons/breeze/actions/");
// Tool icons, the theme's and ours, are drawn on a grid of 22 pixels and sit in the middle of a larger picture.
constexpr int kToolIconGrid = 22;

[[noreturn]] void fail(const QString& message)
{
    std::fprintf(stderr, "RenderPictures: %s\n", qPrintable(message));
    std::exit(1);
}

QByteArray read(const QString& fileName)
{
    QFile file(fileName);
    if (!file.open(QIODevice::ReadOnly)) fail("cannot read " + fileName);
    return file.readAll();
}

QVector<QStringList> readTable(const QString& fileName)
{
    QVector<QStringList> rows;
    for (const QString& line : QString::fromUtf8(read(fileName)).split('\n')) {
        const QString text = line.trimmed();
        if (!text.isEmpty() && !text.startsWith('#')) rows += text.simplified().split(' ');
    }
    return rows;
}

// What a look makes of the colours that the drawings are drawn in.
class Palette
{
public:
    Palette(const QString& fileName, const QString& look)
    {
        const auto rows = readTable(fileName);
        const int column = rows.isEmpty() ? -1 : rows.first().indexOf(look);
        if (column < 0) fail("no look " + look + " in " + fileName);
        for (const QStringList& row : rows.mid(1))
            colours_.insert("#" + row.value(0), "#" + row.value(column));
    }

    QByteArray apply(const QByteArray& drawing) const
    {
        static const QRegularExpression colour("#[0-9a-fA-F]{6}\\b");
        const QString text = QString::fromUtf8(drawing);
        QString changed;
        int from = 0;
        for (auto i = colour.globalMatch(text); i.hasNext();) {
            const auto match = i.next();
            changed += text.midRef(from, match.capturedStart() - from);
            changed += colours_.value(match.captured().toLower(), match.captured());
            from = match.capturedEnd();
        }
        return (changed + text.midRef(from)).toUtf8();
    }

private:
    QHash<QString, QString> colours_;
};

QSize parseSize(const QString& text)
{
    const QStringList sides = text.split('x');
    return {sides.first().toInt(), sides.last().toInt()};
}

// Hue by the angle, from 3 o'clock against the clock, and saturation by the distance from the middle: what no drawing
// can hold.
QImage colourWheel(const QSize& size, int density)
{
    QImage image(size * density, QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    const QRectF disc = image.rect();
    QConicalGradient hue(disc.center(), 0);
    for (int sector = 0; sector <= 6; ++sector)
        hue.setColorAt(sector / 6.0, QColor::fromHsv(sector * 60 % 360, 255, 255));
    QRadialGradient white(disc.center(), disc.width() / 2);
    white.setColorAt(0, Qt::white);
    white.setColorAt(1, QColor(255, 255, 255, 0));
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    for (const QBrush& brush : {QBrush(hue), QBrush(white)}) {
        painter.setBrush(brush);
        painter.drawEllipse(disc);
    }
    return image;
}

// What a line of the table names as its drawing, ready to be rendered.
class Drawing
{
public:
    Drawing(const QString& name, const QSize& size, const QDir& source, const QString& look, const Palette& palette)
        : size_(size), isColourWheel_(name == "colour-wheel")
    {
        if (isColourWheel_) return;
        const bool isThemed = name.startsWith("breeze/");
        QString file = isThemed ? QString("%1%2/%3.svg").arg(kIconTheme).arg(kToolIconGrid).arg(name.section('/', 1))
                                : source.filePath(name);
        const QString ofLook = QString(file).replace(".svg", "." + look + ".svg");
        if (QFileInfo::exists(ofLook)) file = ofLook;
        if (!renderer_.load(palette.apply(read(file)))) fail("no drawing: " + file);
        if (isThemed || name.startsWith("icons/")) margin_ = (size.width() - kToolIconGrid) / 2;
    }

    QImage render(int density)
    {
        if (isColourWheel_) return colourWheel(size_, density);
        QImage image(size_ * density, QImage::Format_ARGB32_Premultiplied);
        image.fill(Qt::transparent);
        QPainter painter(&image);
        painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
        const int inset = margin_ * density;
        renderer_.render(&painter, QRectF(image.rect()).adjusted(inset, inset, -inset, -inset));
        return image;
    }

private:
    const QSize size_;
    const bool isColourWheel_;
    int margin_ = 0;
    QSvgRenderer renderer_;
};

} // namespace

int main(int argc, char** argv)
{
    QCoreApplication application(argc, argv);
    const QStringList arguments = application.arguments();
    if (arguments.size() < 4) fail("TABLE LOOK OUTPUT [PREFIX]");
    const QString& table = arguments[1];
    const QString& look = arguments[2];
    const bool forResources = arguments.size() > 4;
    const QDir output(arguments[3]);
    const QDir source = QFileInfo(table).dir();
    const Palette palette(source.filePath("palette.txt"), look);

    QString entries;
    const auto write = [&](const QImage& image, const QString& name) {
        const QString fileName = output.filePath(name);
        if (!QDir().mkpath(QFileInfo(fileName).path()) || !image.save(fileName)) fail("cannot write " + fileName);
        entries += QString("<file alias=\"%1\">%2</file>\n").arg(name, QFileInfo(fileName).absoluteFilePath());
    };

    for (const QStringList& row : readTable(table)) {
        if (row.size() != 3) fail("a line needs a name, a size and a drawing: " + row.join(' '));
        Drawing drawing(row[2], parseSize(row[1]), source, look, palette);
        write(drawing.render(1), row[0]);
        if (forResources) write(drawing.render(2), QString(row[0]).replace(".png", "@2x.png"));
    }

    if (forResources) {
        QFile collection(output.filePath("pictures.qrc"));
        if (!collection.open(QIODevice::WriteOnly)) fail("cannot write " + collection.fileName());
        collection.write(
            QString("<RCC><qresource prefix=\"%1\">\n%2</qresource></RCC>\n").arg(arguments[4], entries).toUtf8());
    }
    return 0;
}
