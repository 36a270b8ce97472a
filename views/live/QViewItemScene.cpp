#include "views/live/QViewItemScene.h"

#include "Core/show/CORVShow.h"
#include "Core/show/QORVTimerLocker.h"
#include "app/MainWindowInterface.h"
#include "app/ORV.h"
#include "app/UserOptions.h"
#include "support/QtTralex.h"
#include "support/dialogs/Dialogs.h"
#include "support/style/QORVStyle.h"
#include "views/ColorActions.h"
#include "widgets/basic/PlainToolTip.h"
#include "widgets/basic/QControlGridButtons.h"

#include <QActionGroup>
#include <QCursor>
#include <QGraphicsScene>
#include <QGraphicsSceneContextMenuEvent>
#include <QGraphicsView>
#include <QMenu>
#include <QPainter>
#include <QPropertyAnimation>
#include <QStyleOptionGraphicsItem>

#include <algorithm>

namespace {

constexpr QSize kCell(QControlGridButtons::kCellWidth, QControlGridButtons::kCellHeight);
constexpr int kMargin = QControlGridButtons::kMargin;
// Around the button's position, which is the centre of its cell.
constexpr QRect kFace(kMargin - kCell.width() / 2, kMargin - kCell.height() / 2, kCell.width() - 2 * kMargin,
                      kCell.height() - 2 * kMargin);

// On the face.
constexpr int kColorEdge = 4;
constexpr int kTextLeft = 40;
constexpr int kTextWidth = kFace.width() - kTextLeft - kMargin;
constexpr QRect kLoopBox(5, 5, 32, 32);
constexpr QRect kNameBox(kTextLeft, 5, kTextWidth, 32);
constexpr QRect kTriggerBox(kTextLeft, 28, kTextWidth, 16);
constexpr QRect kProgressBar(10, 47, 130, 4);

constexpr double kPressedScale = 0.95;
constexpr int kPressTime = 110;
constexpr int kReleaseTime = 90;

// A scene stores the place of its button as the corner between its cell and the next ones, so that (0, 0) is none.
QPointF centreOfPlace(const QPoint& place)
{
    return {place.x() - kCell.width() / 2.0, place.y() - kCell.height() / 2.0};
}

QPoint placeAround(const QPointF& point)
{
    const int column = std::max(0, static_cast<int>(point.x()) / kCell.width());
    const int row = std::max(0, static_cast<int>(point.y()) / kCell.height());
    return {(column + 1) * kCell.width(), (row + 1) * kCell.height()};
}

const QBrush& progressBrush()
{
    static const QBrush brush = [] {
        QLinearGradient gradient(0, 0, 0, 1);
        gradient.setCoordinateMode(QGradient::ObjectBoundingMode);
        gradient.setColorAt(0, QColor(255, 255, 255, 255));
        gradient.setColorAt(1, QColor(255, 255, 255, 50));
        return QBrush(gradient);
    }();
    return brush;
}

// The width that shows how much of the scene's present pass is played: all of it at the end of a pass.
int progressWidth(const CORVScene& scene)
{
    const qint64 total = scene.GetTotalTicks();
    const qint64 played = scene.GetCurrentTicks();
    if (total == 0 || played == 0) return 0;
    // It stands at its last tick.
    if (scene.IsLastPassDone()) return kProgressBar.width();
    const qint64 inPass = played % total;
    return inPass == 0 ? kProgressBar.width() : static_cast<int>(inPass * kProgressBar.width() / total);
}

} // namespace

QViewItemScene::QViewItemScene(CORVScene* scene) : QRemoteItem(this), scene_(scene->shared_from_this())
{
    setCursor(Qt::PointingHandCursor);
    setFlags(ItemIsSelectable | ItemIsMovable | ItemSendsGeometryChanges);
    setAcceptHoverEvents(true);
    setPos(centreOfPlace(scene->GetPosition()));
    setToolTip(plainToolTip(scene->GetName()));
    buildPixmap();
    connectRemoteMessages();
}

// --- Painting ---

QRectF QViewItemScene::boundingRect() const
{
    return kFace;
}

// What doesn't change while the button stands; every refresh of the view makes new ones.
void QViewItemScene::buildPixmap()
{
    const qreal density = qApp->devicePixelRatio();
    face_ = QPixmap(kFace.size() * density);
    face_.setDevicePixelRatio(density);
    face_.fill(Qt::transparent);
    QPainter painter(&face_);
    const char* loop = scene_->GetParamBit0() ? ":/Resources/loopNext.png" : ":/Resources/loop.png";
    back_ = QORVStyle::picture(":/Resources/buttonBack.png", density);
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    painter.drawPixmap(kLoopBox, QORVStyle::picture(loop, density));

    QFont font = painter.font();
    font.setPixelSize(11);
    painter.setFont(font);
    painter.setPen(Qt::white);
    if (scene_->GetNbLoop() != 0) painter.drawText(kLoopBox, Qt::AlignCenter, QString::number(scene_->GetNbLoop()));
    painter.drawText(kNameBox, Qt::AlignLeft | Qt::AlignVCenter,
                     painter.fontMetrics().elidedText(scene_->GetName(), Qt::ElideRight, kNameBox.width()));
}

