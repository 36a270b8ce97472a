// Picks a colour, or a range of colours, on a round widget. Hue ring, saturation and value arcs in the HSV mode; red,
// green and blue arcs in the RGB mode. The wheel holds the end colour, which everybody reads, and the start colour of
// the range; they are the same while a single colour is picked. GUI thread.
#pragma once

#include "widgets/pickers/PickerRanges.h"
#include "widgets/remote/QControlRemotePopup.h"

#include <QPixmap>

#include <optional>

class QColorDialog;

class QControlColorWheel : public QControlRemotePopup
{
    Q_OBJECT

public:
    enum DisplayMode { Hsv = 0, Rgb = 1 };

    // With the centre preview, the disc in the middle shows the colours and opens a colour dialog.
    QControlColorWheel(QWidget* parent, int radius, bool centrePreview = false);

    // Shows a single colour, black for an invalid one; emits nothing.
    void setColor(const QColor& color);
    RangeColor colors() const { return colors_; }
    void setDisplayMode(DisplayMode mode);
    // Also while its dialog is open.
    bool isInHand() const override;

    void popup(const QPoint& globalPos) { QControlPopup::popup(globalPos, true); }

public slots:
    // Takes one whole colour as a change by the user.
    void computeCursorPositionFromColor(const QColor& color);
    // From the context menu: HSV or RGB.
    void OnContextMenu(QAction* action);
    // The colour dialog was accepted.
    void OncolorDialogClose();

signals:
    // While the user changes the colours.
    void colorChanging(const RangeColor& color, ColorPart part = ColorPart::Whole);
    // A change is finished. An invalid start means a single colour.
    void colorChanged(const RangeColor& color);
    // The colour dialog opens. Its colours are only tried, until one is chosen with colorChanged, or all are dropped.
    void colorsTried(QObject* dialog);
    void colorsDropped();

protected:
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void contextMenuEvent(QContextMenuEvent* event) override;
    void paintEvent(QPaintEvent* event) override;
    QRegion shape() const override;
    void emitFinalValue() override { emit colorChanged(colors_); }
    void applyCommand(const CControlMessage& message) override;

    // Sets both colours and emits the change; an invalid start follows the end.
    void changeColors(const QColor& end, const QColor& start, ColorPart part);

    int radius() const { return radius_; }

private:
    // What lies under the mouse: the free part of a ring, the span between the two colours' marks, or one of the marks.
    enum class Grip { Free, Span, Start, End };
    struct Zone
    {
        ColorPart component = ColorPart::Whole; // that is: no ring at all
        Grip grip = Grip::Free;
    };

    bool isInCentre(const QPoint& point) const;
    ColorPart componentAt(const QPoint& point) const;
    Zone zoneAt(const QPoint& point) const;
    void updateZone(const QPoint& point);
    void widenRange(const QPoint& point);
    void dragMark(const QPointF& point, const QPoint& globalPoint);
    void dragSpan(int upwards);
    void snapToSector(const QPoint& point);
    void openColorDialog();
    void dropDialogColors();

    void drawWheelImage();
    void paintCentre(QPainter& painter, double radius) const;
    void paintMarks(QPainter& painter, ColorPart component) const;

    int radius_;
    bool centrePreview_;
    DisplayMode displayMode_ = Hsv;
    RangeColor colors_{Qt::black, Qt::black};
    Zone zone_;
    HandleDrag handleDrag_{this};
    int pressedHue_ = 0;
    // Movement that was too small for a whole step.
    int dragRest_ = 0;
    QColorDialog* colorDialog_ = nullptr;
    // While the dialog is open.
    std::optional<RangeColor> colorsBeforeDialog_;
    QActionGroup* modeActions_ = nullptr;
    QPixmap wheelImage_;
};
