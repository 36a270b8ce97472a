/*
 * Draws the presets as sectors of an outer ring and the selected preset's level as a pie on an
 * inner ring, and turns mouse and remote input into changes of both. Such changes go through
 * setPresetPercents, which stores the selection, works out the DMX levels and announces them with
 * emitChanging; the release of the button then sends the stored value through emitFinalValue.
 * selectPreset sets the same state silently. While no button is down, hovering chooses levelDrag_,
 * which the next press may keep. Percents drive the drawing and dragging, while each Entry holds
 * the levels that go out.
 */
#include "widgets/pickers/QControlPresets.h"

#include "Core/library/CZFLChannel.h"
#include "Core/library/CZFLPreset.h"
#include "app/ORV.h"
#include "support/QtTralex.h"
#include "support/dialogs/Dialogs.h"
#include "widgets/basic/PlainToolTip.h"

#include <QActionGroup>
#include <QHelpEvent>
#include <QMenu>
#include <QMouseEvent>
#include <QPainter>
#include <QToolTip>
#include <algorithm>
#include <cmath>

namespace {

constexpr int kRingWidth = 35;
constexpr int kRingGap = 5;
constexpr int kHalfSlot = 3;
constexpr int kMarkSize = 23;
// How near to a level's mark, in percent, the mouse takes hold of it, and how far it may run ahead of it in a drag.
constexpr int kGrabDistance = 5;
constexpr int kReach = 15;

constexpr double kTurn = 2 * M_PI;
const QColor kOutline(120, 120, 120, 190);

// The result keeps its fraction, and the callers cut it off. In a preset from 0 to 255, 50 percent
// is 127.5 and becomes 127, which levelToPercent would turn into 49. So the ring keeps the
// percents as they were set instead of working them out again from the level.
double percentToLevel(const CZFLPreset& preset, int percent)
{
    return (preset.dmxEnd - preset.dmxStart) * percent / 100.0 + preset.dmxStart;
}

// A preset of a single level has no scale: it always stands at its start.
int levelToPercent(const CZFLPreset& preset, int level)
{
    const int span = preset.dmxEnd - preset.dmxStart;
    return span ? int((level - preset.dmxStart) * 100.0 / span) : 0;
}

// The level scale runs clockwise from straight down to straight down. The full level stops just before the slot.
double angleOfPercent(int percent)
{
    // The divisor 101 keeps 100 percent short of a whole turn: its sweep is 356, which gives 274
    // degrees, while 0 percent gives 270. 50 percent sweeps 178 and stands at 92, nearly straight
    // up.
    const int sweep = percent * 360 / 101;
    return (sweep < 270 ? 270 : 630) - sweep;
}

// The library keeps a preset's command without its source. The numbers of MIDI, keys and the app's elements differ;
// only those of the input ports look like keys, and input ports choose no presets.
bool choosesPreset(const CZFLPreset& preset, const CControlMessage& message)
{
    return !preset.shortcut.isNull() && preset.shortcut == message &&
           message.getSource() != CControlMessage::InterfaceInput;
}

// Both texts go into one arg call, so a preset name that itself contains %2 is left as it is.
QString levelTip(const CZFLPreset& preset, int percent)
{
    return plainToolTip(QStringLiteral("%1:%2%").arg(preset.name, QString::number(percent)));
}

} // namespace

QControlPresets::QControlPresets(QWidget* parent, CZFLChannel* channel, int radius)
    : QControlPopup(parent), channel_(channel), channelName_(channel ? channel->GetName() : QString()), radius_(radius)
{
    setFixedSize(2 * radius + 1, 2 * radius + 1);
    // Without tracking, Qt sends moves only while a button is down, and mouseMoveEvent could not
    // update the hover.
    setMouseTracking(true);
    setAttribute(Qt::WA_TranslucentBackground);
    setAttribute(Qt::WA_DeleteOnClose);

    const QPointF center = paintCenter();
    presetRing_ = ring(radius, radius - kRingWidth);
    // With a radius of 100 the presets lie between 100 and 65 and the level between 60 and 30. The
    // slot runs down from the centre, as y grows downwards, and parts the two ends of the scale.
    const int levelRadius = radius - kRingWidth - kRingGap;
    QPainterPath slot;
    slot.addRect(center.x() - kHalfSlot, center.y(), 2 * kHalfSlot, levelRadius);
    levelRing_ = ring(levelRadius, levelRadius / 2).subtracted(slot);
}

