// The fixture library as a tree: folders, fixtures, and the modes of a fixture once it has been selected. Fixtures and
// modes are dragged to the patch. The application's key filter knows this class by its name and leaves it the keys.
// GUI thread.
#pragma once

#include <QTreeView>

class CZFLFixture;
class QMimeData;

class QControlFixtureList : public QTreeView
{
    Q_OBJECT

public:
    explicit QControlFixtureList(QWidget* parent = nullptr);

    // Reads the library folder anew.
    void loadLibrary();
    // Makes the fixture of a file current and brings it into view.
    void selectFixture(const QString& path);
    // Lists anew the modes of every fixture whose file has changed, and returns whether the current one's has. If the
    // current mode is gone, nothing is current.
    bool updateModes();
    // The file of the current fixture or mode; a null text when a folder or nothing is current.
    QString currentFixturePath() const;
    // The mode that is current with it; the first one for the fixture itself.
    int currentMode() const;

    // What a drag of a library fixture carries, and what a drop target finds in it: null for every drag that doesn't
    // come from this program. The fixture belongs to the show's library cache.
    static QMimeData* dragData(CZFLFixture* fixture);
    static CZFLFixture* draggedFixture(const QMimeData* data);

protected:
    void dragEnterEvent(QDragEnterEvent* event) override;
    void selectionChanged(const QItemSelection& selected, const QItemSelection& deselected) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void startDrag(Qt::DropActions supportedActions) override;

private:
    bool listModes(const QModelIndex& fixture);

    // The fixtures whose modes have been listed.
    QList<QPersistentModelIndex> listed_;
};
