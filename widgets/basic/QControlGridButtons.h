// The area of the Live view with one button for each scene, on a grid of cells that fill column by column. The buttons
// are graphics items which the view supplies, so that this module needs to know nothing of them. GUI thread.
#pragma once

#include <QWidget>
#include <functional>

class CORVScene;
class QGraphicsObject;
class QGraphicsScene;
class QGraphicsView;

class QControlGridButtons : public QWidget
{
    Q_OBJECT

public:
    static constexpr int kCellWidth = 160;
    static constexpr int kCellHeight = 70;
    // From a button to the edges of its cell.
    static constexpr int kMargin = 5;

    // Makes the button of a scene, at the place that is stored in the scene; the grid takes it over.
    using MakeButton = std::function<QGraphicsObject*(CORVScene*)>;

    explicit QControlGridButtons(MakeButton makeButton, QWidget* parent = nullptr);

    // Adds the scene's button; in the given cell, or the next free one, when the scene has no place of its own.
    void addSceneButton(CORVScene* scene, int cell);
    void clearButtons();
    // The buttons' next animation step.
    void advance();
    void setScrollPosition(int position);
    // Scrolls to the button of the current scene.
    void showSelected();

    QRect cellRect(int cell) const;

protected:
    void resizeEvent(QResizeEvent* event) override;

private:
    QPointF freeCellFrom(int cell) const;
    void updateSceneRect();

    MakeButton makeButton_;
    QGraphicsView* view_;
    QGraphicsScene* scene_;
};