void QControlPresets::addPreset(CZFLPreset* preset, int level)
{
    // The ring keeps the bare pointer, so the preset must not be null and must outlive its entry.
    // The stored range runs from the preset's start to the given level until selectPreset or
    // setPresetPercents replaces it.
    presets_.push_back({preset, {preset->dmxStart, level}});
    if (!preset->shortcut.isNull()) connectRemoteMessages();
    update();
}

void QControlPresets::selectPreset(CZFLPreset* preset, int level)
{
    const auto found =
        std::find_if(presets_.begin(), presets_.end(), [preset](const Entry& entry) { return entry.preset == preset; });
    if (found == presets_.end()) {
        // A null preset gets here, too, as no entry holds one. Nothing is repainted when the ring
        // already shows none.
        if (selected_ == -1 && level == 0) return;
        selected_ = -1;
        startPercent_ = endPercent_ = 0;
    } else {
        selected_ = int(found - presets_.begin());
        startPercent_ = endPercent_ = levelToPercent(*preset, level);
        // The entry gets the level that the whole percent stands for, as in setPresetPercents: 128
        // in a preset from 0 to 255 is 50 percent and is stored as 127.
        const int shown = int(percentToLevel(*preset, endPercent_));
        found->value = {shown, shown};
    }
    update();
}

void QControlPresets::setPresetPercents(int index, int startPercent, int endPercent)
{
    selected_ = index;
    if (index < 0) {
        emitChanging(nullptr, {});
    } else {
        Entry& entry = presets_[index];
        // With a default of 64 in a preset from 0 to 255, -1 becomes 25 percent, and the level
        // goes out as 63.
        const int defaultPercent = levelToPercent(*entry.preset, entry.preset->dmxDefault);
        if (startPercent < 0) startPercent = defaultPercent;
        if (endPercent < 0) endPercent = defaultPercent;
        entry.value = {int(percentToLevel(*entry.preset, startPercent)),
                       int(percentToLevel(*entry.preset, endPercent))};
        emitChanging(entry.preset, entry.value);
    }
    startPercent_ = startPercent;
    endPercent_ = endPercent;
    update();
}

void QControlPresets::setRangeMode(bool on)
{
    QControlPopup::setRangeMode(on);
    update();
}

void QControlPresets::emitChanging(CZFLPreset* preset, const RangeValue& value)
{
    emit presetChanging(channel_, preset, value);
}

void QControlPresets::emitChanged(CZFLPreset* preset, const RangeValue& value)
{
    emit presetChanged(channel_, preset, value);
}

// The pointer leads into presets_, so it must not be kept across addPreset, which may move the
// entries.
const QControlPresets::Entry* QControlPresets::selectedEntry() const
{
    return selected_ < 0 ? nullptr : &presets_[selected_];
}

void QControlPresets::emitFinalValue()
{
    // The value comes from the entry, where setPresetPercents or selectPreset left it. Without a
    // selection the signal carries null and a default range.
    const Entry* entry = selectedEntry();
    emitChanged(entry ? entry->preset : nullptr, entry ? entry->value : RangeValue());
}

// The presets share the ring equally; the first is centred straight up, the next ones follow counter-clockwise.
int QControlPresets::indexAtAngle(double angle) const
{
    // Without presets there is no sector to find, and the modulo below would divide by zero.
    if (presets_.empty()) return -1;
    const double step = kTurn / presets_.size();
    // Counts from the border where the first sector begins; the added turns keep the argument of
    // fmod positive. With four presets an angle of pi, straight left, lies 1.5 steps on, so ceil
    // gives 2 and the index is 1. Exactly on the first border ceil gives 0, and adding the count
    // turns -1 into 3, the last preset.
    const double fromFirst = std::fmod(angle - (M_PI / 2 - step / 2) + 2 * kTurn, kTurn);
    // A border belongs to the sector before it.
    return (int(std::ceil(fromFirst / step)) - 1 + presetCount()) % presetCount();
}

