// A row of tabs on a light band, above the top edge of a framed panel: the mode tabs of the channel strip and the
// makers' tabs of the colour-filter catalogue. The owner gives it its rectangle, usually 26 pixels high.
#pragma once

#include <QTabBar>

namespace zephora {

class PanelTabBar : public QTabBar
{
    Q_OBJECT

public:
    static constexpr int kHeaderHeight = 22;

    explicit PanelTabBar(QWidget* parent = nullptr);

    // Without it only the tabs are drawn. On by default.
    void setFillBackground(bool fill);

    // Draws the band and the panel into a rectangle.
    static void paintControl(QPainter& painter, const QRect& rect);

protected:
    QSize tabSizeHint(int index) const override;
    QSize minimumTabSizeHint(int index) const override { return tabSizeHint(index); }
    void paintEvent(QPaintEvent* event) override;
    void wheelEvent(QWheelEvent* event) override;

private:
    bool fillBackground_ = true;
};

// Both tab rows look alike.
using CChanTabPaintManager = PanelTabBar;
using CColorTabPaintManager = PanelTabBar;

} // namespace zephora
