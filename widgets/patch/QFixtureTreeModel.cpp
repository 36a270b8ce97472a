/*
 * Builds a tree of two levels from the current show and serves it to a view. Loading walks the
 * addresses of a universe, makes a row for each fixture, channel or free address and copies the
 * cell values into it, so that data needs the show only for the icon. An edit changes just the
 * stored value and emits dataChanged; readBack then overwrites the row with what the show holds.
 * An index carries a bare pointer to its row, and the rows point to objects of the show, so they
 * must be loaded anew or cleared before those objects go.
 */
#include "widgets/patch/QFixtureTreeModel.h"

#include "Core/library/CZFLFixture.h"
#include "Core/show/CORVShow.h"
#include "app/ORV.h"
#include "support/QtTralex.h"

#include <QIcon>

namespace {

using Model = QFixtureTreeModel;

struct Header
{
    const char* text;
    // Flag columns have a picture, and their name as a tool tip.
    const char* icon;
};
// In the order of Column. A null icon is what makes a text column: a picture added to one would
// turn its cells into check boxes.
constexpr Header kHeaders[Model::ColumnCount] = {
    {"Address", nullptr},
    {"Name", nullptr},
    {"Profile", nullptr},
    {"Shortcut", nullptr},
    {"Fade", ":/Fade.png"},
    {"Dimmer", ":/beamOn.png"},
    {"Invert Pan", ":/Pan.png"},
    {"Inver Tilt", ":/Tilt.png"},
    {"Swap Pan / Tilt", ":/Swap-XY.png"},
};

bool isFlag(int column)
{
    return kHeaders[column].icon;
}

// What the user may do with a cell, by kind of row.
constexpr Qt::ItemFlags kNothing = Qt::NoItemFlags;
constexpr Qt::ItemFlags kShown = Qt::ItemIsSelectable | Qt::ItemIsEnabled;
constexpr Qt::ItemFlags kText = kShown | Qt::ItemIsEditable;
constexpr Qt::ItemFlags kCheck = kShown | Qt::ItemIsUserCheckable;
// Pan and tilt settings belong to the whole fixture, fade and dimmer to the single channel, so
// each kind of row can check only its own. The flags hide no value: the name of a fixture is still
// shown, though its cell cannot be chosen.
constexpr Qt::ItemFlags kFixtureFlags[Model::ColumnCount] = {kShown,   kNothing, kShown, kText, kNothing,
                                                             kNothing, kCheck,   kCheck, kCheck};
constexpr Qt::ItemFlags kChannelFlags[Model::ColumnCount] = {kShown, kShown,   kShown,   kText,   kCheck,
                                                             kCheck, kNothing, kNothing, kNothing};
// A free address takes nothing but a shortcut.
constexpr Qt::ItemFlags kFreeFlags[Model::ColumnCount] = {kShown,   kNothing, kShown, kText, kNothing,
                                                          kNothing, kShown,   kShown, kShown};

// Loading and setData both store flags through this function, so that an old and a new entry can
// be compared.
int checkState(bool on)
{
    return on ? Qt::Checked : Qt::Unchecked;
}

// The range includes its last address: 10 channels from address 5 read "005 - 014". The empty
// values stand under Fade and Dimmer, where an invalid variant keeps the view from drawing a check
// box.
QVector<QVariant> fixtureValues(const CORVFixture& fixture)
{
    const int first = fixture.GetAddress().GetAddress();
    const int last = first + fixture.GetNbChannel() - 1;
    const auto threeDigits = [](int address) { return QStringLiteral("%1").arg(address, 3, 10, QLatin1Char('0')); };
    return {threeDigits(first) + " - " + threeDigits(last),
            fixture.GetName(),
            fixture.GetZFLFixture()->GetPath(),
            fixture.GetShortcut(),
            {},
            {},
            checkState(fixture.IsInvertPan()),
            checkState(fixture.IsInvertTilt()),
            checkState(fixture.IsSwapPanTilt())};
}

// The fixture is null for a free address, which then has an empty name. The last three values stay
// invalid, so no check box is drawn there.
QVector<QVariant> channelValues(const CPatchChannel& channel, const CORVFixture* fixture)
{
    return {channel.address.GetAddress(),
            fixture ? fixture->GetZFLChannel(channel.address)->GetName() : QString(),
            {},
            channel.keyShortcut.keyText(),
            checkState(channel.IsFade()),
            checkState(channel.IsIntensity()),
            {},
            {},
            {}};
}

// The channel must be asked first: the row of a fixture's channel has both pointers, a whole
// fixture only the fixture, and a free address only the channel.
void readValues(QFixtureTreeItem& item)
{
    item.values = item.channel ? channelValues(*item.channel, item.fixture) : fixtureValues(*item.fixture);
}

// The row number is the size of the list before the push, so rows may only be added at the end.
// The returned reference stays good while the list grows, because the vector holds pointers; the
// children's parent pointers rely on this too.
QFixtureTreeItem& append(QFixtureTreeItem& parent, CORVFixture* fixture, CPatchChannel* channel)
{
    auto item = std::make_unique<QFixtureTreeItem>();
    item->fixture = fixture;
    item->channel = channel;
    item->parent = &parent;
    item->row = static_cast<int>(parent.children.size());
    readValues(*item);
    parent.children.push_back(std::move(item));
    return *parent.children.back();
}

// Channel rows are settled first, since a free address has no fixture to ask for its type.
QIcon iconOf(const QFixtureTreeItem& item)
{
    if (item.channel) return QIcon(QStringLiteral(":/channels.png"));
    switch (item.fixture->GetZFLFixture()->GetType()) {
    case CZFLFixture::Head:
        return QIcon(QStringLiteral(":/movinghead.png"));
    case CZFLFixture::Scanner:
        return QIcon(QStringLiteral(":/scan.png"));
    default:
        return QIcon(QStringLiteral(":/otherFixture.png"));
    }
}

} // namespace

