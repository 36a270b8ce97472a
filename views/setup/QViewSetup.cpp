/*
 * Connects the library, the patch form, the universe tabs and the two patch pages with the current
 * show. The library's current entry is read into libraryFixture_, from which the form works out
 * the free first channels and how many fixtures fit. Patching and universe changes go through the
 * undo stack, while entries in the list are written straight into the show and announced to the
 * main window. The view exists before any show does, so the refreshing functions return early
 * without one. Before a show is replaced, releaseShow drops what refers to it; OnUpdate then fills
 * the view again.
 */
#include "views/setup/QViewSetup.h"

#include "Core/commands/fixtures/AddFixtureCommand.h"
#include "Core/commands/fixtures/AddUniversCommand.h"
#include "Core/commands/fixtures/DeleteUniversCommand.h"
#include "Core/library/CZFLFixture.h"
#include "Core/show/CORVShow.h"
#include "Core/show/IntensityChannel.h"
#include "Core/show/QORVTimerLocker.h"
#include "app/MainWindowInterface.h"
#include "app/ORV.h"
#include "support/QtTralex.h"
#include "support/dialogs/Dialogs.h"
#include "views/Margins.h"
#include "views/setup/LibraryImport.h"
#include "views/setup/PatchTools.h"
#include "widgets/patch/QControlDipSwitch.h"
#include "widgets/patch/QControlFixtureList.h"
#include "widgets/patch/QControlPatch.h"
#include "widgets/patch/QControlPatchList.h"
#include "widgets/patch/QFixtureTreeModel.h"
#include "widgets/patch/QTabBarPatch.h"

#include <QComboBox>
#include <QDir>
#include <QFormLayout>
#include <QGroupBox>
#include <QLabel>
#include <QProgressDialog>
#include <QPushButton>
#include <QScrollArea>
#include <QSpinBox>
#include <QStackedLayout>
#include <QToolBar>
#include <QUndoStack>

namespace {

constexpr int kLastAddress = CDmxAddr::kChannelsPerUniverse;
constexpr int kMaxUniverses = 10;
constexpr int kMaxNumber = 999;
// The values are the positions in pages_ and in the box that switches between them, so all three
// must keep the same order.
enum Page { GridPage, ListPage };

bool canAddUniverse(const CORVShow& show)
{
    return show.GetNbUnivers() < kMaxUniverses && !theApp()->livery().IsSmallEdition();
}

// How many fixtures fit one behind the other on free channels. One that would pass the end of its universe starts the
// next.
int countRoom(const CORVShow& show, CDmxAddr place, int channels)
{
    // With 512 channels per universe, fixtures of 200 channels from address 1 go to 1 and 201; the
    // third would end at 600 and so starts the next universe. The first taken place ends the
    // count, even if there is room behind it. The loop has no other end, so IsAddressFree must
    // refuse a place past the last universe, and channels must be above 0 for the place to move
    // on.
    int count = 0;
    for (;; ++count, place = place + channels) {
        if (!place.HasRoomFor(channels)) place = place.StartOfNextUniverse();
        if (!show.IsAddressFree(place, channels)) return count;
    }
}

// The shortcut or flag that the user has changed in the list.
void takeEntry(const QModelIndex& index)
{
    const QFixtureTreeItem& item = QFixtureTreeModel::itemAt(index);
    const QString text = index.data().toString();
    // A cell without a check box gives an invalid value, which toInt turns into 0, the value of
    // Qt::Unchecked.
    const bool isChecked = index.data(Qt::CheckStateRole).toInt() != Qt::Unchecked;
    switch (index.column()) {
    case QFixtureTreeModel::Shortcut:
        // Rows of channels and rows of fixtures share this column; item.channel is null for a
        // fixture's own row.
        if (item.channel) {
            item.channel->keyShortcut.clear();
            item.channel->keyShortcut.setKeyboard(text, 0);
        } else {
            item.fixture->SetShortcut(text);
        }
        break;
    // This column and the next need a row with a channel. The three after them work on the
    // fixture.
    case QFixtureTreeModel::Fade:
        item.channel->fade = isChecked;
        break;
    case QFixtureTreeModel::Dimmer:
        setIntensityChannel(*theApp()->currentShow(), *item.channel, isChecked);
        break;
    case QFixtureTreeModel::InvertPan:
        item.fixture->SetInvertPan(isChecked);
        break;
    case QFixtureTreeModel::InvertTilt:
        item.fixture->SetInvertTilt(isChecked);
        break;
    case QFixtureTreeModel::SwapPanTilt:
        item.fixture->SetSwapPanTilt(isChecked);
        break;
    }
}

QComboBox* createBox()
{
    auto* box = new QComboBox;
    box->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    return box;
}

} // namespace

