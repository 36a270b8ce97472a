// Picks one of a library channel's presets (a gobo, a colour, a strobe range) on a ring, and the level inside the
// preset's DMX range on a second ring within. Each preset can learn a command. Presets and channel belong to the
// fixture library. GUI thread.
#pragma once

#include "widgets/pickers/PickerRanges.h"
#include "widgets/pickers/QControlPopup.h"

#include <vector>

class CZFLChannel;
class CZFLPreset;

class QControlPresets : public QControlPopup
{
    Q_OBJECT

public:
    // The channel may be null: a ring of presets that belong to none.
    QControlPresets(QWidget* parent, CZFLChannel* channel, int radius);

    void addPreset(CZFLPreset* preset, int level);
    // Shows a preset at a level, or none when the ring doesn't hold it. Emits nothing.
    void selectPreset(CZFLPreset* preset, int level);
    // Selects a preset as the user does, with both ends of its level as percents of its range; -1 means the preset's
    // default level, index -1 no preset.
    virtual void setPresetPercents(int index, int startPercent, int endPercent);

    CZFLChannel* presetOwner() const { return channel_; }
    int presetCount() const { return int(presets_.size()); }

    void setRangeMode(bool on) override;

public slots:
    void OnMessageReceived(CControlMessage message) override;
    void OnCancelLearningMessage() override;

signals:
    // While the user changes the preset or its level; a null preset means none.
    void presetChanging(CZFLChannel* pChannel, CZFLPreset* pPreset, const RangeValue& value);
    void presetChanged(CZFLChannel* pChannel, CZFLPreset* pPreset, const RangeValue& value);

protected slots:
    void OnMenuRemote(QAction* action) override;

protected:
    struct Entry
    {
        CZFLPreset* preset;
        RangeValue value;
    };

    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void leaveEvent(QEvent* event) override;
    void contextMenuEvent(QContextMenuEvent* event) override;
    void paintEvent(QPaintEvent* event) override;
    QRegion shape() const override;
    bool event(QEvent* event) override;
    void emitFinalValue() override;

    // How a change leaves the ring; a ring with signals of its own overrides these two. The preset is null for none.
    virtual void emitChanging(CZFLPreset* preset, const RangeValue& value);
    virtual void emitChanged(CZFLPreset* preset, const RangeValue& value);

    const std::vector<Entry>& presets() const { return presets_; }
    // -1 when no preset is selected.
    int selectedIndex() const { return selected_; }

private:
    // What a drag on the level ring does.
    enum class LevelDrag { None, Relative, Start, End };

    const Entry* selectedEntry() const;
    int indexAtAngle(double angle) const;
    int percentAtAngle(double degrees) const;
    bool isOnLevelRing(const QPoint& point) const;
    void updateLevelHover(const QPoint& point);
    void updateHover(const QPoint& point);
    void pressLevel(const QPoint& point, const QPoint& globalPoint);
    QPointF markedPoint(double radius) const;
    void dragLevel(const QPointF& point, const QPoint& globalPoint);
    void paintPresets(QPainter& painter);
    void paintLevel(QPainter& painter);

    CZFLChannel* channel_;
    QString channelName_;
    int radius_;
    QPainterPath presetRing_;
    QPainterPath levelRing_;
    std::vector<Entry> presets_;
    LevelDrag levelDrag_ = LevelDrag::None;
    HandleDrag handleDrag_{this};
    int startPercent_ = 0;
    int endPercent_ = 0;
    int selected_ = -1;
    int hover_ = -1;
    // The preset under the last context menu.
    int context_ = -1;
};