// Turns degrees, which run counter-clockwise from the right, into the clockwise way from straight
// down. 90 degrees is a way of 180 and gives 50 percent; 0 degrees is a way of 270 and gives 75.
// The modulo makes straight down 0 instead of a full turn, so within one turn the result stays
// between 0 and 99.
int QControlPresets::percentAtAngle(double degrees) const
{
    const int down = int(degrees);
    return ((down < 270 ? 270 : 630) - down) % 360 * 100 / 360;
}

// paintEvent shows the level under the same conditions. Keep the two in step, or the mouse would
// take hold of a ring that isn't drawn.
bool QControlPresets::isOnLevelRing(const QPoint& point) const
{
    const Entry* entry = selectedEntry();
    return entry && entry->preset->HasLevel() && !isPoppedUp() && levelRing_.contains(point);
}

// Chooses what a press here would drag. With a range from 20 to 60, the mouse at 22 takes the
// start, at 58 the end, at 40 both together, and at 80 nothing. Where both marks are equally near,
// the end wins. A single level has only its end mark, and all that lies further below it drags
// relatively.
void QControlPresets::updateLevelHover(const QPoint& point)
{
    const int percent = percentAtAngle(degreesAt(point));
    const int toStart = qAbs(percent - startPercent_);
    const int toEnd = qAbs(percent - endPercent_);
    const bool isRange = startPercent_ != endPercent_;

    if (isRange && toStart < toEnd && toStart < kGrabDistance)
        levelDrag_ = LevelDrag::Start;
    else if (toEnd < kGrabDistance)
        levelDrag_ = LevelDrag::End;
    else if (percent < endPercent_ && (!isRange || percent > startPercent_))
        levelDrag_ = LevelDrag::Relative;
    else
        levelDrag_ = LevelDrag::None;

    setCursor(levelDrag_ == LevelDrag::None       ? Qt::ArrowCursor
              : levelDrag_ == LevelDrag::Relative ? Qt::SizeVerCursor
                                                  : Qt::PointingHandCursor);
}

void QControlPresets::updateHover(const QPoint& point)
{
    // So that the panel around the ring gets the Ctrl key, which switches the range mode.
    setFocus(Qt::MouseFocusReason);
    int hover = -1;
    if (isOnLevelRing(point)) {
        updateLevelHover(point);
    } else {
        levelDrag_ = LevelDrag::None;
        setCursor(Qt::ArrowCursor);
        if (presetRing_.contains(point)) hover = indexAtAngle(angleAt(point));
    }
    if (hover != hover_) update();
    hover_ = hover;
}

void QControlPresets::mousePressEvent(QMouseEvent* event)
{
    if (event->button() != Qt::LeftButton) return;
    buttonHeld_ = true;
    relativeDrag_.beginWithPress(event->globalPos());
    if (isOnLevelRing(event->pos())) {
        // pressLevel comes first, because markedPoint reads the percents and the levelDrag_ that
        // it sets.
        pressLevel(event->pos(), event->globalPos());
        handleDrag_.begin(event->pos(), markedPoint(distanceFromCenter(event->pos())), HandleDrag::kShortDistance);
        return;
    }
    hover_ = -1;
    levelDrag_ = LevelDrag::None;
    if (!presetRing_.contains(event->pos())) {
        // A press off the preset ring selects nothing, so its release must not send a final value.
        buttonHeld_ = false;
        if (isPoppedUp()) OnHide();
        return;
    }
    if (isPoppedUp()) OnHide();
    setPresetPercents(indexAtAngle(angleAt(event->pos())), -1, -1);
}