// --- Construction ---

QViewSetup::QViewSetup(QWidget* parent) : QFrame(parent)
{
    setObjectName("mainView");
    setMinimumHeight(10);
    auto* title = new QLabel(QtTralex::tr("Setup your fixtures..."));
    title->setObjectName("labelTitle");

    auto* layout = new QGridLayout(this);
    layout->setContentsMargins(kViewMargins);
    layout->setVerticalSpacing(0);
    layout->addWidget(title, 0, 0, 1, 2);
    // The library side has to come first: it creates number_, which createTools, called by
    // createPatch, hands to PatchTools by reference.
    layout->addWidget(createLibrary(), 1, 0);
    layout->addWidget(createPatch(), 1, 1);
    // In a wide window the spare width is at the right, so that the title stands where those of the other tabs do.
    layout->addItem(new QSpacerItem(0, 20, QSizePolicy::Expanding), 1, 2);
    layout->setColumnStretch(1, 1);

    // No selection has changed yet, so the two slots are called by hand. Without a show they leave
    // the form and the selection tools disabled.
    followLibrary();
    OnCurrentTreeItemChanged();
    OnPatchSelectionChanged(nullptr);
    connect(theApp(), &ORV::showAboutToChange, this, &QViewSetup::releaseShow);
    connect(qApp, &QGuiApplication::applicationStateChanged, this, &QViewSetup::OnApplicationStateChanged);
}

// Defined here and not in the header, where CZFLFixture is only declared: the unique_ptr needs the
// complete type to delete it.
QViewSetup::~QViewSetup() = default;

QWidget* QViewSetup::createLibrary()
{
    auto* box = new QGroupBox(QtTralex::tr("Zephora"));
    box->setFixedWidth(300);

    auto* toolBar = new QToolBar;
    connect(toolBar->addAction(QIcon(":/import.png"), QtTralex::tr("Import")), &QAction::triggered, this,
            &QViewSetup::OnImportLibrary);
    library_ = new QControlFixtureList;
    library_->setMinimumHeight(40);
    description_ = new QLabel;
    description_->setObjectName("labelFixture");
    // Names come from library files; as plain text, markup in them is shown as written.
    description_->setTextFormat(Qt::PlainText);
    description_->setWordWrap(true);
    description_->setMinimumHeight(30);

    auto* layout = new QVBoxLayout(box);
    layout->setContentsMargins(kBoxMargins);
    layout->setSpacing(0);
    layout->addWidget(toolBar);
    layout->addWidget(library_, 1);
    layout->addWidget(description_);
    layout->addWidget(createPatchForm());
    return box;
}

QWidget* QViewSetup::createPatchForm()
{
    // A widget of its own, so that refreshPatchForm can enable or disable all fields at once.
    form_ = new QWidget;
    form_->setObjectName("transparent");
    universe_ = createBox();
    firstChannel_ = createBox();
    count_ = createBox();
    number_ = new QSpinBox;
    number_->setRange(1, kMaxNumber);
    number_->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    patchButton_ = new QPushButton(QtTralex::tr("Patch"));

    auto* layout = new QFormLayout(form_);
    layout->setContentsMargins(0, 6, 0, 0);
    layout->setVerticalSpacing(4);
    layout->addRow(QtTralex::tr("DMX universe"), universe_);
    layout->addRow(QtTralex::tr("First DMX channel"), firstChannel_);
    layout->addRow(QtTralex::tr("Number of fixtures"), count_);
    layout->addRow(QtTralex::tr("Index number"), number_);
    layout->addRow(patchButton_);

    // activated comes only from a choice by the user. Filling the boxes or setting their index in
    // code therefore doesn't run these slots.
    const auto activated = QOverload<int>::of(&QComboBox::activated);
    connect(universe_, activated, this, &QViewSetup::OnComboUniverseChanged);
    connect(firstChannel_, activated, this, &QViewSetup::OnCombofirstDmxChanged);
    // Remembers what the user asked for, so that offerCounts can return to it when another first
    // channel has more room.
    connect(count_, activated, this, [this] { wantedCount_ = count_->currentData().toInt(); });
    connect(patchButton_, &QPushButton::clicked, this, &QViewSetup::OnButtonPatch);
    return form_;
}

