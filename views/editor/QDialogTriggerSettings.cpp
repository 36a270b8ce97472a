/*
 * Builds a form from a scene's start settings and turns it back into parameters when OK is
 * pressed. The constructor copies the parameters, makes the widgets and then has showScene fill
 * them; the slots of the two radio groups enable just the fields of the chosen kind. OnOk writes
 * into the copy, not into the scene, and runs before the dialog is accepted. Radio ids and places
 * in the lists are what the code stores or converts, so their order must match the enums,
 * portValue and the numbering of dates.
 */
#include "views/editor/QDialogTriggerSettings.h"

#include "Core/show/CORVShow.h"
#include "Core/show/ShowHost.h"
#include "app/ORV.h"
#include "support/QtTralex.h"
#include "support/dialogs/WindowPlacement.h"

#include <QButtonGroup>
#include <QCheckBox>
#include <QComboBox>
#include <QDialogButtonBox>
#include <QGridLayout>
#include <QGroupBox>
#include <QKeyEvent>
#include <QLabel>
#include <QLineEdit>
#include <QLocale>
#include <QPushButton>
#include <QRadioButton>
#include <QTimeEdit>

namespace {

constexpr QSize kSize(571, 530);
// The small edition has keys and jumps only.
constexpr QSize kSmallSize(571, 150);

// The list of ports: none, the eight single inputs, then every value of all inputs together.
constexpr int kInputs = 8;
// All eight input bits set: 1 + 2 + 4 + 8 + 16 + 32 + 64 + 128.
constexpr int kLastAddress = 255;

// Turns a place in the port list into the stored value, one bit for each input. Entry 3 is the
// single input 3 and gives 1 << 2 = 4; entry 11 is address 3 and gives 11 - 8 = 3, inputs 1 and 2
// together. Entry 0 gives 0, no port.
int portValue(int entry)
{
    if (entry < 1) return 0;
    return entry <= kInputs ? 1 << (entry - 1) : entry - kInputs;
}

// The way back from portValue. A value with a single bit stands in the list twice, and the single
// input is found first: 4 comes back as entry 3 even if address 4, entry 12, was chosen. 3 is no
// single input and gives 3 + 8 = 11.
int portEntry(int value)
{
    if (value < 1) return 0;
    for (int entry = 1; entry <= kInputs; ++entry)
        if (portValue(entry) == value) return entry;
    return value + kInputs;
}

// The distance to a sun event is stored as a time of day around noon.
const QTime kNoon(12, 0);

// Hours or minutes out of range make an invalid QTime, which the setTime() of a time field
// ignores.
QTime clock(const CTimeTrigger::TimeOfDay& time)
{
    return QTime(time.hours, time.minutes);
}

// Hours or minutes that are clicked are selected, so that what is typed takes their place; a double-click selects both.
class TimeField : public QTimeEdit
{
public:
    // Clicks on the text go to the line edit inside, not to this widget, so they are seen only
    // through a filter.
    explicit TimeField(QWidget* parent) : QTimeEdit(parent) { lineEdit()->installEventFilter(this); }

    bool eventFilter(QObject* object, QEvent* event) override
    {
        const bool handled = QTimeEdit::eventFilter(object, event);
        if (event->type() == QEvent::MouseButtonPress) isDoubleClick_ = false;
        if (event->type() == QEvent::MouseButtonDblClick) isDoubleClick_ = true;
        // Queued, so that the line edit has dealt with the release before the selection is made.
        // The second press of a double-click arrives as MouseButtonDblClick, so the flag is still
        // set when its release comes; the next plain press clears it.
        if (event->type() == QEvent::MouseButtonRelease)
            QMetaObject::invokeMethod(
                this, [this] { selectClicked(); }, Qt::QueuedConnection);
        return handled;
    }

protected:
    // What is typed over the whole time starts with the hours.
    void keyPressEvent(QKeyEvent* event) override
    {
        const bool isWhole = lineEdit()->selectedText() == text();
        // Otherwise the digit would go to whichever section is current, perhaps the minutes. Keys
        // that aren't digits leave the section as it is.
        if (isWhole && !event->text().isEmpty() && event->text().front().isDigit()) setSelectedSection(HourSection);
        QTimeEdit::keyPressEvent(event);
    }

private:
    void selectClicked()
    {
        if (isDoubleClick_)
            lineEdit()->selectAll();
        else
            setSelectedSection(currentSection());
    }

