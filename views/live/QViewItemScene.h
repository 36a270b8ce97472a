// The button of one scene on the Live view's grid: a click, or a learned command, makes the scene current. Its menu
// sets its colour and learns commands; dragging it moves it to another cell. The grid owns it, and the view clears the
// grid before the show goes; GUI thread.
#pragma once

#include "widgets/remote/QRemoteItem.h"

#include <QGraphicsObject>
#include <QPixmap>

#include <memory>

class CORVScene;
class QAction;

class QViewItemScene : public QGraphicsObject, public QRemoteItem
{
    Q_OBJECT

public:
    explicit QViewItemScene(CORVScene* scene);

    QRectF boundingRect() const override;
    void paint(QPainter* painter, const QStyleOptionGraphicsItem* option, QWidget* widget) override;
    // Follows the show: whether the scene is the current one, and how far it has got. With the playback mutex held.
    void advance(int phase) override;

public slots:
    void OnMessageReceived(CControlMessage message) override;
    void OnCancelLearningMessage() override;

protected:
    void contextMenuEvent(QGraphicsSceneContextMenuEvent* event) override;
    void mousePressEvent(QGraphicsSceneMouseEvent* event) override;
    void mouseMoveEvent(QGraphicsSceneMouseEvent* event) override;
    void mouseReleaseEvent(QGraphicsSceneMouseEvent* event) override;
    QVariant itemChange(GraphicsItemChange change, const QVariant& value) override;

private slots:
    void OnMenuColors(QAction* action);
    void OnMenuRemote(QAction* action);

private:
    void buildPixmap();
    QString triggerText() const;
    bool isCalledBy(const CControlMessage& message) const;
    void makeCurrent();
    void learn(const CControlMessage& message);
    void animateScale(double from, double to, int milliseconds);
    // Takes the cell around the point, unless another button is there, and returns where the button stands now.
    QPointF takeCell(const QPointF& point);

    // Held, since the grid is filled anew only in the Live tab.
    std::shared_ptr<CORVScene> scene_;
    QPixmap back_;
    QPixmap face_;
    int progressWidth_ = 0;
};
