// The fader of one DMX channel. 512 of them stand side by side in the channel view and follow the output frame 25 times
// a second, so a fader repaints only when what it shows has changed, and only that part.
// A fader never writes the show's levels: it emits what the user wants; the view applies it and calls setValue with
// what the show now holds. It keeps pointers into the show and the library from setChannel to the next setChannel. GUI
// thread only.
#pragma once

#include "widgets/basic/HandleDrag.h"
#include "widgets/faders/FaderBinding.h"
#include "widgets/faders/FaderFace.h"
#include "widgets/pickers/PickerRanges.h"
#include "widgets/remote/QRemoteItem.h"

#include <QList>
#include <QPixmap>
#include <QPointer>
#include <QTimer>
#include <QWidget>

class QLineEdit;

class QControlChannel : public QWidget, public QRemoteItem
{
    Q_OBJECT
    // For the style sheet.
    Q_PROPERTY(QColor boxColor MEMBER boxColor_)
    Q_PROPERTY(QColor boxEdgeColor MEMBER boxEdgeColor_)
    Q_PROPERTY(QColor textColor MEMBER textColor_)
    Q_PROPERTY(QColor grooveColor MEMBER grooveColor_)
    Q_PROPERTY(QColor scaleColor MEMBER scaleColor_)

public:
    static constexpr int kWidth = FaderFace::kWidth;
    // From one fader to the next. The channel view scrolls by this.
    static constexpr int kPitch = FaderFace::kPitch;

    explicit QControlChannel(QWidget* parent = nullptr);

    // Binds the fader to a channel of the patch, or to none. An unrecorded change is reported first, while
    // the fader is still bound to the old channel.
    void setChannel(CPatchChannel* channel);
    CPatchChannel* channel() const { return bound_.channel; }
    // Null for a channel that no fixture uses.
    CORVFixture* fixture() const { return bound_.fixture; }
    const CZFLChannel* libraryChannel() const { return bound_.libraryChannel; }
    // 0 none, 1 LTP, 2 HTP.
    int mergeMode() const;
    // While the show plays, only channels with an out mode can be changed.
    bool isBlocked() const;
    // Whether the message is one of the channel's learned commands.
    static bool isCommandOf(const CPatchChannel& channel, const CControlMessage& message);

    // Shows the level that the show holds; cheap when nothing has changed.
    void setValue(uchar level);
    uchar value() const { return level_; }
    // Reports a level that the user wants, and its end once no other follows for a moment.
    void changeValue(int level);
    // Reports the end of a change now instead of after the delay.
    void finishChange();
    // Does so if the fader is being dragged.
    void endDrag();

    // The mark of a selected fader. Only a marked fader can be dragged and turned.
    void setFocusMark(bool on);
    bool hasFocusMark() const { return selected_; }

    // For FaderBank: the fader then marks what has changed in its parent, which calls paintFace with the fader's place
    // and the area to paint, both in the parent's coordinates.
    void leavePaintingToParent();
    void paintFace(QPainter& painter, const QPoint& origin, const QRect& area);

signals:
    // The level that the user wants now; nChannel is the address 1..512, pFixture null for a free channel.
    void valueChanging(CORVFixture* pFixture, int nChannel, uchar value);
    // The preset that the user wants on the fader's library channel.
    void presetChanging(QControlChannel* channel, const CZFLPreset* preset);
    // A change is finished and should be recorded. The argument is always null: the sender is the fader.
    void valueChanged(QControlChannel* channel);
    // From the popups, once for each beam that uses the channel.
    void panTiltChanging(CORVFixtureBeam* pFixtureBeam, const QPoint& pos, PositionPart part = PositionPart::Both);
    void colorChanging(CORVFixtureBeam* pFixtureBeam, const QColor& color, ColorPart part = ColorPart::Whole);
    // The user wants another merge mode for the channel.
    void mergeModeChanging(CPatchChannel* channel, int mergeMode);
    // The fader was pressed, or, with `add`, moved by a learned command.
    void focusChanged(QControlChannel* control, bool add = false);

public slots:
    void OnMessageReceived(CControlMessage msg) override;
    void OnCancelLearningMessage() override;

protected:
    void mousePressEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void wheelEvent(QWheelEvent* event) override;
    void leaveEvent(QEvent* event) override;
    void contextMenuEvent(QContextMenuEvent* event) override;
    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    void changeEvent(QEvent* event) override;

private slots:
    void OnMenuRemote(QAction* action);
    void OnMenuPreset(CZFLChannel* channel, CZFLPreset* pPreset, const RangeValue& value);
    void OnColorChanging(const RangeColor& color, ColorPart part);
    void OnPanTiltChanging(const RangePoint& pos, PositionPart part);
    void OnToolsClosed();
    void OnValueChanged();
    void onTextChanged();
    void checkLineEditFocus();

private:
    QWidget* canvas();
    void updateRows(const QRect& part);
    void showSwatch(const FaderBinding::Swatch& swatch);

    void requestValue(int level);
    // The middle of the handle.
    void dragTo(double y);
    void stepTowards(const QPoint& point);
    int nextMergeMode() const;
    QControlPopup* makePicker();
    // False when the channel has presets but too few to choose from.
    bool openPicker(const QPoint& globalPosition);
    void openEditor();
    void closeEditor();

    FaderBinding bound_;
    FaderFace face_{*this};
    FaderFace::Colors colors_;
    QColor& boxColor_ = colors_.box;
    QColor& boxEdgeColor_ = colors_.boxEdge;
    QColor& textColor_ = colors_.text;
    QColor& grooveColor_ = colors_.groove;
    QColor& scaleColor_ = colors_.scale;
    FaderBinding::Swatch swatch_;
    QPixmap swatchIcon_;

    uchar level_ = 0;
    int shownMode_ = 0;
    // What the running change has got to, which the shown level follows with a delay. Fine wheels turn it by fractions.
    double wantedLevel_ = 0;
    bool dragging_ = false;
    HandleDrag handleDrag_{this};
    QRect grooveAtPress_; // the window may become smaller meanwhile
    bool selected_ = false;
    bool isPaintedByParent_ = false;
    QTimer settleTimer_;
    QLineEdit* editor_ = nullptr;
    QPointer<QControlPopup> picker_;
};