    bool isDoubleClick_ = false;
};

QString translated(const char* text)
{
    return QtTralex::tr(QLatin1String(text));
}

} // namespace

QDialogTriggerSettings::QDialogTriggerSettings(const CORVScene& scene, QWidget* parent) : QDialog(parent, Qt::Tool)
{
    // The copy also carries the parameters that have no field here, so the caller gets them back
    // unchanged.
    scene.GetParameters(parameters_);
    setObjectName(QStringLiteral("Dialog"));
    setWindowTitle(translated("Trigger") + QStringLiteral(" - %1").arg(scene.GetName()));
    setWindowModality(Qt::WindowModal);
    setSizeGripEnabled(false);

    auto* layout = new QVBoxLayout(this);
    auto* topRow = new QHBoxLayout;
    topRow->addWidget(makeKeyGroup());
    topRow->addWidget(makeJumpGroup(), 1);
    layout->addLayout(topRow);
    QGroupBox* port = makePortGroup();
    layout->addWidget(port);
    layout->addWidget(makeTimeGroup(), 1);
    layout->addLayout(makeButtons());
    // Sets values in widgets of all four groups, so it has to follow the make methods.
    showScene(scene);

    // Without an application object the full form appears. Hidden groups are filled and read like
    // the others, so OK in the small edition still writes the port and the time trigger that they
    // hold.
    const bool small = theApp() && theApp()->livery().IsSmallEdition();
    port->setVisible(!small);
    time_->setVisible(!small);
    setFixedSize(small ? kSmallSize : kSize);
}

// --- The form ---

QGroupBox* QDialogTriggerSettings::makeKeyGroup()
{
    auto* group = new QGroupBox(translated("Key"), this);
    group->setObjectName(QStringLiteral("groupBox"));
    key_ = new QLineEdit(group);
    key_->setObjectName(QStringLiteral("lineEditKEy"));
    // A full field takes no further character, so typing a second key works only because the first
    // is kept selected.
    key_->setMaxLength(1);
    // The next key takes the place of the last one.
    connect(key_, &QLineEdit::textEdited, key_, &QLineEdit::selectAll);
    (new QVBoxLayout(group))->addWidget(key_);
    return group;
}

QGroupBox* QDialogTriggerSettings::makeJumpGroup()
{
    auto* group = new QGroupBox(translated("Jump"), this);
    group->setObjectName(QStringLiteral("groupBox_2"));
    jump_ = new QCheckBox(translated("Call this scene with NEXT and PREVIOUS buttons"), group);
    jump_->setObjectName(QStringLiteral("checkBox_Jump"));
    (new QVBoxLayout(group))->addWidget(jump_);
    return group;
}

QGroupBox* QDialogTriggerSettings::makePortGroup()
{
    auto* group = new QGroupBox(translated("Port"), this);
    group->setObjectName(QStringLiteral("groupBox_3"));
    port_ = new QComboBox(group);
    port_->setObjectName(QStringLiteral("comboBox_Port"));
    const CORVShow* show = ShowHost::instance() ? ShowHost::instance()->currentShow() : nullptr;
    port_->addItem(translated("None"));
    for (int entry = 1; entry <= kInputs + kLastAddress; ++entry) {
        const bool input = entry <= kInputs;
        // The star marks values that already start a scene, this one included. Since single inputs
        // occur twice, a scene on value 4 marks both "Port 3" and "Address 4". With no show open
        // nothing is marked.
        const bool used = show && show->GetSceneByPort(portValue(entry));
        port_->addItem(QStringLiteral("%1%2 : %3")
                           .arg(used ? QStringLiteral("* ") : QString(), translated(input ? "Port" : "Address"))
                           .arg(input ? entry : entry - kInputs));
    }
    auto* info = new QPushButton(translated("Port Info "), group);
    info->setEnabled(false);

    auto* row = new QHBoxLayout(group);
    row->addWidget(new QLabel(translated("Trigger this scene with the extension ports"), group), 1);
    row->addWidget(port_);
    row->addWidget(info);
    return group;
}

