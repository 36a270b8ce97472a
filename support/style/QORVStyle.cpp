#include "support/style/QORVStyle.h"

#include "support/QtTralex.h"

#include <QApplication>
#include <QComboBox>
#include <QFile>
#include <QFont>
#include <QFontDatabase>
#include <QKeyEvent>
#include <QPainter>
#include <QStyleOption>
#include <QStyledItemDelegate>

#include <array>
#include <utility>

namespace {

const QString kFontFamily = QStringLiteral("Tahoma");
constexpr int kFontPixelSize = 10;
constexpr QColor kAccent(0, 155, 196);

constexpr std::array<QRgb, QORVStyle::kMarkingColorCount> kMarkingColors = {
    qRgb(0, 155, 196),  qRgb(71, 196, 0),  qRgb(255, 108, 0), qRgb(228, 0, 129),
    qRgb(157, 55, 251), qRgb(255, 255, 0), qRgb(255, 30, 0),  qRgb(136, 136, 136),
};

// The free Tahoma would measure its lines by bitmaps, which are never drawn, or by the size of its capitals: ten pixels
// for letters of eleven. Without these two tables the heights count that every Tahoma has.
void useFullLines(QByteArray& font)
{
    for (const char* table : {"EBLC", "OS/2"}) {
        // The names of the tables are at the beginning.
        const int name = font.indexOf(table);
        if (name >= 0) font.replace(name, 4, "none");
    }
}

// All sizes are made for Tahoma. Debian has a free one outside the folders where fonts are looked for.
void loadFont()
{
    static const bool loaded = [] {
        for (const char* name : {"tahoma.ttf", "tahomabd.ttf"}) {
            QFile file(QStringLiteral("/usr/share/wine/fonts/") + name);
            if (!file.open(QIODevice::ReadOnly)) continue;
            QByteArray font = file.readAll();
            useFullLines(font);
            QFontDatabase::addApplicationFontFromData(font);
        }
        // Chinese characters are written differently from country to country: each language names its own font.
        QFont::insertSubstitutions(
            kFontFamily, {"Verdana", "DejaVu Sans", "Noto Sans", "Liberation Sans", QtTralex::tr("Noto Sans CJK JP")});
        return true;
    }();
    Q_UNUSED(loaded)
}

void apply(const QString& sheetName, QStyle* baseStyle)
{
    // A menu bar in the desktop's panel isn't blocked by a dialog. KDE's theme takes this back while the application is
    // made, so it is set afterwards.
    QCoreApplication::setAttribute(Qt::AA_DontUseNativeMenuBar);
    loadFont();
    QFile sheet(sheetName);
    if (sheet.open(QIODevice::ReadOnly)) qApp->setStyleSheet(QString::fromUtf8(sheet.readAll()));
    QApplication::setPalette(QORVStyle::standardPalette(baseStyle));
    QFont font(kFontFamily);
    font.setPixelSize(kFontPixelSize);
    QApplication::setFont(font);
}

} // namespace

void QORVStyle::prepareApplication()
{
    QCoreApplication::setAttribute(Qt::AA_EnableHighDpiScaling);
    QCoreApplication::setAttribute(Qt::AA_UseHighDpiPixmaps);
    // At 150 % the window would lose half of a small screen if Qt rounded up.
    QGuiApplication::setHighDpiScaleFactorRoundingPolicy(Qt::HighDpiScaleFactorRoundingPolicy::RoundPreferFloor);
    // The dialogs of GNOME replace "gala.kwm" without a question when "gala" is typed.
    QCoreApplication::setAttribute(Qt::AA_DontUseNativeDialogs);
    // Nothing is drawn with OpenGL, and its driver would take 50 MB.
    if (!qEnvironmentVariableIsSet("QT_XCB_GL_INTEGRATION")) qputenv("QT_XCB_GL_INTEGRATION", "none");
    // On a Wayland desktop, only X11 programs are asked before the session ends, and only they can move the pointer and
    // place their dialogs.
    if (qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM") && !qEnvironmentVariableIsEmpty("DISPLAY")) {
        qputenv("QT_QPA_PLATFORM", "xcb");
        // Called when Qt has read it. The programs that this one starts choose for themselves.
        qAddPreRoutine([] { qunsetenv("QT_QPA_PLATFORM"); });
    }
}

void QORVStyle::applyWhiteLook(QStyle* baseStyle)
{
    Q_CLEANUP_RESOURCE(pictures_black);
    Q_INIT_RESOURCE(pictures_white);
    apply(":/Resources/styleWhite.css", baseStyle);
}

void QORVStyle::applyBlackLook(QStyle* baseStyle)
{
    Q_CLEANUP_RESOURCE(pictures_white);
    Q_INIT_RESOURCE(pictures_black);
    apply(":/Resources/styleBlack.css", baseStyle);
}

QPalette QORVStyle::standardPalette(QStyle* baseStyle)
{
    QPalette palette = baseStyle->standardPalette();
    palette.setColor(QPalette::Highlight, kAccent);
    palette.setColor(QPalette::HighlightedText, Qt::white);
    palette.setColor(QPalette::Disabled, QPalette::Light, QColor(255, 255, 255, 20));
    return palette;
}

QPixmap QORVStyle::picture(const QString& name, qreal density)
{
    QString file = name;
    if (density > 1) file.insert(file.lastIndexOf('.'), "@2x");
    return QPixmap(file);
}