// Outside range mode a single level of 60 stays where it is for a press at 54, which starts a
// relative drag, but jumps to a press at 55 or at 90. In range mode, or when a range is shown, a
// press outside the ends pulls the nearer one there: 30 to 60 becomes 30 to 80 for a press at 80.
void QControlPresets::pressLevel(const QPoint& point, const QPoint& globalPoint)
{
    const int percent = percentAtAngle(degreesAt(point));
    if (startPercent_ == endPercent_ && !isRangeMode()) {
        if (percent < endPercent_ - kGrabDistance) {
            levelDrag_ = LevelDrag::Relative;
            return;
        }
        setPresetPercents(selected_, percent, percent);
        levelDrag_ = LevelDrag::End;
        // The level already stands at the press, so this shows its tooltip and announces the same
        // value once more.
        dragLevel(point, globalPoint);
    } else if (percent > endPercent_) {
        setPresetPercents(selected_, startPercent_, percent);
        levelDrag_ = LevelDrag::End;
    } else if (percent < startPercent_) {
        setPresetPercents(selected_, percent, endPercent_);
        levelDrag_ = LevelDrag::Start;
    } else {
        // Between the ends, levelDrag_ stays as the hover chose it: one of the ends or both
        // together.
        return;
    }
    setCursor(Qt::PointingHandCursor);
}

void QControlPresets::mouseMoveEvent(QMouseEvent* event)
{
    if (!buttonHeld_) {
        updateHover(event->pos());
        return;
    }
    // After a double click the button counts as held although no preset is selected.
    if (!selectedEntry()) return;
    if (levelDrag_ == LevelDrag::Relative)
        dragLevel(event->pos(), event->globalPos());
    else if (const auto mark = handleDrag_.move(event->pos()))
        dragLevel(*mark, event->globalPos());
}

// Where the mouse would have to be for the level that it drags.
QPointF QControlPresets::markedPoint(double radius) const
{
    constexpr int kHighest = 99;
    // The half percent aims at the middle of a step, so percentAtAngle reads the same percent
    // back: 50 gives 88.2 degrees and then 50 again. Uncapped, 100 would give -91.8, which is just
    // past straight down and reads as 0.
    const int percent = qMin(levelDrag_ == LevelDrag::Start ? startPercent_ : endPercent_, kHighest);
    return markAt(270 - (percent + 0.5) * 3.6, radius);
}

void QControlPresets::dragLevel(const QPointF& point, const QPoint& globalPoint)
{
    const int percent = percentAtAngle(degreesOfMark(point));
    int start = startPercent_;
    int end = endPercent_;
    switch (levelDrag_) {
    case LevelDrag::None:
        return;
    case LevelDrag::Relative: {
        // Screen y grows downwards, so the sign is turned: a movement of one pixel upwards adds
        // one percent.
        const int upwards = -relativeDrag_.move(globalPoint).y();
        if (upwards == 0) return;
        setCursor(Qt::BlankCursor);
        // Each end is bounded by itself, so a range that is pushed against the limit gets
        // narrower: 20 to 60 moved up by 50 becomes 70 to 100.
        start = qBound(0, start + upwards, 100);
        end = qBound(0, end + upwards, 100);
        break;
    }
    case LevelDrag::Start:
        // The two ends of the scale touch: a mouse that runs over the slot doesn't carry the level along.
        if (qAbs(start - percent) > kReach) return;
        start = qMin(percent, end);
        break;
    case LevelDrag::End:
        if (qAbs(end - percent) > kReach) return;
        // A single level moves as a whole. The same goes for a range whose end was pushed down to
        // its start: from the next move on, both travel together.
        if (start == end) start = percent;
        end = qMax(start, percent);
        break;
    }
    if (levelDrag_ != LevelDrag::Relative)
        QToolTip::showText(globalPoint, levelTip(*selectedEntry()->preset, percent), this);
    setPresetPercents(selected_, start, end);
}

void QControlPresets::mouseReleaseEvent(QMouseEvent* event)
{
    if (event->button() != Qt::LeftButton || !buttonHeld_) return;
    buttonHeld_ = false;
    // After a relative drag the pointer may be back at the press, so the hover is worked out from
    // the place that end returns. This also replaces the blank cursor of such a drag.
    updateHover(mapFromGlobal(relativeDrag_.end(event->globalPos())));
    emitFinalValue();
}