QGroupBox* QDialogTriggerSettings::makeTimeGroup()
{
    time_ = new QGroupBox(translated("Time"), this);
    time_->setObjectName(QStringLiteral("groupBox_Time"));
    // While the box is unchecked, Qt disables everything inside it; checking it again brings back
    // only those fields that the radio slots haven't disabled.
    time_->setCheckable(true);
    auto* line = new QFrame(time_);
    line->setFrameStyle(QFrame::HLine | QFrame::Plain);
    line->setObjectName(QStringLiteral("frameHLine"));

    // The choice, then up to three pairs of a label and its field.
    auto* grid = new QGridLayout(time_);
    addTimeChoices(*grid);
    grid->addWidget(line, 4, 0, 1, 7);
    addDateChoices(*grid);
    // The fields share the spare width; the radio buttons and labels between them stay as narrow
    // as their text.
    for (int column : {2, 4, 6})
        grid->setColumnStretch(column, 1);
    return time_;
}

void QDialogTriggerSettings::addTimeChoices(QGridLayout& grid)
{
    // All radio buttons of the time group have the same parent, so without a button group for each
    // set, choosing a date would uncheck the time.
    timeChoice_ = new QButtonGroup(this);
    connect(timeChoice_, QOverload<QAbstractButton*>::of(&QButtonGroup::buttonClicked), this,
            &QDialogTriggerSettings::OnRadioButtonsTime);
    const auto addTime = [&](int row, int column, const char* name, int rows = 1) {
        auto* edit = new TimeField(time_);
        edit->setObjectName(QLatin1String(name));
        edit->setDisplayFormat(QStringLiteral("HH:mm"));
        grid.addWidget(edit, row, column, rows, 1);
        return edit;
    };

    grid.addWidget(makeRadio(timeChoice_, Appointed, "radioButton", "Appointed time"), 0, 0);
    appointedTime_ = addTime(0, 2, "timeEdit");

    grid.addWidget(makeRadio(timeChoice_, Slot, "radioButton_2", "Repeating time slot"), 1, 0);
    grid.addWidget(makeLabel("From"), 1, 1);
    slotFrom_ = addTime(1, 2, "timeEdit_2");
    grid.addWidget(makeLabel("To"), 1, 3);
    slotTo_ = addTime(1, 4, "timeEdit_3");
    grid.addWidget(makeLabel("Each"), 1, 5);
    slotEach_ = addTime(1, 6, "timeEdit_4");

    // Both share the distance to the event.
    grid.addWidget(makeRadio(timeChoice_, Sunrise, "radioButton_3", "Sunrise"), 2, 0);
    grid.addWidget(makeRadio(timeChoice_, Sunset, "radioButton_4", "Sunset"), 3, 0);
    sunSign_ = new QComboBox(time_);
    sunSign_->setObjectName(QStringLiteral("comboBox_SS"));
    sunSign_->addItems({translated("plus"), translated("minus")});
    // Sign and distance each span the rows of Sunrise and Sunset, because one pair of fields
    // serves both.
    grid.addWidget(sunSign_, 2, 2, 2, 1);
    sunOffset_ = addTime(2, 4, "timeEdit_5", 2);
    // A longer distance with "minus" would fall before midnight: 13:00 would give 720 - 780 = -60
    // minutes in readTime.
    sunOffset_->setMaximumTime(kNoon);
}