QCursor QORVStyle::cursor(const QCursor& drawn)
{
    // Under X11, Qt counts the tip in pixels of the screen.
    const bool isX11 = QGuiApplication::platformName() == "xcb";
    const QPoint tip = drawn.hotSpot() * (isX11 ? drawn.pixmap().devicePixelRatio() : 1);
    return QCursor(drawn.pixmap(), tip.x(), tip.y());
}

QColor QORVStyle::getPaletteColor(int index)
{
    return kMarkingColors[index % kMarkingColors.size()];
}

void QORVStyle::polish(QApplication* application)
{
    QProxyStyle::polish(application);
    application->installEventFilter(this);
}

bool QORVStyle::eventFilter(QObject* object, QEvent* event)
{
    const bool isKey = event->type() == QEvent::KeyPress || event->type() == QEvent::KeyRelease;
    const bool isAlt = isKey && static_cast<QKeyEvent*>(event)->key() == Qt::Key_Alt;
    if (isAlt || event->type() == QEvent::ApplicationDeactivate) {
        const bool isHeld = event->type() == QEvent::KeyPress;
        if (std::exchange(altHeld_, isHeld) != isHeld)
            for (QWidget* window : QApplication::topLevelWidgets())
                window->update();
    }
    return QProxyStyle::eventFilter(object, event);
}

void QORVStyle::polish(QWidget* widget)
{
    QProxyStyle::polish(widget);
    // The delegate that a combo box brings along knows no style sheet, and packs its list too tight to hit a row.
    auto* box = qobject_cast<QComboBox*>(widget);
    if (box && box->itemDelegate()->inherits("QComboBoxDelegate")) box->setItemDelegate(new QStyledItemDelegate(box));
    // A tool tip lies over what the pointer goes to next, and would swallow a quick click there. Without the second
    // flag, Qt makes the tip's window twice under X11 and lets only the first one be clicked through.
    if (widget->inherits("QTipLabel"))
        widget->setWindowFlags(widget->windowFlags() | Qt::WindowTransparentForInput | Qt::WindowStaysOnTopHint);
}

void QORVStyle::drawControl(ControlElement element, const QStyleOption* option, QPainter* painter,
                            const QWidget* widget) const
{
    if (element == CE_HeaderLabel) {
        // The file dialog asks for titles at the left, which puts them at the top as well.
        QStyleOptionHeader header = *qstyleoption_cast<const QStyleOptionHeader*>(option);
        if (!(header.textAlignment & Qt::AlignVertical_Mask)) header.textAlignment |= Qt::AlignVCenter;
        return QProxyStyle::drawControl(element, &header, painter, widget);
    }
    if (element != CE_RubberBand) return QProxyStyle::drawControl(element, option, painter, widget);
    QColor fill = kAccent;
    fill.setAlpha(50);
    painter->setPen(kAccent);
    painter->setBrush(fill);
    painter->drawRect(option->rect.adjusted(0, 0, -1, -1));
}

int QORVStyle::styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                         QStyleHintReturn* returnData) const
{
    if (hint == SH_UnderlineShortcut) return altHeld_;
    // KDE opens a folder with one click, and the second click of a double-click would open a file in it.
    if (hint == SH_ItemView_ActivateItemOnSingleClick) return 0;
    // The base style's mask leaves nothing but the edge.
    return hint == SH_RubberBand_Mask ? 0 : QProxyStyle::styleHint(hint, option, widget, returnData);
}

QIcon QORVStyle::standardIcon(StandardPixmap icon, const QStyleOption* option, const QWidget* widget) const
{
    static const std::pair<StandardPixmap, const char*> kFileDialogIcons[] = {{SP_ArrowBack, "back"},
                                                                              {SP_ArrowForward, "forward"},
                                                                              {SP_FileDialogToParent, "parent"},
                                                                              {SP_FileDialogNewFolder, "newFolder"},
                                                                              {SP_FileDialogListView, "list"},
                                                                              {SP_FileDialogDetailedView, "details"},
                                                                              {SP_DirHomeIcon, "home"},
                                                                              {SP_DirIcon, "folder"},
                                                                              {SP_DirLinkIcon, "folder"},
                                                                              {SP_FileIcon, "file"},
                                                                              {SP_FileLinkIcon, "file"},
                                                                              {SP_ComputerIcon, "computer"},
                                                                              {SP_DriveHDIcon, "computer"}};
    for (const auto& [standard, name] : kFileDialogIcons)
        if (standard == icon) return QIcon(QStringLiteral(":/files/%1.png").arg(name));
    return QProxyStyle::standardIcon(icon, option, widget);
}

QPixmap QORVStyle::generatedIconPixmap(QIcon::Mode mode, const QPixmap& pixmap, const QStyleOption* option) const
{
    if (mode != QIcon::Disabled || pixmap.isNull()) return QProxyStyle::generatedIconPixmap(mode, pixmap, option);
    // Grey, since a faint red still warns, and faint on any background: the base style's grey is as bright as an icon
    // of the black theme.
    constexpr double kDisabledOpacity = 0.35;
    QImage faint = pixmap.toImage().convertToFormat(QImage::Format_ARGB32);
    for (int y = 0; y < faint.height(); ++y) {
        auto* line = reinterpret_cast<QRgb*>(faint.scanLine(y));
        for (int x = 0; x < faint.width(); ++x) {
            const int grey = qGray(line[x]);
            line[x] = qRgba(grey, grey, grey, static_cast<int>(qAlpha(line[x]) * kDisabledOpacity));
        }
    }
    return QPixmap::fromImage(faint);
}