QWidget* QViewSetup::createPatch()
{
    auto* box = new QGroupBox(QtTralex::tr("Patch"));
    box->setMaximumWidth(845);

    universes_ = new QTabBarPatch;
    universes_->setObjectName("tabSlider");
    universes_->setExpanding(false);
    grid_ = new QControlPatch;
    auto* gridArea = new QScrollArea;
    gridArea->setObjectName("patchArea");
    gridArea->setWidget(grid_);
    gridArea->setAlignment(Qt::AlignHCenter | Qt::AlignTop);
    list_ = new QControlPatchList;

    auto* layout = new QVBoxLayout(box);
    layout->setContentsMargins(kBoxMargins);
    layout->setSpacing(0);
    // PatchTools keeps a reference to the grid, so grid_ must exist before the tools are made.
    layout->addWidget(createTools());
    layout->addSpacing(5);
    layout->addWidget(universes_);
    pages_ = new QStackedLayout;
    layout->addLayout(pages_);
    // It shows its first page at once: without a parent, that would be a window for a moment, and take the keyboard.
    pages_->addWidget(gridArea);
    pages_->addWidget(list_);

    connect(universes_, &QTabBar::currentChanged, this, &QViewSetup::OnTabUniversChanged);
    connect(universes_, &QTabBar::tabCloseRequested, this, &QViewSetup::OnTabUniversRemoved);
    connect(grid_, &QControlPatch::selectionChanged, this, &QViewSetup::OnPatchSelectionChanged);
    connect(grid_, &QControlPatch::fixtureAdded, this, &QViewSetup::OnPatchFixtureAdded);
    connect(list_->fixtures(), &QAbstractItemModel::dataChanged, this, &QViewSetup::OnFixtureItemChanged);
    connect(list_->selectionModel(), &QItemSelectionModel::currentRowChanged, this,
            &QViewSetup::OnPatchListSelectionChanged);
    return box;
}

QToolBar* QViewSetup::createTools()
{
    auto* toolBar = new QToolBar;
    auto* spacer = new QWidget;
    // The expanding spacer pushes the tools that follow to the right edge.
    spacer->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Preferred);
    toolBar->addWidget(spacer);
    tools_ = new PatchTools(*grid_, *number_, *toolBar, this);
    connect(tools_, &PatchTools::edited, this, &QViewSetup::announceEdit);

    auto* pageBox = new QComboBox;
    pageBox->addItems({QtTralex::tr("Grid view"), QtTralex::tr("List view")});
    connect(pageBox, QOverload<int>::of(&QComboBox::activated), this, &QViewSetup::OnViewPatchChanged);
    toolBar->addWidget(pageBox);
    toolBar->addSeparator();
    dipSwitch_ = new QControlDipSwitch;
    toolBar->addWidget(dipSwitch_);
    return toolBar;
}

// --- Refreshing ---

void QViewSetup::OnUpdate()
{
    const CORVShow* show = theApp()->currentShow();
    if (!show) return;
    // Suggests the number after the count of fixtures: with 12 patched, the next one gets 13.
    number_->setValue(show->GetNumberofFixture() + 1);
    // Also out of sight: what was selected may be gone.
    grid_->clearSelection();
    // A hidden tab only drops the rows of the list; refreshPatch fills them again when the tab
    // becomes current.
    if (!isVisible()) return list_->fixtures()->clear();
    dipSwitch_->setAddress(1);
    refreshPatch();
}

void QViewSetup::refreshPatch()
{
    const CORVShow* show = theApp()->currentShow();
    if (!show) return;
    // Stays on the shown universe while it exists. If tab 3 was current and two universes are
    // left, the result is 1, the last one; without a current tab, -1 becomes 0.
    const int universe = qBound(0, universes_->currentIndex(), show->GetNbUnivers() - 1);
    // The tabs are set up before the box below, which takes its names from them.
    universes_->setUniverses(show->GetNbUnivers(), universe, canAddUniverse(*show));
    universe_->clear();
    for (int i = 0; i < show->GetNbUnivers(); ++i)
        universe_->addItem(universes_->tabText(i));
    // The library file may have changed in the meantime. It has to be read again before
    // showUniverse, which fills the form from libraryFixture_.
    library_->updateModes();
    readLibraryFixture();
    showUniverse(universe);
    OnPatchSelectionChanged(nullptr);
}

void QViewSetup::showUniverse(int universe)
{
    universe_->setCurrentIndex(universe);
    // The grid must know the universe before the form is refreshed, since inUniverse turns the
    // form's plain addresses into places in the grid's universe.
    grid_->setUniverse(universe);
    list_->setUniverse(universe);
    refreshPatchForm();
}

void QViewSetup::finishEditing()
{
    list_->finishEditing();
}

void QViewSetup::releaseShow()
{
    // The clipboard would otherwise keep fixtures of the old show alive and offer them for pasting
    // into the new one.
    tools_->releaseShow();
    grid_->clearSelection();
    list_->fixtures()->clear();
}