void QDialogTriggerSettings::addDateChoices(QGridLayout& grid)
{
    dateChoice_ = new QButtonGroup(this);
    connect(dateChoice_, QOverload<QAbstractButton*>::of(&QButtonGroup::buttonClicked), this,
            &QDialogTriggerSettings::OnRadioButtonsDate);
    const auto addDate = [&](int row, const char* monthName, const char* dayName) {
        const DateBoxes boxes = makeDateBoxes(monthName, dayName);
        grid.addWidget(boxes.month, row, 2);
        grid.addWidget(boxes.day, row, 4);
        return boxes;
    };

    grid.addWidget(makeRadio(dateChoice_, Everyday, "radioButton_5", "Everyday"), 5, 0);
    grid.addWidget(makeRadio(dateChoice_, OneDay, "radioButton_6", "One day"), 6, 0);
    oneDay_ = addDate(6, "comboBox_M1", "comboBox_D1");
    // The period takes two rows: this button stands beside its first date, and the "To" row below
    // has only a label.
    grid.addWidget(makeRadio(dateChoice_, Period, "radioButton_7", "From"), 7, 0);
    periodFrom_ = addDate(7, "comboBox_M2", "comboBox_D2");
    grid.addWidget(makeLabel("To"), 8, 1);
    periodTo_ = addDate(8, "comboBox_M3", "comboBox_D3");
}

QRadioButton* QDialogTriggerSettings::makeRadio(QButtonGroup* group, int id, const char* name, const char* text)
{
    auto* radio = new QRadioButton(translated(text), time_);
    radio->setObjectName(QLatin1String(name));
    group->addButton(radio, id);
    return radio;
}

QLabel* QDialogTriggerSettings::makeLabel(const char* text)
{
    auto* label = new QLabel(translated(text), time_);
    label->setAlignment(Qt::AlignRight | Qt::AlignVCenter);
    return label;
}

// The places in the lists are what a trigger stores: "All", the months or the days of the month, and Sunday to
// Saturday.
QDialogTriggerSettings::DateBoxes QDialogTriggerSettings::makeDateBoxes(const char* monthName, const char* dayName)
{
    const QLocale locale = QLocale::system();
    const DateBoxes boxes{new QComboBox(time_), new QComboBox(time_)};
    boxes.month->setObjectName(QLatin1String(monthName));
    boxes.day->setObjectName(QLatin1String(dayName));
    boxes.month->addItem(translated("All"));
    for (int month = 1; month <= 12; ++month)
        boxes.month->addItem(locale.monthName(month));
    boxes.day->addItem(translated("All"));
    for (int day = 1; day <= 31; ++day)
        boxes.day->addItem(QString::number(day));
    // Qt counts Monday as 1 and Sunday as 7, so Sunday is added ahead of the loop. That gives it
    // place 32, right after day 31; Monday gets 33 and Saturday 38.
    boxes.day->addItem(locale.dayName(Qt::Sunday));
    for (int day = Qt::Monday; day <= Qt::Saturday; ++day)
        boxes.day->addItem(locale.dayName(day));
    return boxes;
}

QLayout* QDialogTriggerSettings::makeButtons()
{
    auto* buttons = new QHBoxLayout;
    auto* ok = new QPushButton(translated("OK"), this);
    ok->setObjectName(QStringLiteral("okButton"));
    ok->setDefault(true);
    auto* cancel = new QPushButton(translated("Cancel"), this);
    cancel->setObjectName(QStringLiteral("cancelButton"));
    buttons->addStretch();
    buttons->addWidget(ok);
    buttons->addWidget(cancel);
    // Slots run in the order in which they were connected: OnOk must come before accept, or the
    // caller could be told of an accepted run while parameters_ still holds the old values.
    connect(ok, &QPushButton::clicked, this, &QDialogTriggerSettings::OnOk);
    connect(ok, &QPushButton::clicked, this, &QDialog::accept);
    connect(cancel, &QPushButton::clicked, this, &QDialog::reject);
    return buttons;
}

void QDialogTriggerSettings::OnRadioButtonsTime(QAbstractButton* button)
{
    const int choice = timeChoice_->id(button);
    appointedTime_->setEnabled(choice == Appointed);
    for (QTimeEdit* edit : {slotFrom_, slotTo_, slotEach_})
        edit->setEnabled(choice == Slot);
    sunSign_->setEnabled(choice == Sunrise || choice == Sunset);
    sunOffset_->setEnabled(choice == Sunrise || choice == Sunset);
}

