#include "widgets/basic/QControlTimeEditor.h"

#include "widgets/basic/WidgetPainting.h"

#include <QAbstractButton>
#include <QApplication>
#include <QButtonGroup>
#include <QGridLayout>
#include <QKeyEvent>
#include <QPainter>
#include <QPushButton>
#include <QRegularExpression>
#include <optional>

namespace {

// What the buttons add, by their id: "+" and "-" for minutes, seconds and playback ticks.
constexpr int kStepMSecs[] = {60000, -60000, 1000, -1000, ORVTime::kTickMSecs, -ORVTime::kTickMSecs};

constexpr int kButtonWidth = 12;

// A held button repeats faster after so many repeats.
constexpr int kSlowInterval = 500;
constexpr int kFastInterval = 200;
constexpr int kFastestInterval = 90;
constexpr int kSlowRepeats = 6;
constexpr int kFastRepeats = 3;

// A fraction of a second or of a minute as typed, in hundredths: "4" is 40 and "04" is 4.
int hundredth(const QString& digits)
{
    return digits.toInt() * (digits.size() == 1 ? 10 : 1);
}

// Parses a duration: "75" seconds, "5.4" or "5s40" with a fraction, "1:05:4" with minutes, or the displayed form
// "01m05s40", of which the end may be left out: "2m30". The unit may stand apart: "2 s".
std::optional<QTime> durationOf(QString text)
{
    static const QRegularExpression spaceAtUnit(QStringLiteral("(?<![0-9\\s])\\s+|\\s+(?![0-9\\s])"));
    static const QRegularExpression seconds(QStringLiteral("\\A(?=[.,]?[0-9])([0-9]{0,4})(?:[.,]([0-9]{0,2}))?s?\\z"));
    static const QRegularExpression fraction(QStringLiteral("\\A([0-9]{1,2})[:s]([0-9]{1,2})\\z"));
    static const QRegularExpression minutes(QStringLiteral("\\A([0-9]{1,2})[.,:m]([0-9]{1,2})[.,:s]([0-9]{1,2})\\z"));
    static const QRegularExpression noFraction(QStringLiteral("\\A([0-9]{1,2})m(?:([0-9]{1,2})s?)?\\z"));

    text.remove(spaceAtUnit);
    QTime time;
    if (const auto match = seconds.match(text); match.hasMatch()) {
        // A time edit shows no hours: what exceeds the longest duration must not lose them and come out short.
        const int longest = ORVTime::kMaxTicks * ORVTime::kTickMSecs;
        const int wanted = match.captured(1).toInt() * 1000 + hundredth(match.captured(2)) * 10;
        time = QTime(0, 0).addMSecs(qMin(wanted, longest));
    } else if (const auto match = fraction.match(text); match.hasMatch()) {
        time = QTime(0, 0, match.captured(1).toInt(), hundredth(match.captured(2)) * 10);
    } else if (const auto match = minutes.match(text); match.hasMatch()) {
        time = QTime(0, match.captured(1).toInt(), hundredth(match.captured(2)), hundredth(match.captured(3)) * 10);
    } else if (const auto match = noFraction.match(text); match.hasMatch()) {
        time = QTime(0, match.captured(1).toInt(), match.captured(2).toInt());
    }
    if (!time.isValid()) return std::nullopt;
    return time;
}

} // namespace

void QControlTimeEditorText::focusOutEvent(QFocusEvent* event)
{
    // Its own menu doesn't end the editing.
    const QWidget* popup = event->reason() == Qt::PopupFocusReason ? QApplication::activePopupWidget() : nullptr;
    if (!popup || popup->parentWidget() != this) emit focusOut(event);
    MarkedLineEdit::focusOutEvent(event);
}