void QViewSetup::announceEdit()
{
    MainWindowInterface* window = theApp()->mainWindow();
    if (!window) return;
    window->refreshChannels();
    window->setModified(true);
}

// --- The fixture library ---

void QViewSetup::followLibrary()
{
    // The selection model is a new one for each reading of the library.
    connect(library_->selectionModel(), &QItemSelectionModel::currentRowChanged, this,
            &QViewSetup::OnCurrentTreeItemChanged);
}

void QViewSetup::readLibraryFixture()
{
    const QString path = library_->currentFixturePath();
    // A null path means that no fixture file is current. The form is then emptied and disabled.
    libraryFixture_ = path.isNull() ? nullptr : std::make_unique<CZFLFixture>(path, true);
    if (libraryFixture_) libraryFixture_->SetMode(library_->currentMode());
}

void QViewSetup::OnCurrentTreeItemChanged()
{
    readLibraryFixture();
    refreshPatchForm();
}

// The user comes back, maybe from the library editor. What the form holds already stays, as far as it still fits.
void QViewSetup::OnApplicationStateChanged(Qt::ApplicationState state)
{
    if (state != Qt::ApplicationActive) return;
    // Kept before updateModes and the refresh below, which clears both boxes.
    const QVariant firstChannel = firstChannel_->currentData();
    const int count = count_->currentData().toInt();
    // Nothing has changed in the files, so the form stays untouched.
    if (!library_->updateModes()) return;
    OnCurrentTreeItemChanged();
    // If the address is no longer offered, findData gives -1 and the first free one is chosen.
    firstChannel_->setCurrentIndex(qMax(0, firstChannel_->findData(firstChannel)));
    // The refresh has set the count to 1. An earlier count of 0, from an empty box, also ends as
    // 1.
    offerCounts(count);
}

void QViewSetup::OnImportLibrary()
{
    const QString source = Dialogs::openFileName(this, QtTralex::tr("Import zfl2 file"), QDir::homePath(),
                                                 QtTralex::tr("Library Files (*.zfl2)"));
    if (source.isEmpty()) return;
    const QString imported = importLibrary(source, this);
    if (imported.isEmpty()) return;
    // The order matters: loading brings a new selection model, which must be connected before the
    // imported file is selected.
    library_->loadLibrary();
    followLibrary();
    library_->selectFixture(imported);
    // Called directly as well, so that the form is read anew even if selecting the file sends no
    // signal.
    OnCurrentTreeItemChanged();
}

// --- The form that patches several fixtures ---

void QViewSetup::refreshPatchForm()
{
    const CORVShow* show = theApp()->currentShow();
    form_->setEnabled(show && libraryFixture_);
    // Cleared before the early return, so that nothing of the previous fixture remains in a
    // disabled form.
    firstChannel_->clear();
    count_->clear();
    description_->clear();
    if (!show || !libraryFixture_) return;

    const int channels = libraryFixture_->GetNbChannel();
    const QString name = libraryFixture_->GetName();
    description_->setText(
        libraryFixture_->GetNbMode() > 0
            ? QStringLiteral("%1 (%2 %3)").arg(name, QString::number(channels), QtTralex::tr("Channels"))
            : QtTralex::tr("%1 is damaged or no fixture library.").arg(name));
    // Offers each address from which the whole fixture fits: with 512 channels per universe, one
    // of 16 can start at 497 at the latest. A fixture without channels gets no address, which
    // disables the button and keeps offerCounts from calling countRoom with 0.
    for (int address = 1; channels > 0 && address <= kLastAddress + 1 - channels; ++address)
        if (show->IsAddressFree(grid_->inUniverse(address), channels))
            firstChannel_->addItem(QString::number(address), address);
    patchButton_->setEnabled(firstChannel_->count() > 0);
    offerCounts(1);
}

void QViewSetup::OnComboUniverseChanged(int universe)
{
    // Changes the tab only; its currentChanged signal then leads to showUniverse, so box and tabs
    // share one way.
    universes_->setCurrentIndex(universe);
}

// The user may have chosen the number before the channel, and is perhaps still typing that: 1, 10, 101.
void QViewSetup::OnCombofirstDmxChanged()
{
    offerCounts(wantedCount_);
}