void QDialogTriggerSettings::OnRadioButtonsDate(QAbstractButton* button)
{
    const int choice = dateChoice_->id(button);
    for (QComboBox* box : {oneDay_.month, oneDay_.day})
        box->setEnabled(choice == OneDay);
    for (QComboBox* box : {periodFrom_.month, periodFrom_.day, periodTo_.month, periodTo_.day})
        box->setEnabled(choice == Period);
}

// --- What the scene has ---

void QDialogTriggerSettings::showScene(const CORVScene& scene)
{
    key_->setText(scene.GetKeyShortcutText());
    // The first key typed then replaces the old one.
    key_->selectAll();
    // The stored flag has the opposite sense to the check box: set means that NEXT and PREVIOUS
    // pass the scene over. OnOk inverts it again.
    jump_->setChecked(!scene.GetParamBit1());
    port_->setCurrentIndex(portEntry(scene.GetPort()));
    // One button of each group is checked from here on, so checkedId() in readTime and readDate
    // always finds a choice.
    chooseTime(Appointed);
    chooseDate(Everyday);
    // One that is switched off comes back as it was; one that never was set leaves the choices above.
    const CTimeTrigger& trigger = scene.GetTimeTrigger();
    if (scene.IsTimeTriggerOn() || trigger != CTimeTrigger()) {
        showTime(trigger);
        showDate(trigger);
    }
    // Comes last: choosing a time or date enables its fields one by one, which would leave them
    // usable inside a box that was already unchecked.
    time_->setChecked(scene.IsTimeTriggerOn());
}

void QDialogTriggerSettings::chooseTime(TimeChoice choice)
{
    // Checking a button in code doesn't emit buttonClicked, so the slot that enables the fields is
    // called by hand.
    timeChoice_->button(choice)->setChecked(true);
    OnRadioButtonsTime(timeChoice_->button(choice));
}

void QDialogTriggerSettings::chooseDate(DateChoice choice)
{
    dateChoice_->button(choice)->setChecked(true);
    OnRadioButtonsDate(dateChoice_->button(choice));
}

void QDialogTriggerSettings::showTime(const CTimeTrigger& trigger)
{
    const QTime time1 = clock(trigger.GetTime1());
    switch (trigger.GetTimeKind()) {
    case CTimeTrigger::RepeatedSlot:
        chooseTime(Slot);
        slotFrom_->setTime(time1);
        slotTo_->setTime(clock(trigger.GetTime2()));
        slotEach_->setTime(clock(trigger.GetTime3()));
        break;
    case CTimeTrigger::AppointedTime:
        chooseTime(Appointed);
        appointedTime_->setTime(time1);
        break;
    case CTimeTrigger::SunEvent:
        if (trigger.GetSun() == CTimeTrigger::Sunrise) chooseTime(Sunrise);
        if (trigger.GetSun() == CTimeTrigger::Sunset) chooseTime(Sunset);
        // The comparison serves as the list index: before noon is 1, "minus"; noon itself and
        // later is 0, "plus".
        sunSign_->setCurrentIndex(time1 < kNoon);
        // A stored 10:30 is 5400 seconds from noon and shows as 01:30 with "minus"; 13:15 shows as
        // 01:15 with "plus".
        sunOffset_->setTime(QTime(0, 0).addSecs(qAbs(kNoon.secsTo(time1))));
        break;
    }
}

void QDialogTriggerSettings::showDate(const CTimeTrigger& trigger)
{
    // An index past the end would leave a box without an entry, and readDate would then store -1.
    // With the limits, a month of 15 shows as 12, December, and a day stays within 0 to 38.
    const auto show = [](const DateBoxes& boxes, const CTimeTrigger::Date& date) {
        // Files may hold any number.
        boxes.month->setCurrentIndex(qBound(0, date.month, boxes.month->count() - 1));
        boxes.day->setCurrentIndex(qBound(0, date.day, boxes.day->count() - 1));
    };
    switch (trigger.GetDateKind()) {
    case CTimeTrigger::Period:
        chooseDate(Period);
        show(periodFrom_, trigger.GetDate1());
        show(periodTo_, trigger.GetDate2());
        break;
    case CTimeTrigger::OneDay:
        chooseDate(OneDay);
        show(oneDay_, trigger.GetDate1());
        break;
    case CTimeTrigger::EveryDay:
        chooseDate(Everyday);
        break;
    }
}