void QControlPresets::mouseDoubleClickEvent(QMouseEvent* event)
{
    if (event->button() != Qt::LeftButton) return;
    // Qt sends a double click in place of the second press, and a release follows. The button has
    // to count as held, or mouseReleaseEvent would return early and presetChanged would not tell
    // that the preset is gone.
    buttonHeld_ = true;
    levelDrag_ = LevelDrag::None;
    setPresetPercents(-1, 0, 0);
}

void QControlPresets::leaveEvent(QEvent*)
{
    hover_ = -1;
    update();
}

bool QControlPresets::event(QEvent* event)
{
    if (event->type() != QEvent::ToolTip) return QControlPopup::event(event);

    QString tip;
    if (hover_ >= 0) {
        const QString name = presets_[hover_].preset->name;
        tip = plainToolTip(channelName_.isEmpty() ? name : QStringLiteral("%1:\n%2").arg(channelName_, name));
    } else if (selectedEntry() && (levelDrag_ == LevelDrag::Start || levelDrag_ == LevelDrag::End)) {
        const Entry& entry = *selectedEntry();
        const int level = levelDrag_ == LevelDrag::Start ? entry.value.start : entry.value.end;
        tip = levelTip(*entry.preset, entry.preset->GetPercent(level));
    }
    if (tip.isEmpty()) {
        QToolTip::hideText();
        // An ignored tooltip event goes on to the parent widget, which can show a tip of its own.
        event->ignore();
    } else {
        QToolTip::showText(static_cast<QHelpEvent*>(event)->globalPos(), tip, this);
    }
    return true;
}

void QControlPresets::contextMenuEvent(QContextMenuEvent* event)
{
    if (hover_ < 0) return;
    // The chosen action and the learned message arrive later, when hover_ may have changed or been
    // reset by leaveEvent.
    context_ = hover_;
    const QList<QAction*> actions =
        learnActions(QtTralex::tr("Learn MIDI/Tapdeck command..."), QtTralex::tr("Clear MIDI/Tapdeck command"))
            ->actions();
    actions[0]->setEnabled(theApp()->isMidiLearnAvailable() || theApp()->isRemoteLearnAvailable());
    actions[1]->setEnabled(!presets_[context_].preset->shortcut.isNull());
    QMenu menu;
    menu.addActions(actions);
    Dialogs::exec(menu, *this, event->globalPos());
}

void QControlPresets::OnMenuRemote(QAction* action)
{
    // Learning is the first action of the group, in the order in which contextMenuEvent passes the
    // texts.
    if (action->actionGroup()->actions().indexOf(action) == 0) {
        startLearning({CControlMessage::Midi, CControlMessage::Remote});
    } else if (context_ >= 0) {
        presets_[context_].preset->shortcut.clear();
        // A preset that belongs to no channel is not saved with the show.
        if (channel_) markShowModified();
    }
}

void QControlPresets::OnMessageReceived(CControlMessage message)
{
    const int type = message.getType();
    if (isLearning(message)) {
        stopLearning();
        // A null message ends the learning and leaves the old command in place.
        if (context_ < 0 || message.isNull()) return;
        if (type != CControlMessage::ColorWheel && type != CControlMessage::Point) {
            presets_[context_].preset->shortcut.set(message);
            if (channel_) markShowModified();
        }
        connectRemoteMessages();
        return;
    }
    // When several presets share a command, the first one added is chosen.
    const auto found = std::find_if(presets_.begin(), presets_.end(),
                                    [&message](const Entry& entry) { return choosesPreset(*entry.preset, message); });
    if (found == presets_.end()) return;

    // Only the app tells of a movement's end.
    const bool isEnd = message.getEvent() == CControlMessage::Up;
    // An app slider that moves to 128 sends only presetChanging, and its Up then brings
    // presetChanged. A MIDI press sends both at once.
    const bool goesOn = message.getSource() == CControlMessage::Remote && !isEnd;
    // The app's buttons end with the value 0, too.
    const bool isRelease =
        !message.isPress() || (message.getValue() == 0 && message.getSource() == CControlMessage::Remote);
    if (isRelease && !isEnd) return;

    const bool carriesLevel = message.getSource() == CControlMessage::Midi || type == CControlMessage::Slider ||
                              type == CControlMessage::Dial;
    // A value of 128 becomes 50 percent and 255 becomes 100. With -1, setPresetPercents takes the
    // preset's default level, as for a press on its sector.
    const int percent = found->preset->HasLevel() && carriesLevel ? qBound(0, message.getValue(), 255) * 100 / 255 : -1;
    if (!isRelease) setPresetPercents(int(found - presets_.begin()), percent, percent);
    if (!goesOn) emitFinalValue();
}