QFixtureTreeModel::QFixtureTreeModel(QObject* parent) : QAbstractItemModel(parent) {}

void QFixtureTreeModel::loadUniverse(int universe)
{
    beginResetModel();
    // Only between begin and end of the reset may the rows go: the views drop their indexes then,
    // which point to these rows.
    root_.children.clear();
    const CORVShow* show = theApp()->currentShow();
    const int end = (universe + 1) * CDmxAddr::kChannelsPerUniverse;
    // The body takes the step: one for a free address, the whole length for a fixture. A fixture
    // at index 10 with 8 channels sends the loop on to 18. Without a show the loop doesn't run,
    // and the list stays empty.
    for (int index = end - CDmxAddr::kChannelsPerUniverse; show && index < end;) {
        const CDmxAddr place(index + 1);
        if (CORVFixture* fixture = show->GetFixtureByAddress(place)) {
            QFixtureTreeItem& item = append(root_, fixture, nullptr);
            for (int channel = 0; channel < fixture->GetNbChannel(); ++channel)
                append(item, fixture, fixture->GetPatchChannel(channel));
            // It may begin in the universe before.
            index = fixture->GetAddress().GetIndex() + fixture->GetNbChannel();
        } else {
            append(root_, nullptr, show->GetPatchChannel(place));
            ++index;
        }
    }
    endResetModel();
}

void QFixtureTreeModel::clear()
{
    beginResetModel();
    root_.children.clear();
    endResetModel();
}

// Any column of the row will do, as all its values are read, but the index must be valid. No
// dataChanged is emitted, so a receiver of that signal can call this without being called again.
void QFixtureTreeModel::readBack(const QModelIndex& index)
{
    readValues(*static_cast<QFixtureTreeItem*>(index.internalPointer()));
}

