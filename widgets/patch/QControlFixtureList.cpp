#include "widgets/patch/QControlFixtureList.h"

#include "Core/library/CZFLFixture.h"
#include "Core/show/CORVShow.h"
#include "Core/show/QORVTimerLocker.h"
#include "app/ORV.h"
#include "widgets/basic/PlainToolTip.h"

#include <QApplication>
#include <QDateTime>
#include <QDir>
#include <QDrag>
#include <QDragEnterEvent>
#include <QMimeData>
#include <QStandardItemModel>

#include <algorithm>

namespace {

// Fixtures and modes hold their file's path under this role; folders hold nothing.
constexpr int kPathRole = Qt::UserRole + 1;
// Of which time the file was whose modes are listed below a fixture.
constexpr int kReadRole = Qt::UserRole + 2;
// The channels of each of its modes.
constexpr int kModesRole = Qt::UserRole + 3;

// The reference travels beside the bytes, which any program could offer.
class FixtureMimeData : public QMimeData
{
public:
    explicit FixtureMimeData(CZFLFixture* fixture) : fixture_(fixture)
    {
        setData(QStringLiteral("ZFLFixture"), QByteArray());
    }
    CZFLFixture* fixture() const { return fixture_; }

private:
    CZFLFixture* fixture_;
};

struct Icons
{
    QIcon folder{QStringLiteral(":/fixtureFolder.png")};
    QIcon fixture{QStringLiteral(":/movinghead.png")};
};

void loadFolder(const QDir& folder, const Icons& icons, QStandardItem* parent)
{
    QList<QStandardItem*> items;
    for (const QFileInfo& entry : folder.entryInfoList(QDir::Dirs | QDir::NoDotAndDotDot)) {
        // The library's pictures; like all its names in any letter case.
        if (entry.fileName().compare(QLatin1String("Icon"), Qt::CaseInsensitive) == 0) continue;
        auto* item = new QStandardItem(icons.folder, entry.fileName().toUpper());
        item->setEditable(false);
        item->setDragEnabled(false);
        loadFolder(QDir(entry.filePath()), icons, item);
        items << item;
    }
    QFileInfoList files = folder.entryInfoList({QStringLiteral("*.zfl2")}, QDir::Files);
    // By the names that are shown: with the ending, "Dimmer" would come after "Dimmer 2".
    std::sort(files.begin(), files.end(), [](const QFileInfo& one, const QFileInfo& other) {
        return one.completeBaseName().compare(other.completeBaseName(), Qt::CaseInsensitive) < 0;
    });
    for (const QFileInfo& entry : qAsConst(files)) {
        auto* item = new QStandardItem(icons.fixture, entry.completeBaseName().toLower());
        item->setEditable(false);
        item->setData(entry.absoluteFilePath(), kPathRole);
        items << item;
    }
    parent->appendRows(items);
}

QStringList channelNames(const CZFLFixtureMode& mode)
{
    QStringList names;
    for (int i = 0; i < mode.GetNbChannel(); ++i)
        names += mode.GetChannel(i)->GetName();
    return names;
}

// "R G B D" for red, green, blue and dimmer: modes often differ only in the order of their channels.
QString initials(const QStringList& names)
{
    QStringList letters;
    for (const QString& name : names)
        letters += name == QLatin1String("UV") ? name : name.left(1).toUpper();
    return letters.join(QLatin1Char(' '));
}

bool isMode(const QModelIndex& index)
{
    return !index.parent().data(kPathRole).isNull();
}

} // namespace

QControlFixtureList::QControlFixtureList(QWidget* parent) : QTreeView(parent)
{
    setAnimated(true);
    // A click unfolds an item already; the second one would fold it again.
    setExpandsOnDoubleClick(false);
    setIconSize(QSize(24, 24));
    loadLibrary();
    setDragEnabled(true);
    setDragDropMode(QAbstractItemView::DragDrop);
    setSelectionBehavior(QAbstractItemView::SelectRows);
    setSelectionMode(QAbstractItemView::SingleSelection);
    setHeaderHidden(true);
}

void QControlFixtureList::loadLibrary()
{
    auto* library = new QStandardItemModel(0, 1, this);
    loadFolder(QDir(ORV::getLibraryFolder()), Icons(), library->invisibleRootItem());
    QAbstractItemModel* old = model();
    listed_.clear();
    setModel(library);
    delete old;
}

void QControlFixtureList::selectFixture(const QString& path)
{
    const QModelIndexList found = model()->match(model()->index(0, 0), kPathRole, QFileInfo(path).absoluteFilePath(), 1,
                                                 Qt::MatchExactly | Qt::MatchRecursive);
    if (found.isEmpty()) return;
    setCurrentIndex(found.first());
    scrollTo(found.first());
}

QString QControlFixtureList::currentFixturePath() const
{
    return currentIndex().data(kPathRole).toString();
}

int QControlFixtureList::currentMode() const
{
    return isMode(currentIndex()) ? currentIndex().row() : 0;
}