QControlTimeEditor::QControlTimeEditor(QWidget* parent, const ORVTime& min, const ORVTime& max)
    : QWidget(parent), min_(min), max_(max), text_(new QControlTimeEditorText(this)), buttons_(new QButtonGroup(this))
{
    const QString styleName = QStringLiteral("QControlTimeEditor");
    setObjectName(styleName);
    text_->setObjectName(styleName);

    auto* grid = new QGridLayout(this);
    grid->setSpacing(0);
    grid->setContentsMargins(0, 0, 0, 0);
    grid->addWidget(text_, 0, 0, 2, 1);
    for (int id = 0; id < int(std::size(kStepMSecs)); ++id) {
        const bool plus = kStepMSecs[id] > 0;
        auto* button = new QPushButton(plus ? QStringLiteral("+") : QStringLiteral("-"), this);
        button->setObjectName(styleName);
        button->setMaximumWidth(kButtonWidth);
        // Two buttons share the height of one line.
        button->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Ignored);
        button->setFocusPolicy(Qt::NoFocus);
        buttons_->addButton(button, id);
        grid->addWidget(button, plus ? 0 : 1, 1 + id / 2);
    }
    // The entry has the focus also while the buttons are used: the list around an editor would take it otherwise.
    setFocusPolicy(Qt::StrongFocus);
    setFocusProxy(text_);
    text_->setText(time_.toString());

    connect(buttons_, &QButtonGroup::idPressed, this, &QControlTimeEditor::buttonGroupPressed);
    connect(buttons_, &QButtonGroup::idReleased, this, &QControlTimeEditor::buttonGroupReleased);
    connect(text_, &QLineEdit::editingFinished, this, &QControlTimeEditor::onTextChanged);
    connect(text_, &QLineEdit::returnPressed, this, &QControlTimeEditor::onValidate);
    connect(text_, &QLineEdit::textEdited, this, [this] { unconfirmed_ = true; });
    connect(text_, &QControlTimeEditorText::focusOut, this, &QControlTimeEditor::timeEditTextFocusOut);
    connect(&repeatTimer_, &QTimer::timeout, this, &QControlTimeEditor::timerSpinButtons);
}

QControlTimeEditor::~QControlTimeEditor()
{
    // The entry loses the focus only when nothing but the plain widget is left of its editor.
    text_->disconnect(this);
}

void QControlTimeEditor::setTime(const QTime& time)
{
    time_.setTime(time);
    if (time_.toMSecs() > max_.toMSecs()) time_ = max_;
    if (time_.toMSecs() < min_.toMSecs()) time_ = min_;
    text_->setValue(time_.toString());
}

QTime QControlTimeEditor::time()
{
    if (text_->isModified()) {
        parseText();
        setTime(time_);
    }
    return time_;
}

void QControlTimeEditor::setFocusAndSelectAll()
{
    text_->setFocus();
    text_->selectAll();
}

bool QControlTimeEditor::wasEdited()
{
    parseText();
    return wasEdited_;
}

void QControlTimeEditor::parseText()
{
    // The text has only hundredths of a second: what the user left alone stays exact.
    if (!text_->isModified()) return;
    const auto time = durationOf(text_->text());
    if (!time) return;
    time_.setTime(*time);
    wasEdited_ = true;
}

void QControlTimeEditor::confirm()
{
    parseText();
    setTime(time_);
    unconfirmed_ = false;
    emit validate();
}

void QControlTimeEditor::step(int id)
{
    parseText();
    setTime(time_.addMSecs(kStepMSecs[id]));
    wasEdited_ = true;
    unconfirmed_ = true;
    emit timeChanged(time_);
}

void QControlTimeEditor::buttonGroupPressed(int id)
{
    heldButton_ = id;
    repeats_ = 0;
    repeatTimer_.start(kSlowInterval);
    step(id);
}

void QControlTimeEditor::buttonGroupReleased(int)
{
    heldButton_ = -1;
    repeatTimer_.stop();
}

void QControlTimeEditor::timerSpinButtons()
{
    if (heldButton_ < 0) return;
    ++repeats_;
    if (repeats_ == kSlowRepeats) repeatTimer_.setInterval(kFastInterval);
    if (repeats_ == kSlowRepeats + kFastRepeats) repeatTimer_.setInterval(kFastestInterval);
    step(heldButton_);
}

void QControlTimeEditor::onTextChanged()
{
    repeatTimer_.stop();
    emit timeChanged(time_);
}

void QControlTimeEditor::onValidate()
{
    confirm();
}

void QControlTimeEditor::timeEditTextFocusOut(QFocusEvent*)
{
    parseText();
    setTime(time_);
}

bool QControlTimeEditor::event(QEvent* event)
{
    if (event->type() == QEvent::ShortcutOverride) {
        // Return confirms the entry; no shortcut may take it away.
        const int key = static_cast<QKeyEvent*>(event)->key();
        if (key == Qt::Key_Return || key == Qt::Key_Enter) {
            event->accept();
            return true;
        }
    }
    return QWidget::event(event);
}

void QControlTimeEditor::hideEvent(QHideEvent* event)
{
    repeatTimer_.stop();
    // Closing an editor in a list hides it after its entry has been taken: that one is not confirmed again.
    if (unconfirmed_) confirm();
    QWidget::hideEvent(event);
}

void QControlTimeEditor::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    paintStyledBackground(painter, *this);
}
