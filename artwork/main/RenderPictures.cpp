// Renders the drawings of a table into pictures, at build time.
//
//   RenderPictures TABLE LOOK OUTPUT [PREFIX]
//
// A line of the table names a picture, its size in pixels and its drawing; artwork/README.md has the whole form.
// Colours change with the theme as palette.txt says; a drawing "x.black.svg" takes the place of "x.svg" in the black
// theme. With a PREFIX, each picture is also made for screens of double density, as "x@2x.png", and a resource
// collection "pictures.qrc" of all of them is written.
//
// Drawings hold no text: letters are drawn, so that no font matters here.
#include <QCoreApplication>
#include <QDir>
#include <QFile>
#include <QImage>
#include <QPainter>
#include <QRegularExpression>
#include <QSvgRenderer>

#include <cmath>
#include <cstdio>
#include <cstdlib>

namespace {

const QString kIconTheme = QStringLiteral("/usr/share/icons/breeze/actions/");
// Tool icons, the theme's and ours, are drawn on a grid of 22 pixels and sit in the middle of a larger picture.
constexpr int kToolIconGrid = 22;
constexpr qreal kLetterProportion = 0.7;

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

// A line whose name holds "{a,b}" or "{01..16}" stands for one line for each value, which also replaces "@n@".
QVector<QStringList> expandFamily(const QStringList& row)
{
    static const QRegularExpression family("\\{(.*)\\}");
    const auto match = family.match(row.first());
    if (!match.hasMatch()) return {row};
    QStringList values;
    for (const QString& item : match.captured(1).split(',')) {
        const QStringList ends = item.split("..");
        if (ends.size() != 2) values += item;
        for (int n = ends.first().toInt(); ends.size() == 2 && n <= ends.last().toInt(); ++n)
            values += QString::number(n).rightJustified(ends.first().size(), '0');
    }
    QVector<QStringList> rows;
    for (const QString& value : values)
        rows += QStringList(row).replaceInStrings(match.captured(), value).replaceInStrings("@n@", value);
    return rows;
}

// What a theme makes of the colours that the drawings are drawn in.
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

// What all lines of a table share.
struct Sources
{
    QDir table;
    QDir artwork; // holds palette.txt and letters/
    QString look;
    Palette palette;
};

// The picture that a line of the table describes.
class Picture
{
public:
    Picture(const QStringList& row, const Sources& sources)
        : sources_(sources), size_(parseSize(row[1])), layers_(row[2].split('+'))
    {
        for (const QString& option : row.mid(3)) {
            if (option.startsWith("frames="))
                frameCount_ = option.section('=', 1).toInt();
            else
                replacements_ += {option.section('=', 0, 0).toUtf8(), option.section('=', 1).toUtf8()};
        }
    }

    QImage render(int density) const
    {
        if (layers_.first() == "colour-wheel") return colourWheel(size_, density);
        QImage image(QSize(size_.width() * frameCount_, size_.height()) * density, QImage::Format_ARGB32_Premultiplied);
        image.fill(Qt::transparent);
        QPainter painter(&image);
        painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
        painter.scale(density, density);
        for (int frame = 0; frame < frameCount_; ++frame) {
            painter.setClipRect(QRect(QPoint(), size_));
            for (const QString& layer : layers_)
                paintLayer(painter, layer, frame);
            painter.translate(size_.width(), 0);
        }
        return image;
    }

private:
    void paintLayer(QPainter& painter, const QString& layer, int frame) const
    {
        const QString name = layer.section('@', 0, 0);
        const QStringList place = layer.section('@', 1).split(',');
        const bool isThemed = name.startsWith("breeze/");
        QRectF box(QPointF(), size_);
        if (place.size() == 4) {
            box = {place[0].toDouble(), place[1].toDouble(), place[2].toDouble(), place[3].toDouble()};
        } else if (isThemed || name.startsWith("icons/")) {
            const int margin = (size_.width() - kToolIconGrid) / 2;
            box.adjust(margin, margin, -margin, -margin);
        }

        if (name.startsWith("letters:")) return paintLetters(painter, name.section(':', 1), box);
        const QString file = isThemed
                                 ? QString("%1%2/%3.svg").arg(kIconTheme).arg(kToolIconGrid).arg(name.section('/', 1))
                                 : sources_.table.filePath(name);
        paintDrawing(painter, file, box, frame);
    }