void QViewSetup::offerCounts(int wanted)
{
    // The wish is stored uncut. With 8 wanted and room for 5, the box shows 5, and a first channel
    // with more room brings back the 8.
    wantedCount_ = wanted;
    count_->clear();
    // Past this line both a show and libraryFixture_ exist, because refreshPatchForm adds
    // addresses only with both.
    if (firstChannel_->count() == 0) return;
    const int room = countRoom(*theApp()->currentShow(), grid_->inUniverse(firstChannel_->currentData().toInt()),
                               libraryFixture_->GetNbChannel());
    for (int count = 1; count <= room; ++count)
        count_->addItem(QString::number(count), count);
    // Entry 0 stands for one fixture, hence the - 1. The inner qMax keeps the bounds in order when
    // there is no room at all.
    count_->setCurrentIndex(qBound(1, wanted, qMax(1, room)) - 1);
}

void QViewSetup::OnButtonPatch()
{
    // If the file has just changed, the form may be filled anew.
    const CDmxAddr first = grid_->inUniverse(firstChannel_->currentData().toInt());
    const int wanted = count_->currentData().toInt();
    // May change the current library entry and with it libraryFixture_, so the check for null has
    // to come after it.
    library_->updateModes();
    if (!libraryFixture_) return; // the chosen mode was just removed from the file

    // The range from 0 to 0 gives a bar that shows no progress value, and the null text leaves out
    // the cancel button. The dialog closes when the function returns, on each of its paths.
    QProgressDialog busy("Wait ...", QString(), 0, 0, nullptr, Qt::FramelessWindowHint | Qt::WindowStaysOnTopHint);
    busy.setWindowTitle(QCoreApplication::applicationName());
    busy.setWindowModality(Qt::ApplicationModal);
    busy.show();

    const int number = number_->value();
    // The command gets the show's own library fixture; libraryFixture_ serves only the form and is
    // replaced whenever the selection is read again.
    CZFLFixture* libraryFixture =
        theApp()->currentShow()->GetZFLFixture(library_->currentFixturePath(), library_->currentMode());
    if (!libraryFixture) return;

    // The file may have got more channels since the form was filled.
    const int room = countRoom(*theApp()->currentShow(), first, libraryFixture->GetNbChannel());
    const int count = qMin(wanted, room);
    // Nothing fits any more, so the form is out of date and is filled again instead of pushing an
    // empty command.
    if (count == 0) {
        OnCurrentTreeItemChanged();
        return;
    }
    theApp()->undoStack()->push(new AddFixtureCommand(libraryFixture, first, number, count));
    // Moves on past the numbers just given: 3 fixtures from number 5 on leave 8 for the next.
    number_->setValue(number + count);
}

// --- Universes ---

void QViewSetup::OnTabUniversChanged(int tab)
{
    // Choosing the tab behind the universes adds one. Its index is also the index of the new
    // universe, as tabs and universes both count from 0.
    if (universes_->isAddTab(tab)) {
        theApp()->undoStack()->push(new AddUniversCommand(tab));
    } else {
        showUniverse(tab);
        tools_->followUniverse();
    }
}

void QViewSetup::OnTabUniversRemoved(int tab)
{
    theApp()->undoStack()->push(new DeleteUniversCommand(tab));
}

// --- The patch ---

void QViewSetup::OnPatchFixtureAdded(CZFLFixture* libraryFixture, CDmxAddr address)
{
    theApp()->undoStack()->push(new AddFixtureCommand(libraryFixture, address, number_->value(), 1));
}

void QViewSetup::OnPatchSelectionChanged(CORVFixture* fixture)
{
    // Without a fixture the DIP switch keeps the last address; only the tools follow.
    if (fixture) {
        dipSwitch_->setAddress(fixture->GetAddress().GetAddress());
        emit fixtureChosen(fixture->GetAddress());
    }
    tools_->followSelection();
}

void QViewSetup::OnPatchListSelectionChanged(const QModelIndex& current)
{
    // The list ends in the same handler as the grid, so a row chosen there also sets the DIP
    // switch and emits fixtureChosen.
    OnPatchSelectionChanged(current.isValid() ? QFixtureTreeModel::itemAt(current).fixture : nullptr);
}

void QViewSetup::OnFixtureItemChanged(const QModelIndex& index)
{
    {
        // The locker covers only the write into the show. It is gone before the list reads the
        // cell back and the main window refreshes.
        const QORVTimerLocker locker("QViewSetup::OnFixtureItemChanged ");
        takeEntry(index);
    }
    list_->fixtures()->readBack(index);
    announceEdit();
}

void QViewSetup::OnViewPatchChanged(int page)
{
    pages_->setCurrentIndex(page);
    if (page != ListPage) return;
    // Fixtures may have got new names on the grid.
    list_->setUniverse(universes_->currentIndex());
    // Cleared before the tools are disabled: a change of selection runs followSelection, which
    // could enable Paste again.
    grid_->clearSelection();
    tools_->disable();
}
