// The two themes of the program, white and black: each a set of pictures under the same names, a style sheet, a palette
// and a font. One theme is chosen at start-up and stays; GUI thread only. The pictures, the sheets and what they are
// made of stand in artwork/.
#pragma once

#include <QColor>
#include <QCursor>
#include <QPalette>
#include <QProxyStyle>

class QORVStyle : public QProxyStyle
{
    Q_OBJECT

public:
    // Owns the base style.
    explicit QORVStyle(QStyle* baseStyle) : QProxyStyle(baseStyle) {}

    // Call it before the application object is made.
    static void prepareApplication();
    static void applyWhiteLook(QStyle* baseStyle);
    static void applyBlackLook(QStyle* baseStyle);

    // The base style's own palette with the program's highlight.
    static QPalette standardPalette(QStyle* baseStyle);

    // A picture of the resources in the density of the screen that it is drawn on. Those of double density have two
    // pixels for each of the picture's own.
    static QPixmap picture(const QString& name, qreal density);
    // A cursor with a picture as it has to be set, so that its tip is in the right place at every density.
    static QCursor cursor(const QCursor& drawn);

    // One of the eight colours that mark fixtures, patch cells and scene buttons; they repeat after the eighth.
    static constexpr int kMarkingColorCount = 8;
    static QColor getPaletteColor(int index);

    using QProxyStyle::polish;
    void polish(QApplication* application) override;
    void polish(QWidget* widget) override;
    void drawControl(ControlElement element, const QStyleOption* option, QPainter* painter,
                     const QWidget* widget = nullptr) const override;
    int styleHint(StyleHint hint, const QStyleOption* option = nullptr, const QWidget* widget = nullptr,
                  QStyleHintReturn* returnData = nullptr) const override;
    QIcon standardIcon(StandardPixmap icon, const QStyleOption* option = nullptr,
                       const QWidget* widget = nullptr) const override;
    QPixmap generatedIconPixmap(QIcon::Mode mode, const QPixmap& pixmap, const QStyleOption* option) const override;

protected:
    // Watches the Alt key: the letters that it calls are underlined while it is held.
    bool eventFilter(QObject* object, QEvent* event) override;

private:
    bool altHeld_ = false;
};