// --- What the user has chosen ---

void QDialogTriggerSettings::OnOk()
{
    // An empty field means no shortcut, which is stored by clearing it, not as an empty key.
    if (key_->text().isEmpty())
        parameters_.keyShortcut.clear();
    else
        parameters_.keyShortcut.setKeyboard(key_->text(), 0);
    parameters_.jump = !jump_->isChecked();
    if (port_->currentIndex() == 0)
        parameters_.port.clear();
    else
        parameters_.port.setInterfaceInput(portValue(port_->currentIndex()));
    // A time trigger that is off keeps its settings for the day when it is wanted again.
    parameters_.timeTriggerOn = time_->isChecked();
    // The trigger copied from the scene stays untouched, so changes made in the time box before it
    // was unchecked are dropped.
    if (!parameters_.timeTriggerOn) return;
    CTimeTrigger trigger; // nothing of the kinds that were chosen before
    const CTimeTrigger::TimeKind timeKind = readTime(trigger);
    const CTimeTrigger::DateKind dateKind = readDate(trigger);
    // The kinds tell showTime and showDate which of the stored times and dates count when the
    // dialog is next opened.
    trigger.SetKinds(timeKind, dateKind);
    parameters_.timeTrigger = trigger;
}

CTimeTrigger::TimeKind QDialogTriggerSettings::readTime(CTimeTrigger& trigger) const
{
    switch (timeChoice_->checkedId()) {
    case Appointed:
        trigger.SetTime1(appointedTime_->time().hour(), appointedTime_->time().minute());
        return CTimeTrigger::AppointedTime;
    case Slot:
        trigger.SetTime1(slotFrom_->time().hour(), slotFrom_->time().minute());
        trigger.SetTime2(slotTo_->time().hour(), slotTo_->time().minute());
        trigger.SetTime3(slotEach_->time().hour(), slotEach_->time().minute());
        return CTimeTrigger::RepeatedSlot;
    // Only Sunrise and Sunset are left here, since one of the four buttons is always checked.
    default:
        trigger.SetSun(timeChoice_->checkedId() == Sunrise ? CTimeTrigger::Sunrise : CTimeTrigger::Sunset);
        const QTime offset = sunOffset_->time();
        const int sign = sunSign_->currentIndex() == 0 ? 1 : -1;
        // Counted in minutes from midnight, with noon as zero distance: "minus" 01:30 gives 720 -
        // 90 = 630, stored as 10:30, which showTime turns back into the same fields.
        const int minutes = kNoon.hour() * 60 + sign * (offset.hour() * 60 + offset.minute());
        trigger.SetTime1(minutes / 60, minutes % 60);
        return CTimeTrigger::SunEvent;
    }
}

CTimeTrigger::DateKind QDialogTriggerSettings::readDate(CTimeTrigger& trigger) const
{
    switch (dateChoice_->checkedId()) {
    case OneDay:
        // The indexes are stored as they are: 0 for "All", and 32 to 38 for weekdays in the day
        // list.
        trigger.SetDate1(oneDay_.month->currentIndex(), oneDay_.day->currentIndex());
        return CTimeTrigger::OneDay;
    case Period:
        trigger.SetDate1(periodFrom_.month->currentIndex(), periodFrom_.day->currentIndex());
        trigger.SetDate2(periodTo_.month->currentIndex(), periodTo_.day->currentIndex());
        return CTimeTrigger::Period;
    // Everyday has no dates to store; those of the new trigger keep their initial values.
    default:
        return CTimeTrigger::EveryDay;
    }
}

void QDialogTriggerSettings::showEvent(QShowEvent* event)
{
    // The base class centres a dialog that hasn't been moved when it is shown, so the position can
    // be checked only after it.
    QDialog::showEvent(event);
    keepOnScreen(*this);
}