    // Side by side in the middle of the box, narrower if they don't fit.
    void paintLetters(QPainter& painter, const QString& text, const QRectF& box) const
    {
        const qreal width = qMin(box.height() * kLetterProportion, box.width() / text.size());
        QRectF cell(box.center().x() - width * text.size() / 2, box.top(), width, box.height());
        for (const QChar letter : text) {
            paintDrawing(painter, sources_.artwork.filePath(QString("letters/%1.svg").arg(letter)), cell, 0);
            cell.translate(width, 0);
        }
    }

    void paintDrawing(QPainter& painter, const QString& file, const QRectF& box, int frame) const
    {
        const QString ofLook = QString(file).replace(".svg", "." + sources_.look + ".svg");
        QByteArray text = read(QFileInfo::exists(ofLook) ? ofLook : file);
        for (const auto& [from, to] : replacements_)
            text.replace(from, to);
        QSvgRenderer renderer;
        if (!renderer.load(sources_.palette.apply(animate(text, frame)))) fail("no drawing: " + file);
        renderer.render(&painter, box);
    }

    // Fills in "@ramp 0 360@", which runs once from the first number toward the second, and "@wave 4 16@", which goes
    // there and back.
    QByteArray animate(const QByteArray& drawing, int frame) const
    {
        static const QRegularExpression value("@(ramp|wave) (\\S+) (\\S+?)@");
        const double phase = double(frame) / frameCount_;
        QString text = QString::fromUtf8(drawing);
        for (auto match = value.match(text); match.hasMatch(); match = value.match(text)) {
            const double part = match.captured(1) == "ramp" ? phase : (1 - std::cos(2 * M_PI * phase)) / 2;
            const double from = match.captured(2).toDouble();
            text.replace(match.captured(),
                         QString::number(from + (match.captured(3).toDouble() - from) * part, 'f', 3));
        }
        return text.toUtf8();
    }

    const Sources& sources_;
    const QSize size_;
    const QStringList layers_;
    int frameCount_ = 1;
    QVector<QPair<QByteArray, QByteArray>> replacements_;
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
    QDir artwork = QFileInfo(table).absoluteDir();
    while (!artwork.exists("palette.txt"))
        if (!artwork.cdUp()) fail("no palette.txt above " + table);
    const Sources sources{QFileInfo(table).dir(), artwork, look, Palette(artwork.filePath("palette.txt"), look)};

    QString entries;
    const auto write = [&](const QImage& image, const QString& name) {
        const QString fileName = output.filePath(name);
        if (!QDir().mkpath(QFileInfo(fileName).path()) || !image.save(fileName)) fail("cannot write " + fileName);
        entries += QString("<file>%1</file>\n").arg(name);
    };

    for (const QStringList& line : readTable(table)) {
        if (line.size() < 3) fail("a line needs a name, a size and a drawing: " + line.join(' '));
        for (const QStringList& row : expandFamily(line)) {
            const Picture picture(row, sources);
            write(picture.render(1), row[0]);
            if (forResources) write(picture.render(2), QString(row[0]).replace(".png", "@2x.png"));
        }
    }

    if (forResources) {
        QFile collection(output.filePath("pictures.qrc"));
        if (!collection.open(QIODevice::WriteOnly)) fail("cannot write " + collection.fileName());
        collection.write(
            QString("<RCC><qresource prefix=\"%1\">\n%2</qresource></RCC>\n").arg(arguments[4], entries).toUtf8());
    }
    return 0;
}