void QViewItemScene::paint(QPainter* painter, const QStyleOptionGraphicsItem* option, QWidget*)
{
    const bool isUnderMouse = option->state & QStyle::State_MouseOver;
    const bool isCurrent = option->state & QStyle::State_Selected;
    const bool isEnabled = option->state & QStyle::State_Enabled;
    const QColor color = QORVStyle::getPaletteColor(scene_->GetColor());
    const auto faint = [&color](int alpha) { return QColor(color.red(), color.green(), color.blue(), alpha); };

    painter->fillRect(kFace, QColor(50, 50, 50, 50));
    painter->fillRect(kFace, !isEnabled ? faint(10) : isCurrent || isUnderMouse ? color : faint(40));
    painter->drawPixmap(kFace, back_);
    // Every button shows its colour at the left edge. Only the one that plays is lit all over.
    if (isEnabled) painter->fillRect(QRect(kFace.topLeft(), QSize(kColorEdge, kFace.height())), color);
    if (isEnabled && isCurrent) painter->fillRect(kFace, faint(130));
    painter->drawPixmap(kFace.topLeft(), face_);
    painter->fillRect(QRect(kFace.topLeft() + kProgressBar.topLeft(), QSize(progressWidth_, kProgressBar.height())),
                      progressBrush());
    painter->setPen(isCurrent ? Qt::white : Qt::lightGray);
    painter->drawText(kTriggerBox.translated(kFace.topLeft()), Qt::AlignLeft | Qt::AlignVCenter, triggerText());
    painter->setBrush(Qt::NoBrush);
    if (isCurrent) {
        painter->setPen(QPen(color.lighter(120), 2, Qt::SolidLine, Qt::SquareCap, Qt::MiterJoin));
        painter->drawRect(kFace.adjusted(1, 1, -1, -1));
    } else if (isUnderMouse) {
        painter->setPen(Qt::gray);
        painter->drawRect(kFace.adjusted(0, 0, -1, -1));
    }
}

QString QViewItemScene::triggerText() const
{
    const QString text = QStringLiteral("%1: %2");
    const QString key = scene_->GetKeyShortcutText();
    const int port = scene_->GetPort();
    if (UserOptions::current().TriggerDisplay == UserOptions::Keys && !key.isEmpty())
        return text.arg(QtTralex::tr("Keys"), key);
    if (UserOptions::current().TriggerDisplay == UserOptions::Port && port != 0)
        return text.arg(QtTralex::tr("Port address"), QString::number(port));
    return {};
}

void QViewItemScene::advance(int phase)
{
    if (phase == 0) return;
    const bool isCurrent = theApp()->currentShow()->GetCurrentScene() == scene_.get();
    setSelected(isCurrent);
    const int width = isCurrent ? progressWidth(*scene_) : 0;
    if (width == progressWidth_) return;
    progressWidth_ = width;
    update(kProgressBar.translated(kFace.topLeft()));
}

// --- Making the scene current ---

void QViewItemScene::makeCurrent()
{
    const QORVTimerLocker locker("QViewItemScene::makeCurrent ");
    theApp()->currentShow()->SetCurrentScene(scene_.get());
    // All buttons show it at once, not with the next tick.
    scene()->advance();
}

void QViewItemScene::mousePressEvent(QGraphicsSceneMouseEvent* event)
{
    if (event->button() != Qt::LeftButton) {
        QGraphicsObject::mousePressEvent(event);
        return;
    }
    animateScale(1, kPressedScale, kPressTime);
    event->accept();
    makeCurrent();
}

// Qt would drag the selected button along, which is another one as soon as the show has gone on to the next scene.
void QViewItemScene::mouseMoveEvent(QGraphicsSceneMouseEvent* event)
{
    if (!(event->buttons() & Qt::LeftButton)) return;
    const QPointF target = event->scenePos() - event->buttonDownPos(Qt::LeftButton);
    // A button that is drawn out of the grid stays at its edge. Out of sight it would seem to be gone.
    const QGraphicsView* grid = scene()->views().constFirst();
    if (grid->viewport()->rect().contains(grid->mapFromScene(centreOfPlace(placeAround(target))))) setPos(target);
}

void QViewItemScene::mouseReleaseEvent(QGraphicsSceneMouseEvent* event)
{
    if (event->button() == Qt::LeftButton) animateScale(kPressedScale, 1, kReleaseTime);
    QGraphicsObject::mouseReleaseEvent(event);
}

void QViewItemScene::animateScale(double from, double to, int milliseconds)
{
    auto* animation = new QPropertyAnimation(this, "scale", this);
    animation->setStartValue(from);
    animation->setEndValue(to);
    animation->setDuration(milliseconds);
    animation->setEasingCurve(QEasingCurve::InOutQuad);
    animation->start(QAbstractAnimation::DeleteWhenStopped);
}