QMimeData* QControlFixtureList::dragData(CZFLFixture* fixture)
{
    return new FixtureMimeData(fixture);
}

CZFLFixture* QControlFixtureList::draggedFixture(const QMimeData* data)
{
    const auto* fixtureData = dynamic_cast<const FixtureMimeData*>(data);
    return fixtureData ? fixtureData->fixture() : nullptr;
}

void QControlFixtureList::dragEnterEvent(QDragEnterEvent* event)
{
    if (draggedFixture(event->mimeData()))
        event->accept();
    else
        event->ignore();
}

void QControlFixtureList::selectionChanged(const QItemSelection& selected, const QItemSelection& deselected)
{
    // Not the current index: the keys move it only after the selection.
    const QModelIndex index = selected.indexes().value(0);
    if (!index.data(kPathRole).isNull() && !isMode(index)) listModes(index);
    if (index.isValid()) expand(index);
    QTreeView::selectionChanged(selected, deselected);
}

bool QControlFixtureList::updateModes()
{
    const QModelIndex current = currentIndex();
    const bool isModeChosen = isMode(current);
    const QModelIndex fixture = isModeChosen ? current.parent() : current;
    const int chosen = currentMode();
    const QStringList before = fixture.data(kModesRole).toStringList();
    for (const QPersistentModelIndex& other : qAsConst(listed_))
        if (other != fixture) listModes(other);
    if (current.data(kPathRole).isNull() || !listModes(fixture)) return false;
    expand(fixture);
    if (!isModeChosen) return true;

    // A corrected mode keeps its place. Where modes were added or removed, it is known by its channels.
    const QStringList modes = fixture.data(kModesRole).toStringList();
    const bool isInPlace = modes.size() == before.size() || modes.value(chosen) == before.value(chosen);
    const int place = isInPlace ? chosen : modes.indexOf(before.value(chosen));
    if (place < 0) clearSelection();
    setCurrentIndex(place < 0 ? QModelIndex() : modes.size() > 1 ? model()->index(place, 0, fixture) : fixture);
    return true;
}

bool QControlFixtureList::listModes(const QModelIndex& index)
{
    QStandardItem& item = *static_cast<QStandardItemModel*>(model())->itemFromIndex(index);
    const QString path = item.data(kPathRole).toString();
    const QDateTime lastModified = QFileInfo(path).lastModified();
    if (item.data(kReadRole) == lastModified) return false;
    if (!listed_.contains(index)) listed_.append(index);
    item.setData(lastModified, kReadRole);

    const CZFLFixture fixture(path);
    const int modes = fixture.GetNbMode() > 1 ? fixture.GetNbMode() : 0;
    item.setDragEnabled(modes == 0);
    item.setRowCount(modes);
    // As wide as the fixture's icon, so that the modes stand below its name.
    QPixmap space(iconSize());
    space.fill(Qt::transparent);
    QStringList channelsOfModes;
    for (int mode = 0; mode < fixture.GetNbMode(); ++mode) {
        const QStringList channels = channelNames(*fixture.GetMode(mode));
        channelsOfModes += channels.join(QStringLiteral(", "));
        if (modes == 0) break;
        if (!item.child(mode)) item.setChild(mode, new QStandardItem(QIcon(space), QString()));
        QStandardItem& modeItem = *item.child(mode);
        modeItem.setText(QStringLiteral("Mode %1: ").arg(mode + 1) + initials(channels));
        modeItem.setToolTip(plainToolTip(channelsOfModes.at(mode)));
        modeItem.setEditable(false);
        modeItem.setData(path, kPathRole);
    }
    item.setData(channelsOfModes, kModesRole);
    doItemsLayout(); // else the fixture gets no arrow
    return true;
}

void QControlFixtureList::mouseMoveEvent(QMouseEvent* event)
{
    // A fixture with modes can't be dragged. Pulling at it would select whatever is passed on the way.
    const bool isDraggable = model()->flags(currentIndex()) & Qt::ItemIsDragEnabled;
    if (event->buttons() == Qt::NoButton || isDraggable) QTreeView::mouseMoveEvent(event);
}

void QControlFixtureList::startDrag(Qt::DropActions)
{
    if (updateModes()) return; // the user took hold of something else
    const QString path = currentFixturePath();
    CORVShow* show = theApp()->currentShow();
    if (path.isNull() || !show) return;

    CZFLFixture* fixture = show->GetZFLFixture(path, currentMode());
    if (!fixture) return;

    auto* drag = new QDrag(this);
    drag->setMimeData(dragData(fixture));
    {
        // The lights go on while the user drags.
        const QORVTimerUnlocker unlocker;
        drag->exec(Qt::MoveAction);
    }
    // The move that began the drag is delivered as a hover afterwards, and its row would stay highlighted.
    QApplication::postEvent(viewport(), new QHoverEvent(QEvent::HoverLeave, {}, {}));
}