const QFixtureTreeItem& QFixtureTreeModel::itemAt(const QModelIndex& index)
{
    return *static_cast<const QFixtureTreeItem*>(index.internalPointer());
}

const QFixtureTreeItem& QFixtureTreeModel::itemOrRoot(const QModelIndex& index) const
{
    return index.isValid() ? itemAt(index) : root_;
}

QModelIndex QFixtureTreeModel::index(int row, int column, const QModelIndex& parent) const
{
    // hasIndex compares with rowCount and columnCount, which keeps the access below in range. All
    // cells of a row share one pointer; the column is kept in the index alone.
    if (!hasIndex(row, column, parent)) return {};
    return createIndex(row, column, itemOrRoot(parent).children[static_cast<size_t>(row)].get());
}

QModelIndex QFixtureTreeModel::parent(const QModelIndex& index) const
{
    if (!index.isValid()) return {};
    QFixtureTreeItem* parent = itemAt(index).parent;
    // root_ is not shown, so its children report an invalid parent. By Qt's convention a parent
    // index is in column 0.
    return parent == &root_ ? QModelIndex() : createIndex(parent->row, 0, parent);
}

int QFixtureTreeModel::rowCount(const QModelIndex& parent) const
{
    // Only cells in column 0 have children. An invalid index has column -1 and so gets the number
    // of rows below root_.
    return parent.column() > 0 ? 0 : static_cast<int>(itemOrRoot(parent).children.size());
}

int QFixtureTreeModel::columnCount(const QModelIndex&) const
{
    return ColumnCount;
}

QVariant QFixtureTreeModel::data(const QModelIndex& index, int role) const
{
    if (!index.isValid()) return {};
    // A flag is given as a check state and not as display text, or its number would be drawn
    // beside the box.
    const int shownBy = isFlag(index.column()) ? Qt::CheckStateRole : Qt::DisplayRole;
    if (role == shownBy || role == Qt::EditRole) return itemAt(index).values[index.column()];
    if (role == Qt::DecorationRole && index.column() == Address) return iconOf(itemAt(index));
    return {};
}

bool QFixtureTreeModel::setData(const QModelIndex& index, const QVariant& value, int)
{
    if (!index.isValid()) return false;
    QVariant& cell = static_cast<QFixtureTreeItem*>(index.internalPointer())->values[index.column()];
    // Brings the entry into the form in which the cell stores it, so that the comparison below
    // works. For a flag, each check state but Unchecked, which is 0, counts as on.
    const QVariant entry = isFlag(index.column()) ? QVariant(checkState(value.toBool())) : value.toString();
    // An editor that is left gives its entry, changed or not.
    if (cell == entry) return true;
    // Stored before the signal, so that a receiver finds the new entry in the row and can replace
    // it with readBack.
    cell = entry;
    emit dataChanged(index, index);
    return true;
}

QVariant QFixtureTreeModel::headerData(int section, Qt::Orientation orientation, int role) const
{
    if (orientation != Qt::Horizontal) return {};
    const Header& header = kHeaders[section];
    if (role == Qt::ToolTipRole || (role == Qt::DisplayRole && !header.icon)) return QtTralex::tr(header.text);
    if (role == Qt::DecorationRole && header.icon) return QIcon(header.icon);
    return {};
}

Qt::ItemFlags QFixtureTreeModel::flags(const QModelIndex& index) const
{
    if (!index.isValid()) return Qt::NoItemFlags;
    const QFixtureTreeItem& item = itemAt(index);
    // The key of a fixture moves its head.
    if (index.column() == Shortcut && !item.channel && !item.fixture->GetZFLFixture()->BeamHasPanTilt(0)) return kShown;
    // A row without a channel is a whole fixture; a channel without a fixture is a free address.
    if (!item.channel) return kFixtureFlags[index.column()];
    return item.fixture ? kChannelFlags[index.column()] : kFreeFlags[index.column()];
}