void QControlPresets::OnCancelLearningMessage()
{
    stopLearning();
}

QRegion QControlPresets::shape() const
{
    return disc(radius_ + 2);
}

void QControlPresets::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    beginPainting(painter);
    paintBody(painter, radius_ - 1);
    paintPresets(painter);
    if (!isPoppedUp() && selectedEntry() && selectedEntry()->preset->HasLevel()) paintLevel(painter);
}

void QControlPresets::paintPresets(QPainter& painter)
{
    const double inner = radius_ - kRingWidth;
    const double step = 360.0 / qMax(1, presetCount());
    const QColor highlight = palette().color(QPalette::Highlight);
    QColor faintHighlight = highlight;
    faintHighlight.setAlpha(100);

    painter.fillPath(presetRing_, palette().brush(QPalette::Window));
    for (int i = 0; i < presetCount(); ++i) {
        // The sectors have to lie as indexAtAngle counts them. With four presets the first runs
        // from 45 to 135 degrees and the second starts at 135.
        const double from = 90 - step / 2 + i * step;
        painter.setPen(kOutline);
        painter.setBrush(i == selected_ ? highlight : i == hover_ ? faintHighlight : QColor(Qt::transparent));
        painter.drawPath(presetCount() > 1 ? ringSector(radius_, inner, from, step) : presetRing_);

        // A preset alone on its ring leaves the top free and has its picture straight down.
        const double middle = presetCount() > 1 ? from + step / 2 : 270;
        QRectF mark(0, 0, kMarkSize, kMarkSize);
        mark.moveCenter(paintPointAt(middle, (radius_ + inner) / 2));
        const CZFLPreset& preset = *presets_[i].preset;
        if (preset.IsColor()) {
            painter.setPen(i == hover_ ? QPen(Qt::lightGray, 2) : QPen(Qt::NoPen));
            painter.setBrush(preset.GetColors().brush());
            painter.drawEllipse(mark);
        } else {
            painter.drawImage(mark, preset.GetIcoImage());
        }
    }
}

void QControlPresets::paintLevel(QPainter& painter)
{
    const QPointF center = paintCenter();
    const double outer = radius_ - kRingWidth - kRingGap;
    // The clip cuts the pie and the lines down to the ring and keeps them out of the slot. It
    // stays set on the painter, so the level is painted last.
    painter.setClipPath(levelRing_);
    painter.fillPath(levelRing_, palette().brush(QPalette::Window));

    constexpr double kDown = 270;
    const double end = angleOfPercent(endPercent_);
    // A single level fills the scale from straight down, a range only the part between its ends.
    // The span has to be negative, as drawPie counts counter-clockwise: a level of 80 percent ends
    // at 345 degrees, and 345 - 270 = 75 becomes -285. Angles go to drawPie in sixteenths of a
    // degree.
    const double start = startPercent_ == endPercent_ ? kDown : angleOfPercent(startPercent_);
    double span = end - start;
    if (span > 0) span -= 360;
    painter.setPen(QPen(Qt::gray, 2));
    painter.setBrush(palette().brush(QPalette::Highlight));
    painter.drawPie(QRectF(center.x() - outer, center.y() - outer, 2 * outer, 2 * outer), int(start * 16),
                    int(span * 16));

    painter.setPen(QPen(QColor(255, 255, 255, 200), 5, Qt::SolidLine, Qt::FlatCap));
    // With a single level the line at the start points straight down, where the slot, wider than
    // the line, hides it.
    for (double angle : {start, end})
        painter.drawLine(center, paintPointAt(angle, outer));
}