// --- The place on the grid ---

QVariant QViewItemScene::itemChange(GraphicsItemChange change, const QVariant& value)
{
    if (change == ItemPositionChange && scene()) return takeCell(value.toPointF());
    return QGraphicsObject::itemChange(change, value);
}

QPointF QViewItemScene::takeCell(const QPointF& point)
{
    const QPoint place = placeAround(point);
    const QPointF centre = centreOfPlace(place);
    if (centre == pos()) return centre;
    const QList<QGraphicsItem*> buttons = scene()->items();
    const auto isThere = [&](const QGraphicsItem* button) { return button->pos() == centre; };
    if (std::any_of(buttons.begin(), buttons.end(), isThere)) return pos();

    const QORVTimerLocker locker("QViewItemScene::takeCell ");
    scene_->SetPosition(place);
    markShowModified();
    return centre;
}

// --- The menu ---

void QViewItemScene::contextMenuEvent(QGraphicsSceneContextMenuEvent* event)
{
    QMenu menu;
    QActionGroup colors(nullptr);
    addColorActions(colors);
    connect(&colors, &QActionGroup::triggered, this, &QViewItemScene::OnMenuColors);
    menu.addMenu(QtTralex::tr("Colors"))->addActions(colors.actions());

    updateActionGroup(scene_->GetKeyShortcut(), scene_->GetMidiShortcut(), scene_->GetRemoteShortcut());
    connect(actionGroup(), &QActionGroup::triggered, this, &QViewItemScene::OnMenuRemote, Qt::UniqueConnection);
    menu.addSeparator();
    menu.addActions(actionGroup()->actions());
    // The menu gets the release of the button, and the next press would still go to this scene.
    if (scene()->mouseGrabberItem() == this) ungrabMouse();
    Dialogs::exec(menu, *event->widget(), event->screenPos());
}

void QViewItemScene::OnMenuColors(QAction* action)
{
    const int color = action->actionGroup()->actions().indexOf(action);
    if (color == scene_->GetColor()) return;
    const QORVTimerLocker locker("QViewItemScene::OnMenuColors ");
    scene_->SetColor(color);
    markShowModified();
    update();
}

void QViewItemScene::OnMenuRemote(QAction* action)
{
    const int choice = actionGroup()->actions().indexOf(action);
    // Without the mutex: it opens a window.
    if (choice != ClearKeyboard && choice != ClearMidi && choice != ClearRemote)
        return startLearning({sourceOf(choice)});
    const QORVTimerLocker locker("QViewItemScene::OnMenuRemote ");
    if (choice == ClearKeyboard) scene_->SetKeyShortcut({});
    if (choice == ClearMidi) scene_->SetMidiShortcut({});
    if (choice == ClearRemote) scene_->SetRemoteShortcut({});
    markShowModified();
    update();
}

// --- Learned commands ---

void QViewItemScene::OnMessageReceived(CControlMessage message)
{
    // The user may look at another tab meanwhile. While one control learns, no other one obeys.
    if (isLearning(message)) {
        stopLearning();
        if (!message.isNull()) learn(message);
    } else if (theApp()->getCurrentTab() == LiveTab && isCalledBy(message)) {
        makeCurrent();
    }
}

void QViewItemScene::learn(const CControlMessage& message)
{
    const QORVTimerLocker locker("QViewItemScene::learn ");
    // A command starts one scene: the last that has learned it.
    for (CORVScene* other : theApp()->currentShow()->GetScenes()) {
        if (isCommand(other->GetKeyShortcut(), message)) other->SetKeyShortcut({});
        if (isCommand(other->GetMidiShortcut(), message)) other->SetMidiShortcut({});
        if (isCommand(other->GetRemoteShortcut(), message)) other->SetRemoteShortcut({});
    }
    switch (message.getSource()) {
    case CControlMessage::Keyboard:
        scene_->SetKeyShortcut(message);
        break;
    case CControlMessage::Midi:
        scene_->SetMidiShortcut(message);
        break;
    case CControlMessage::Remote:
        scene_->SetRemoteShortcut(message);
        break;
    default:
        return;
    }
    markShowModified();
    scene()->update(); // the other button shows what it has lost
}

bool QViewItemScene::isCalledBy(const CControlMessage& message) const
{
    // The app also reports a button's release, and a port reports in every tick that it is still closed: each would
    // restart the scene.
    const bool isPressed = message.getEvent() == CControlMessage::Down;
    const bool isButton = message.getType() == CControlMessage::Button;
    const bool isPort = message.getSource() == CControlMessage::InterfaceInput && !message.isNull();
    return (isCommand(scene_->GetRemoteShortcut(), message) && isButton && isPressed) ||
           (isCommand(scene_->GetMidiShortcut(), message) && message.isPress()) ||
           isCommand(scene_->GetKeyShortcut(), message) ||
           (isPort && isPressed && message.getKey() == scene_->GetPort());
}

void QViewItemScene::OnCancelLearningMessage()
{
    stopLearning();
}
