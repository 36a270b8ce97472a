// The patch of one universe: its 512 addresses as a grid, and over them the fixtures as bars. The user selects
// fixtures, drags them to other addresses or, by way of the universe tabs, to other universes, and drops new ones from
// the fixture library. The Setup view owns the grid, names the universe and empties the selection whenever the show has
// changed. GUI thread.
#pragma once

#include "Core/patch/CDmxAddr.h"

#include <QList>
#include <QPixmap>
#include <QVector>
#include <QWidget>

#include <optional>

class CORVFixture;
class CZFLFixture;
class QMimeData;
class QRubberBand;

class QControlPatch : public QWidget
{
    Q_OBJECT

public:
    // What a drag of the selection carries: nothing but that it is one, and comes from this program. Another one that
    // runs beside it has a selection of its own.
    static QMimeData* dragData();
    static bool isSelection(const QMimeData* data);

    explicit QControlPatch(QWidget* parent = nullptr);

    // Counted from 0.
    void setUniverse(int index);
    int universe() const { return universe_; }
    // An address in the universe that is shown.
    CDmxAddr inUniverse(int address) const;

    // Those in the universe that is shown; the others are selected again when the user returns to theirs. Ordered by
    // address after a click.
    QList<CORVFixture*> selectedFixtures() const;
    void clearSelection();

    // The address that is drawn at a point, the nearest one outside of the grid.
    int addressAt(const QPoint& point) const;

signals:
    // A fixture of the library was dropped on free channels.
    void fixtureAdded(CZFLFixture* libraryFixture, CDmxAddr address);
    // The last fixture of the selection, null when nothing is selected any more.
    void selectionChanged(CORVFixture* fixture);

protected:
    bool event(QEvent* event) override;
    void changeEvent(QEvent* event) override;
    void paintEvent(QPaintEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void dragEnterEvent(QDragEnterEvent* event) override;
    void dragMoveEvent(QDragMoveEvent* event) override;
    void dragLeaveEvent(QDragLeaveEvent* event) override;
    void dropEvent(QDropEvent* event) override;

private:
    // Where the fixtures of a drag would land.
    struct Preview
    {
        QVector<int> addresses;
        bool collides = false;
    };

    CORVFixture* fixtureAt(const QPoint& point) const;

    void buildBackground();
    void drawFixtures(QPainter& painter) const;
    void drawPreview(QPainter& painter) const;

    void select(CORVFixture* fixture, bool add);
    void selectInRubberBand();

    // The first address for a library fixture that is dropped at the point; none when the channels there are taken.
    std::optional<int> placeFor(const CZFLFixture& libraryFixture, const QPoint& point) const;
    void dragSelection();
    void updateMovePreview(int address);
    void dropMovedFixtures();
    void showPreview(const Preview& preview);

    int universe_ = 0;
    QList<CORVFixture*> selection_;
    QRubberBand* rubberBand_;

    QPoint pressPoint_;
    // The universe that was shown when the button went down: a drag may end in another one.
    int pressUniverse_ = 0;
    // While the selection is dragged, it isn't drawn at its old place.
    bool moving_ = false;
    int moveOffset_ = 0;
    Preview preview_;

    // The empty grid with its numbers, drawn once for each style.
    QPixmap background_;
    QPixmap tiles_;
    QPixmap selectedTiles_;
};
