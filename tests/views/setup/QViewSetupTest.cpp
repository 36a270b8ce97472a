/*
 * Drives the view for patching fixtures the way a user does, with mouse, key, wheel and drag
 * events, its form and its tools, and reads the result from the show. The base fixture puts a
 * fresh show into the shared application object, so grid, universe tabs, library tree and list
 * work on one show and one undo stack. A test typically patches through the form, acts on one of
 * these widgets and compares where the fixtures start. The import tests add a temporary library in
 * the current folder. Handlers for dialogs have to be registered before the action that opens
 * them.
 */
#include "views/setup/QViewSetup.h"

#include "Core/library/CZFLFixture.h"
#include "editor/formats/LibraryFile.h"
#include "editor/model/CLibZFL.h"
#include "support/ARACrypt.h"
#include "tests/support/dialogs/DialogUser.h"
#include "tests/views/ViewWindow.h"
#include "widgets/patch/QControlFixtureList.h"
#include "widgets/patch/QControlPatch.h"
#include "widgets/patch/QControlPatchList.h"
#include "widgets/patch/QFixtureTreeModel.h"
#include "widgets/patch/QTabBarPatch.h"

#include <QAction>
#include <QComboBox>
#include <QDir>
#include <QDragEnterEvent>
#include <QInputDialog>
#include <QLabel>
#include <QMimeData>
#include <QPushButton>
#include <QTemporaryDir>
#include <QTest>
#include <QUndoStack>
#include <QWheelEvent>
#include <gtest/gtest.h>

namespace {

// The middle of an address's cell on the grid.
QPoint cell(int address)
{
    // Addresses count from 1, 32 cells of 25 pixels to a row: address 33 is the first of the
    // second row, at (12, 37).
    return {(address - 1) % 32 * 25 + 12, (address - 1) / 32 * 25 + 12};
}

class QViewSetupTest : public testing::Test, protected DialogUser
{
protected:
    QViewSetupTest() : window(SetupTab)
    {
        // Set before newShow(), so that an update caused by the new show can already reach the
        // view.
        window.onUpdate = [this] { view.OnUpdate(); };
        view.resize(1280, 600);
        view.show();
        newShow();
    }

    void newShow()
    {
        // The old show goes away here, so references and fixture pointers taken from show()
        // earlier must not be used afterwards.
        theApp()->replaceShow(std::make_unique<CORVShow>());
        theApp()->refreshAll();
    }
    CORVShow& show() const { return *theApp()->currentShow(); }
    void undo() const { theApp()->undoStack()->undo(); }
    void showList() const
    {
        // Choosing an item in code does not emit activated, so the signal is sent by hand. Boxes
        // without the entry give -1 and are skipped.
        for (QComboBox* box : view.findChildren<QComboBox*>())
            if (const int page = box->findText("List view"); page >= 0) emit box->activated(page);
    }

    // Where fixtures start, in the order of their addresses, as "address/universe".
    std::string patch() const
    {
        std::vector<CDmxAddr> starts;
        for (const CORVFixture* fixture : show().GetFixtures())
            starts.push_back(fixture->GetAddress());
        // The universe counts before the address, so 510/1 comes ahead of 98/2.
        std::sort(starts.begin(), starts.end());
        QStringList places;
        for (const CDmxAddr& start : starts)
            places << QString("%1/%2").arg(start.GetAddress()).arg(start.GetUniverse());
        return places.join(' ').toStdString();
    }
    // In the order in which the show holds its fixtures, which need not be the order of patching.
    std::string names() const
    {
        QStringList names;
        for (const CORVFixture* fixture : show().GetFixtures())
            names << fixture->GetName();
        return names.join(' ').toStdString();
    }

    // Makes a fixture of the library current.
    void chooseType(const QString& name)
    {
        const QAbstractItemModel& model = *library.model();
        // The search stops at the first hit, so a size of 1 means found, not unique. It goes
        // through all levels of the tree.
        const QModelIndexList found = model.match(model.index(0, 0), Qt::DisplayRole, name, 1,
                                                  Qt::MatchExactly | Qt::MatchRecursive | Qt::MatchWrap);
        // A failed ASSERT leaves only this helper; the test that called it goes on with the old
        // choice.
        ASSERT_EQ(found.size(), 1) << name.toStdString();
        library.setCurrentIndex(found.first());
    }
    // The box of the form behind a label.
    QComboBox& box(const QString& label) const
    {
        for (const QLabel* each : view.findChildren<QLabel*>())
            if (each->text() == label) return *qobject_cast<QComboBox*>(each->buddy());
        // A reference can't be null, so a missing label ends the test with an exception.
        throw std::runtime_error("no such box");
    }
    void chooseItem(QComboBox& box, int index) const
    {
        // Both steps are needed: the first changes the box silently as far as activated is
        // concerned, the second reports it as a choice of the user.
        box.setCurrentIndex(index);
        emit box.activated(index);
    }
    // The order matters: the type decides which first channels are offered, and both decide how
    // many fixtures fit. First channels are looked up by value because taken ones leave gaps,
    // while the number is a position, so 3 fixtures are item 2.
    void patchFromForm(const QString& type, int firstChannel, int count)
    {
        chooseType(type);
        QComboBox& first = box("First DMX channel");
        chooseItem(first, first.findData(firstChannel));
        chooseItem(box("Number of fixtures"), count - 1);
        pressPatch();
    }
    void pressPatch() const
    {
        for (QPushButton* button : view.findChildren<QPushButton*>())
            if (button->text() == "Patch") QTest::mouseClick(button, Qt::LeftButton);
    }

    QAction& tool(const QString& text) const
    {
        for (QAction* action : view.findChildren<QAction*>())
            if (action->text() == text) return *action;
        throw std::runtime_error("no such tool");
    }
    void click(int address, Qt::KeyboardModifiers keys = Qt::NoModifier)
    {
        QTest::mouseClick(&grid, Qt::LeftButton, keys, cell(address));
    }

    // With the left button held.
    void moveMouse(const QPoint& point)
    {
        // Built by hand because the event must say that no button changed while the left one is
        // down.
        QMouseEvent move(QEvent::MouseMove, point, Qt::NoButton, Qt::LeftButton, Qt::NoModifier);
        QApplication::sendEvent(&grid, &move);
    }

    // What the window system does with a drag that visits the points one after the other and is dropped on the last.
    struct Station
    {
        QWidget& widget;
        QPoint point;
    };
    // Each station has to accept the entering, but it may refuse the movement. Only an accepted
    // movement at the last station leads to a drop; everywhere else the drag leaves again. The
    // events merely borrow the data, which the caller keeps until the end.
    static void drag(const QMimeData& data, const std::vector<Station>& stations)
    {
        for (const Station& station : stations) {
            QDragEnterEvent enter(station.point, Qt::MoveAction, &data, Qt::LeftButton, Qt::NoModifier);
            QApplication::sendEvent(&station.widget, &enter);
            EXPECT_TRUE(enter.isAccepted());
            QDragMoveEvent move(station.point, Qt::MoveAction, &data, Qt::LeftButton, Qt::NoModifier);
            QApplication::sendEvent(&station.widget, &move);
            // Compares addresses, not contents, so the loop has to run over references. A station
            // may then occur twice in the list.
            if (&station == &stations.back() && move.isAccepted()) {
                QDropEvent drop(station.point, Qt::MoveAction, &data, Qt::LeftButton, Qt::NoModifier);
                QApplication::sendEvent(&station.widget, &drop);
            } else {
                QDragLeaveEvent leave;
                QApplication::sendEvent(&station.widget, &leave);
            }
        }
    }
    // Takes a point rather than an address, so that a test can aim at a place where the fixture
    // would run over the end.
    void dragType(const QString& file, const QPoint& to)
    {
        CZFLFixture* type = show().GetZFLFixture(ORV::getLibraryFolder() + "Generic/" + file, 0);
        ASSERT_TRUE(type);
        const std::unique_ptr<QMimeData> data(QControlFixtureList::dragData(type));
        drag(*data, {{grid, to}});
    }
    // The press decides which channel of a fixture is held, and the selection moves by the
    // distance from there: from 5 to 7 is two addresses further. No release is sent, since the
    // drop ends the gesture.
    void dragSelection(int fromAddress, const std::vector<Station>& stations)
    {
        QTest::mousePress(&grid, Qt::LeftButton, {}, cell(fromAddress));
        const std::unique_ptr<QMimeData> data(QControlPatch::dragData());
        drag(*data, stations);
    }
    void dragSelection(int fromAddress, int toAddress) { dragSelection(fromAddress, {{grid, cell(toAddress)}}); }

    // The view is declared after the window and so is destroyed before it.
    ViewWindow window;
    QViewSetup view;
    // These references are looked up inside the view, which therefore has to be declared above
    // them.
    QControlPatch& grid = *view.findChild<QControlPatch*>();
    QTabBarPatch& universes = *view.findChild<QTabBarPatch*>();
    QControlFixtureList& library = *view.findChild<QControlFixtureList*>();
    QControlPatchList& list = *view.findChild<QControlPatchList*>();
};

TEST_F(QViewSetupTest, DropsALibraryFixtureWhereItFits)
{
    const QPoint nearTheEnd(662, 387); // address 507, but twelve channels end at 512
    // From 507 twelve channels would reach 518, so the fixture moves back to 512 - 12 + 1 = 501.
    dragType("Moving Wash Zoom.zfl2", nearTheEnd);
    EXPECT_EQ(patch(), "501/1");
    undo();
    // With 510 taken, the range 501 to 512 is no longer free and the drop must change nothing.
    patchFromForm("dimmer", 510, 1);
    dragType("Moving Wash Zoom.zfl2", nearTheEnd);
    EXPECT_EQ(patch(), "510/1");
    dragType("Moving Wash Zoom.zfl2", cell(3));
    EXPECT_EQ(patch(), "3/1 510/1");
    // The numbers run across all types. The undone fixture gave its number back, so the dimmer is
    // 1 and the later one 2.
    EXPECT_EQ(names(), "moving wash zoom.2 dimmer.1");
}

TEST_F(QViewSetupTest, DragsTheSelectionWithinTheUniverse)
{
    patchFromForm("led par rgb", 1, 3);
    patchFromForm("dimmer", 100, 1);
    // The pars cover 1-3, 4-6 and 7-9. The first two are selected now.
    click(4);
    click(1, Qt::ControlModifier);
    // Two further would put the second par on 6-8, which touches the third one.
    dragSelection(5, 7);
    EXPECT_EQ(patch(), "1/1 4/1 7/1 100/1") << "the third par is in the way";
    // The distance is 94, so the second par would need 98-100.
    dragSelection(5, 99);
    EXPECT_EQ(patch(), "1/1 4/1 7/1 100/1") << "the dimmer is in the way";
    // The distance of 507 is cut to 506, where the second par covers 510-512. The first keeps its
    // distance of three.
    dragSelection(5, 512);
    EXPECT_EQ(patch(), "7/1 100/1 507/1 510/1") << "as far as the last one goes";
    undo();
    EXPECT_EQ(patch(), "1/1 4/1 7/1 100/1");
    click(7);
    // The par goes from 7-9 to 8-10. Its own old channels must not count as taken.
    dragSelection(8, 9);
    EXPECT_EQ(patch(), "1/1 4/1 8/1 100/1") << "onto its own channels";
    const int edits = theApp()->undoStack()->count();
    // A drag that ends where it began must not leave an empty step on the undo stack.
    dragSelection(8, {{grid, cell(20)}, {grid, cell(8)}});
    EXPECT_EQ(theApp()->undoStack()->count(), edits) << "and back again";

    // Sent by hand because drag() expects every station to accept the entering.
    QMimeData foreign;
    foreign.setData("Fixture", QByteArray());
    QDragEnterEvent enter(cell(20), Qt::MoveAction, &foreign, Qt::LeftButton, Qt::NoModifier);
    QApplication::sendEvent(&grid, &enter);
    EXPECT_FALSE(enter.isAccepted()) << "the selection of another program";
}

TEST_F(QViewSetupTest, CarriesFixturesToAnotherUniverse)
{
    patchFromForm("led par rgb", 1, 2);
    // The show has one universe, so the second tab is the one that adds another. Choosing it
    // creates universe 2.
    universes.setCurrentIndex(1);
    ASSERT_EQ(show().GetNbUnivers(), 2);
    universes.setCurrentIndex(0);
    const auto tab = [this](int index) { return Station{universes, universes.tabRect(index).center()}; };
    // Staying over tab 1 switches the grid to universe 2. Tab 2 is now the adding one, and a drag
    // across it must not create a third universe. The fixture is held at its first channel and
    // therefore starts at 11.
    dragSelection(4, {tab(1), tab(2), {grid, cell(11)}});
    EXPECT_EQ(patch(), "1/1 11/2");
    EXPECT_EQ(show().GetNbUnivers(), 2);
    undo();
    EXPECT_EQ(patch(), "1/1 4/1");
}

TEST_F(QViewSetupTest, ATremblingHandDragsNothing)
{
    patchFromForm("led par rgb", 1, 1);
    const int edits = theApp()->undoStack()->count();
    QTest::mousePress(&grid, Qt::LeftButton, {}, cell(2));
    moveMouse(cell(2) + QPoint(1, 1)); // a drag would not return before the release
    QTest::mouseRelease(&grid, Qt::LeftButton, {}, cell(2) + QPoint(1, 1));
    // So small a movement still counts as a click, which selects the par.
    EXPECT_EQ(grid.selectedFixtures().size(), 1);
    EXPECT_EQ(theApp()->undoStack()->count(), edits);
}

// Shows from elsewhere have such fixtures.
TEST_F(QViewSetupTest, ShowsAFixtureInBothUniversesThatItReachesInto)
{
    // Creates universe 2 and keeps it in sight, so the clicks below mean its addresses.
    universes.setCurrentIndex(1);
    CZFLFixture* type = show().GetZFLFixture(ORV::getLibraryFolder() + "Generic/Moving Wash Zoom.zfl2", 0);
    const auto fixture = std::make_shared<CORVFixture>(type);
    // Twelve channels from 510 fill 510-512 of universe 1 and 1-9 of universe 2. The form offers
    // no such start, so the fixture is inserted directly.
    fixture->SetAddress({510, 1});
    ASSERT_TRUE(show().InsertFixture(fixture.get()));
    list.setUniverse(1);
    // One row for the fixture and one for each of the 503 addresses behind it. The universe is
    // counted from 0 here.
    EXPECT_EQ(list.model()->rowCount(), 1 + 512 - 9) << "the free addresses behind it are listed";
    EXPECT_EQ(list.model()->index(1, 0).data(), 10);

    const QImage picture = grid.grab().toImage();
    // Ten pixels below the middle is still inside the cell. Address 9 is the last one taken and 10
    // is free, so their colours differ.
    EXPECT_NE(picture.pixelColor(cell(9) + QPoint(0, 10)), picture.pixelColor(cell(10) + QPoint(0, 10)));
    patchFromForm("dimmer", 98, 1);
    // Address 3 of universe 2 is the sixth channel of the fixture. Moving it by 99 gives 510 + 99
    // - 512 = 97, and 97-108 would cover the dimmer at 98.
    dragSelection(3, 102);
    EXPECT_EQ(patch(), "510/1 98/2") << "the dimmer is in the way";
    // By 117 the start becomes 510 + 117 - 512 = 115, so the whole fixture now lies in universe 2.
    dragSelection(3, 120);
    EXPECT_EQ(patch(), "98/2 115/2");
    undo();
    EXPECT_EQ(patch(), "510/1 98/2");
}

TEST_F(QViewSetupTest, SelectsInOneUniverseOnly)
{
    patchFromForm("led par rgb", 1, 1);
    universes.setCurrentIndex(1);
    patchFromForm("led par rgb", 1, 2);
    universes.setCurrentIndex(0);
    click(1);
    universes.setCurrentIndex(1);
    // Control adds to a selection, but the par selected in universe 1 must not stay in it.
    click(4, Qt::ControlModifier);
    EXPECT_EQ(grid.selectedFixtures(), QList<CORVFixture*>{show().GetFixtureByIndex(2)});
    // The result follows the order of the show, not that of the clicks.
    click(1, Qt::ControlModifier);
    EXPECT_EQ(grid.selectedFixtures(), QList<CORVFixture*>({show().GetFixtureByIndex(1), show().GetFixtureByIndex(2)}));
}

TEST_F(QViewSetupTest, TheToolsActOnWhatIsInSight)
{
    patchFromForm("led par rgb", 1, 2);
    // Going there and back leaves the show with two universes.
    universes.setCurrentIndex(1);
    universes.setCurrentIndex(0);
    click(4);
    universes.setCurrentIndex(1);
    // The par at 4 is selected in universe 1 only, so none of these tools has anything to act on
    // here.
    for (const char* name : {"Copy", "Duplicate", "Rename", "Delete"})
        EXPECT_FALSE(tool(name).isEnabled()) << name;
    // The tools count colours from 1 and the show from 0, hence the 7.
    tool("Color 8").trigger();
    EXPECT_NE(show().GetFixtureByIndex(1)->GetColor(), 7);

    universes.setCurrentIndex(0);
    tool("Delete").trigger();
    EXPECT_EQ(patch(), "1/1") << "it is still selected there";
}

TEST_F(QViewSetupTest, TheRubberBandTakesWhatHasACellInIt)
{
    patchFromForm("moving wash zoom", 1, 4); // the third goes on in the second row
    // The band runs from the end of the third row up to address 34 in the second. It meets
    // channels 34-36 of the third fixture and all of the fourth, 37-48, while the first two lie in
    // the row above.
    QTest::mousePress(&grid, Qt::LeftButton, {}, cell(96));
    moveMouse(cell(34) - QPoint(3, 3));
    // Without a point the release comes in the middle of the grid, not where the band was left.
    QTest::mouseRelease(&grid, Qt::LeftButton);
    EXPECT_EQ(grid.selectedFixtures(), QList<CORVFixture*>({show().GetFixtureByIndex(2), show().GetFixtureByIndex(3)}));
}

TEST_F(QViewSetupTest, ASecondButtonChangesNothingAboutTheRubberBand)
{
    patchFromForm("dimmer", 1, 3);
    // The second argument holds the buttons that are down after the event: both for the press,
    // only the left one for the release.
    const auto rightButton = [this](QEvent::Type type, Qt::MouseButtons held) {
        QMouseEvent event(type, cell(2), Qt::RightButton, held, Qt::NoModifier);
        QApplication::sendEvent(&grid, &event);
    };
    QTest::mousePress(&grid, Qt::LeftButton, {}, cell(33));
    moveMouse(cell(2));
    rightButton(QEvent::MouseButtonPress, Qt::LeftButton | Qt::RightButton);
    rightButton(QEvent::MouseButtonRelease, Qt::LeftButton);
    // The band already covers dimmers 1 and 2. They must not be selected before the left button is
    // released.
    ASSERT_TRUE(grid.selectedFixtures().isEmpty()) << "the next movement would drag it";
    // The band from 33 now also reaches 3, which shows that it went on as if nothing had happened.
    moveMouse(cell(3) - QPoint(0, 3));
    QTest::mouseRelease(&grid, Qt::LeftButton);
    EXPECT_EQ(grid.selectedFixtures().size(), 3);
}

TEST_F(QViewSetupTest, TheFormOffersWhatFits)
{
    universes.setCurrentIndex(1);
    universes.setCurrentIndex(0);
    chooseType("moving spot");
    QComboBox& first = box("First DMX channel");
    // The spot has 16 channels, so its last start is 512 - 16 + 1 = 497.
    EXPECT_EQ(first.count(), 497);
    chooseItem(first, first.findData(497));
    QComboBox& count = box("Number of fixtures");
    // One spot fits behind 497 and 512 / 16 = 32 more in universe 2, since the number may go on
    // into the next universe.
    EXPECT_EQ(count.count(), 33);
    chooseItem(count, 1);
    chooseItem(first, 0);
    EXPECT_EQ(count.currentText(), "2") << "as chosen before";

    patchFromForm("moving wash zoom", 1, 4);
    EXPECT_EQ(names(), "moving wash zoom.1 moving wash zoom.2 moving wash zoom.3 moving wash zoom.4");
    QStringList addresses;
    for (int row = 0; row < 5; ++row)
        addresses << list.model()->index(row, 0).data().toString();
    // Four times twelve channels take 1-48. A free address has a row and a plain number of its
    // own.
    EXPECT_EQ(addresses, QStringList({"001 - 012", "013 - 024", "025 - 036", "037 - 048", "49"}));
    EXPECT_EQ(box("First DMX channel").currentData(), 49);

    // The first entry of the tree is no fixture, so the form has nothing to offer.
    library.setCurrentIndex(library.model()->index(0, 0));
    EXPECT_FALSE(box("First DMX channel").isEnabled());
}

// On the way to 10 the user passes 1, where the dimmer at 3 leaves room for two only. The form
// shows 2 there but has to remember the 8 and return to it.
TEST_F(QViewSetupTest, TheNumberStaysWhileAFirstChannelIsTyped)
{
    patchFromForm("dimmer", 3, 1);
    QComboBox& first = box("First DMX channel");
    QComboBox& count = box("Number of fixtures");
    chooseItem(first, first.findData(300));
    chooseItem(count, 7);
    for (const int typed : {1, 10}) {
        chooseItem(first, first.findData(typed));
        EXPECT_EQ(count.currentData(), typed == 1 ? 2 : 8);
    }
}

TEST_F(QViewSetupTest, AddsAndRemovesUniverses)
{
    EXPECT_EQ(universes.count(), 2);
    // One notch down would normally take a tab bar to the next tab, and here that is the adding
    // one.
    QWheelEvent wheel(QPointF(5, 5), universes.mapToGlobal(QPoint(5, 5)), {}, {0, -120}, {}, {}, Qt::NoScrollPhase,
                      false);
    QApplication::sendEvent(&universes, &wheel);
    EXPECT_EQ(show().GetNbUnivers(), 1) << "the wheel adds none";

    // Ends by itself because the adding tab vanishes at ten universes.
    while (universes.isAddTab(universes.count() - 1))
        QTest::mouseClick(&universes, Qt::LeftButton, {}, universes.tabRect(universes.count() - 1).center());
    EXPECT_EQ(show().GetNbUnivers(), 10);
    EXPECT_EQ(universes.currentIndex(), 9);
    patchFromForm("dimmer", 5, 1);
    EXPECT_EQ(patch(), "5/10");

    EXPECT_FALSE(universes.tabButton(0, QTabBar::RightSide));
    // Removing universe 2 moves the later ones down by one, the dimmer with them. The first tab
    // has no button for this.
    QTest::mouseClick(universes.tabButton(1, QTabBar::RightSide), Qt::LeftButton);
    EXPECT_EQ(patch(), "5/9");
    EXPECT_EQ(universes.count(), 10) << "nine and the one that adds another";
    undo();
    EXPECT_EQ(patch(), "5/10");
}

TEST_F(QViewSetupTest, CopiesOutliveTheirModel)
{
    patchFromForm("led par rgb", 1, 2);
    click(4);
    tool("Copy").trigger();
    // Deletes the model, so the paste below can't rely on the fixture still being in the show.
    tool("Delete").trigger();
    EXPECT_EQ(patch(), "1/1");
    EXPECT_TRUE(tool("Paste").isEnabled());
    tool("Paste").trigger();
    EXPECT_EQ(patch(), "1/1 4/1");
    // The deleted par was number 2, and its number is not given out again.
    EXPECT_EQ(names(), "led par rgb.1 led par rgb.3");

    click(1);
    // The selection holds pointers to fixtures of the old show and has to be emptied with it. What
    // was copied doesn't pass over either.
    newShow();
    EXPECT_TRUE(grid.selectedFixtures().isEmpty());
    EXPECT_FALSE(tool("Paste").isEnabled());
}

TEST_F(QViewSetupTest, DuplicatesBehindTheLastSelected)
{
    patchFromForm("led par rgb", 1, 2);
    click(1);
    // Both answers are prepared first, because trigger() returns only after the dialogs are
    // closed.
    expectDialog<QInputDialog>([](QInputDialog& dialog) { dialog.accept(); });
    expectMessage(QMessageBox::Ok);
    tool("Duplicate").trigger();
    EXPECT_EQ(patch(), "1/1 4/1") << "the second par is in the way";

    click(4);
    expectDialog<QInputDialog>([](QInputDialog& dialog) {
        // The par ends at 6, which leaves 506 addresses and room for 168 more of three channels.
        EXPECT_EQ(dialog.intMaximum(), (512 - 6) / 3);
        dialog.setIntValue(2);
        dialog.accept();
    });
    tool("Duplicate").trigger();
    EXPECT_EQ(patch(), "1/1 4/1 7/1 10/1");
    patchFromForm("dimmer", 20, 1);
    // The refused attempt has used up no number.
    EXPECT_EQ(names(), "led par rgb.1 led par rgb.2 led par rgb.3 led par rgb.4 dimmer.5");
}

TEST_F(QViewSetupTest, NamesAndColoursMarkTheShowModified)
{
    patchFromForm("led par rgb", 1, 3);
    // Selected from back to front, yet the new names count in the order of the show.
    click(7);
    click(4, Qt::ControlModifier);
    window.modified = false;
    expectDialog<QInputDialog>([](QInputDialog& dialog) {
        dialog.setTextValue("Wash");
        dialog.accept();
    });
    tool("Rename").trigger();
    EXPECT_EQ(names(), "led par rgb.1 Wash.1 Wash.2");
    EXPECT_TRUE(window.modified);

    window.modified = false;
    // Accepted without any text, which must neither rename nor mark the show modified.
    expectDialog<QInputDialog>([](QInputDialog& dialog) { dialog.accept(); });
    tool("Rename").trigger();
    EXPECT_EQ(names(), "led par rgb.1 Wash.1 Wash.2") << "without an entry they keep their names";
    EXPECT_FALSE(window.modified);

    tool("Color 8").trigger();
    EXPECT_EQ(show().GetFixtureByIndex(1)->GetColor(), 7);
    EXPECT_EQ(show().GetFixtureByIndex(0)->GetColor(), 1);
    EXPECT_TRUE(window.modified);
    window.modified = false;
    click(4);
    // Setting the colour a second time is no change.
    tool("Color 8").trigger();
    EXPECT_FALSE(window.modified) << "it has that colour";
}

TEST_F(QViewSetupTest, EditsInTheListReachTheShow)
{
    patchFromForm("moving spot", 3, 1);
    const CORVFixture& spot = *show().GetFixtureByIndex(0);
    const CPatchChannel& free = *show().GetPatchChannel(CDmxAddr(2, 1));
    const CPatchChannel& dimmer = *show().GetPatchChannel(CDmxAddr(7, 1));
    QAbstractItemModel& model = *list.model();
    // Writes a value and then writes back what the model reports for the same cell. The first must
    // mark the show modified, the second must not. Check states arrive as integers and texts as
    // strings, which selects the role.
    const auto edit = [&](int row, int column, const QVariant& value, const QModelIndex& parent = {}) {
        window.modified = false;
        const QModelIndex index = model.index(row, column, parent);
        const int role = value.type() == QVariant::Int ? Qt::CheckStateRole : Qt::EditRole;
        model.setData(index, value, role);
        EXPECT_TRUE(window.modified) << column;
        window.modified = false;
        model.setData(index, index.data(role), role);
        EXPECT_FALSE(window.modified) << "an editor was left without a change of column " << column;
        return index.data().toString();
    };
    using Model = QFixtureTreeModel;
    // A plain index, reused by the edits below, so they must not rebuild the rows. Rows 0 and 1
    // are the free addresses 1 and 2.
    const QModelIndex spotRow = model.index(2, 0);

    // A channel has a single key, so only the first letter stays. The shortcut of a whole fixture,
    // further down, keeps both.
    EXPECT_EQ(edit(1, Model::Shortcut, "xy"), "x");
    EXPECT_EQ(free.keyShortcut.keyText(), "x");
    EXPECT_EQ(edit(1, Model::Shortcut, ""), "");
    EXPECT_TRUE(free.keyShortcut.isNull());
    EXPECT_EQ(edit(2, Model::Shortcut, "xy"), "xy");
    EXPECT_EQ(spot.GetShortcut(), "xy");
    // The fifth child of a spot that starts at 3 is address 7.
    EXPECT_EQ(edit(4, Model::Shortcut, "d", spotRow), "d");
    EXPECT_EQ(dimmer.keyShortcut.keyText(), "d");

    // Turns around whatever the type brings along, so the test holds for either setting.
    const bool fade = dimmer.IsFade();
    edit(4, Model::Fade, fade ? Qt::Unchecked : Qt::Checked, spotRow);
    EXPECT_NE(dimmer.IsFade(), fade);
    const bool intensity = dimmer.IsIntensity();
    edit(4, Model::Dimmer, intensity ? Qt::Unchecked : Qt::Checked, spotRow);
    EXPECT_NE(dimmer.IsIntensity(), intensity);
    edit(2, Model::InvertPan, Qt::Checked);
    EXPECT_TRUE(spot.IsInvertPan() && !spot.IsInvertTilt() && !spot.IsSwapPanTilt());
    edit(2, Model::InvertTilt, Qt::Checked);
    edit(2, Model::SwapPanTilt, Qt::Checked);
    // Taking one of the three options back must leave the other two alone.
    edit(2, Model::InvertPan, Qt::Unchecked);
    EXPECT_TRUE(!spot.IsInvertPan() && spot.IsInvertTilt() && spot.IsSwapPanTilt());
}

TEST_F(QViewSetupTest, AnotherUniverseEndsTheEditingInTheList)
{
    show().SetNbUnivers(2);
    theApp()->refreshAll();
    CPatchChannel* channel = show().GetPatchChannel(0);
    // Leaves the editor open without confirming, so that whatever happens next has to save the
    // text.
    const auto type = [&](const char* text) {
        universes.setCurrentIndex(0);
        const QModelIndex cell = list.model()->index(0, QFixtureTreeModel::Shortcut);
        list.setCurrentIndex(cell);
        list.edit(cell);
        QTest::keyClicks(list.indexWidget(cell), text);
    };
    type("k");
    universes.setCurrentIndex(1);
    EXPECT_EQ(channel->keyShortcut.keyText(), "k");
    type("m");
    // The text has to reach the channel before its universe is removed. Otherwise the undo would
    // bring back the k.
    emit universes.tabCloseRequested(0);
    undo();
    // Asked for again, because removal and undo may have replaced the channel.
    EXPECT_EQ(show().GetPatchChannel(0)->keyShortcut.keyText(), "m");
}

TEST_F(QViewSetupTest, TheListChoosesOnlyWhatTheUserChooses)
{
    patchFromForm("moving spot", 1, 3);
    showList();
    // Keys go to the widget with the focus, and there is none until the window is active.
    ASSERT_TRUE(QTest::qWaitForWindowActive(&view));
    const QModelIndex cell = list.model()->index(1, QFixtureTreeModel::Shortcut);
    list.setFocus();
    list.setCurrentIndex(cell);
    list.edit(cell);
    QTest::keyClicks(QApplication::focusWidget(), "k");
    // In a Qt item view Tab normally opens the editor of the next cell. Here it only saves and
    // closes.
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Tab);
    EXPECT_EQ(show().GetFixtureByIndex(1)->GetShortcut(), "k");
    EXPECT_EQ(QApplication::focusWidget(), &list) << "no other cell is open";
    EXPECT_EQ(list.currentIndex(), cell);

    undo();
    library.setFocus();
    // An item view without a current cell picks one when it gets the focus. The list must not, as
    // nobody has chosen it.
    list.setFocus();
    EXPECT_FALSE(list.currentIndex().isValid());
}

TEST_F(QViewSetupTest, FollowsTheShowWhileHidden)
{
    patchFromForm("dimmer", 5, 1);
    click(5);
    view.hide();
    undo();
    // The selected dimmer is gone from the show, so the grid must drop it even though it is out of
    // sight.
    EXPECT_TRUE(grid.selectedFixtures().isEmpty());
    // A hidden list has no rows, not even for free addresses. They come back once the view is
    // shown and refreshed.
    EXPECT_EQ(list.model()->rowCount(), 0);
    show().SetNbUnivers(3);
    view.show();
    view.refreshPatch();
    // Three universes and the tab that adds another.
    EXPECT_EQ(universes.count(), 4);
    EXPECT_EQ(list.model()->index(4, 0).data(), 5);
}

// With a library in the current folder, which is where the program looks first.
class ImportTest : public QViewSetupTest
{
protected:
    // Runs before the members are destroyed, so the temporary folder is no longer the current one
    // when it is removed.
    ~ImportTest() override { QDir::setCurrent(before); }

    void import(const QString& path)
    {
        // Registered first, since the file dialog is answered while trigger() is still running.
        expectFileDialog(path);
        tool("Import").trigger();
    }
    QStringList imported() const { return QDir("Zephora/_Imported").entryList(QDir::Files); }
    // A file outside the library.
    QString write(const QString& name, const QByteArray& content) const
    {
        QFile file(folder.filePath(name));
        EXPECT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(content);
        // The file is closed on return, so whoever gets the path reads the whole content.
        return file.fileName();
    }
    QByteArray lamp(const QString& name = "Dimmer.zfl2") const
    {
        QFile file(shipped + name);
        EXPECT_TRUE(file.open(QIODevice::ReadOnly));
        return file.readAll();
    }

    const QString before = QDir::currentPath();
    // Has to be read before the current folder changes, because afterwards the library in the
    // temporary folder would be found.
    const QString shipped = ORV::getLibraryFolder() + "Generic/";
    const QTemporaryDir folder;
    // The initialiser does the work and must come last: it needs the folder and changes what the
    // members above would find. The base class has already built its view by then.
    const bool prepared = QDir(folder.path()).mkpath("Zephora") && QDir::setCurrent(folder.path());
};

TEST_F(ImportTest, TheFormFollowsAFileThatWasEdited)
{
    import(shipped + "Dimmer.zfl2");
    chooseType("dimmer");
    EXPECT_EQ(box("Number of fixtures").count(), 512);
    QComboBox& first = box("First DMX channel");
    chooseItem(first, first.findData(101));
    chooseItem(box("Number of fixtures"), 3);

    // The user corrects the lamp in the library editor and returns.
    int hour = 0;
    // Replaces the imported file and pretends that the user comes back to the program. The old
    // file is removed because QFile::copy does not overwrite, and each edit is dated an hour later
    // than the last, so that it counts as newer.
    const auto edit = [&](const QString& source) {
        const QString edited = "Zephora/_Imported/Dimmer.zfl2";
        QFile::remove(edited);
        QFile::copy(shipped + source, edited);
        QFile file(edited);
        ASSERT_TRUE(file.open(QIODevice::ReadWrite));
        file.setFileTime(QDateTime::currentDateTime().addSecs(++hour * 3600), QFileDevice::FileModificationTime);
        emit qApp->applicationStateChanged(Qt::ApplicationActive);
    };
    edit("Moving Spot.zfl2");
    const QModelIndex lamp = library.currentIndex();
    ASSERT_EQ(library.model()->rowCount(lamp), 2);
    // The new content has other channels and two modes, but the address and the number of fixtures
    // stay as chosen.
    EXPECT_EQ(first.currentData(), 101);
    EXPECT_EQ(box("Number of fixtures").currentData(), 4);

    library.setCurrentIndex(library.model()->index(1, 0, lamp));
    edit("Dimmer.zfl2");
    EXPECT_FALSE(first.isEnabled()) << "the chosen mode is gone";
    pressPatch();
    EXPECT_EQ(patch(), "");
}

TEST_F(ImportTest, NoOtherModeIsChosenInPlaceOfADeletedOne)
{
    import(shipped + "Moving Spot.zfl2");
    // Persistent, because the tree below it changes with each round.
    const QPersistentModelIndex lamp = library.currentIndex();
    const QString path = library.currentFixturePath();
    int hour = 0;
    const auto makeNewer = [&] {
        QFile file(path);
        ASSERT_TRUE(file.open(QIODevice::ReadWrite));
        file.setFileTime(QDateTime::currentDateTime().addSecs(++hour * 3600), QFileDevice::FileModificationTime);
    };
    // Each mode is tried twice: with the program noticing the change on its return, and with only
    // the press on Patch to discover it.
    for (const auto& [chosen, isNoticed] : {std::pair(0, true), {1, true}, {0, false}, {1, false}}) {
        QFile::remove(path);
        ASSERT_TRUE(QFile::copy(shipped + "Moving Spot.zfl2", path));
        makeNewer();
        library.setCurrentIndex({});
        library.setCurrentIndex(lamp);
        library.setCurrentIndex(library.model()->index(chosen, 0, lamp));
        ASSERT_EQ(library.currentMode(), chosen);
        QComboBox& first = box("First DMX channel");
        chooseItem(first, first.findData(101));
        chooseItem(box("Number of fixtures"), 1);

        zephora::CLibZFL type;
        ASSERT_TRUE(zephora::loadZfl2File(type, path));
        // The second mode moves up to position 0. Going by position alone would take it for the
        // deleted first mode, or lose it when it was the chosen one.
        type.modes.erase(type.modes.begin());
        ASSERT_TRUE(zephora::saveZfl2File(type, path));
        makeNewer();
        if (isNoticed) emit qApp->applicationStateChanged(Qt::ApplicationActive);
        pressPatch();
        EXPECT_EQ(library.currentFixturePath().isNull(), chosen == 0)
            << "the first mode is gone, the second one is not";
        // The second mode has nine channels, so the second fixture starts at 110.
        EXPECT_EQ(patch(), chosen == 0 ? "" : "101/1 110/1") << isNoticed;
        undo();
    }
}

// Both versions of the lamp stay in the show, also in its file.
TEST_F(ImportTest, WhatIsPatchedHasTheChannelsThatTheTreeShows)
{
    const auto sizes = [](const CORVShow& show) {
        QStringList sizes;
        for (const CORVFixture* fixture : show.GetFixtures())
            sizes << QString::number(fixture->GetNbChannel());
        return sizes.join(' ').toStdString();
    };
    import(write("Lamp.zfl2", lamp("Strobe.zfl2")));
    patchFromForm("lamp", 1, 2);

    // The same name with three channels instead of two. The user agrees to replace the file.
    expectFileDialog(write("Lamp.zfl2", lamp("LED Par RGB.zfl2")));
    expectMessage(QMessageBox::Yes);
    tool("Import").trigger();
    patchFromForm("lamp", 11, 2);
    EXPECT_EQ(patch(), "1/1 3/1 11/1 14/1");
    EXPECT_EQ(sizes(show()), "2 2 3 3");
    const auto typeAt = [this](int index) { return show().GetFixtureByIndex(index)->GetZFLFixture(); };
    // Fixtures patched from the same content share one type.
    EXPECT_EQ(typeAt(2), typeAt(3));

    click(1);
    tool("Copy").trigger();
    click(100);
    tool("Paste").trigger();
    EXPECT_EQ(sizes(show()), "2 2 2 3 3") << "a copy is like its model";
    undo();
    undo();
    // The undos removed the copy and the second pair. The redo has to bring the pair back with
    // three channels each.
    theApp()->undoStack()->redo();
    EXPECT_EQ(sizes(show()), "2 2 3 3");

    QByteArray text;
    show().SaveFile(text);
    CORVShow loaded;
    ASSERT_TRUE(loaded.LoadFile(text));
    EXPECT_EQ(sizes(loaded), "2 2 3 3");
    EXPECT_FALSE(loaded.GetFixtureByIndex(0)->GetZFLFixture()->IsSame(*loaded.GetFixtureByIndex(2)->GetZFLFixture()))
        << "programs that write one list of fixtures for each type keep them apart, too";
    const QString file = QFileInfo("Zephora/_Imported/Lamp.zfl2").absoluteFilePath();
    // Of the two versions with this path, the show must offer the one that the file contains now.
    EXPECT_EQ(loaded.GetZFLFixture(file, 0), loaded.GetFixtureByIndex(2)->GetZFLFixture());

    // Back to the first one, behind the back of the form, which offers room for two.
    chooseType("lamp");
    QFile::remove(file);
    QFile::copy(shipped + "Strobe.zfl2", file);
    // The form still counts with three channels, and twice three from 507 just fits. The fixtures
    // get the two channels of the file and the type that the show already has for them.
    patchFromForm("lamp", 507, 2);
    EXPECT_EQ(typeAt(4), typeAt(0));
}

TEST_F(ImportTest, CopiesIntoTheLibrary)
{
    import(shipped + "Dimmer.zfl2");
    EXPECT_EQ(imported(), QStringList("Dimmer.zfl2"));
    chooseType("dimmer");
    EXPECT_TRUE(box("First DMX channel").isEnabled()) << "the form follows the new tree";

    // The only copy, chosen as its own source.
    import(folder.filePath("Zephora/_Imported/Dimmer.zfl2"));
    // Replacing the file by itself must not empty it or remove it first.
    EXPECT_EQ(QFileInfo("Zephora/_Imported/Dimmer.zfl2").size(), QFileInfo(shipped + "Dimmer.zfl2").size());

    QDir(folder.path()).mkpath("new");
    QFile::copy(shipped + "Strobe.zfl2", folder.filePath("new/Dimmer.zfl2"));
    // Return takes the default answer, which keeps the dimmer with one channel. Only Y brings the
    // strobe with two.
    for (const auto key : {Qt::Key_Return, Qt::Key_Y}) {
        expectFileDialog(folder.filePath("new/Dimmer.zfl2"));
        expectDialog<QMessageBox>([key](QMessageBox& question) { QTest::keyClick(&question, key); });
        tool("Import").trigger();
        EXPECT_EQ(CZFLFixture("Zephora/_Imported/Dimmer.zfl2").GetNbChannel(), key == Qt::Key_Y ? 2 : 1);
    }
    EXPECT_EQ(imported(), QStringList("Dimmer.zfl2"));
}

TEST_F(ImportTest, SaysWhyAFileCannotBeUsed)
{
    QByteArray empty = "<KWMFILE><ZFLLIBRARY><ZFLPROPERTIES/></ZFLLIBRARY></KWMFILE>";
    // With the key stream applied, the text is read as a library, so the refusal is about its
    // channels and not about damage.
    ARACrypt().ApplyKeyStream(ARACrypt::legacyKey(), empty);
    const struct
    {
        const char* name;
        QByteArray content;
        const char* reason;
    } cases[] = {{"Nothing.zfl2", {}, "damaged"},
                 {"Letter.txt", "Dear all", "no fixture library"},
                 {"Half.zfl2", lamp().left(lamp().size() / 2), "damaged"},
                 {"Empty.zfl2", empty, "no channels"}};
    for (const auto& each : cases) {
        const QString path = write(each.name, each.content);
        expectFileDialog(path);
        expectMessage(QMessageBox::Ok);
        tool("Import").trigger();
        EXPECT_TRUE(lastMessage.contains(each.name) && lastMessage.contains(each.reason)) << lastMessage.toStdString();
    }
    // A refused file must leave nothing behind. The next step also needs the place of the folder
    // to be free.
    EXPECT_EQ(imported(), QStringList());

    write("Zephora/_Imported", "a file in the place of the folder");
    expectFileDialog(write("Lamp.zfl2", lamp()));
    expectMessage(QMessageBox::Ok);
    tool("Import").trigger();
    EXPECT_TRUE(lastMessage.contains("_Imported")) << lastMessage.toStdString();
}

TEST_F(ImportTest, ShowsWhatItHasImported)
{
    import(write("Lamp 1.5K", lamp()));
    EXPECT_EQ(imported(), QStringList("Lamp 1.5K.zfl2"));
    EXPECT_EQ(library.currentIndex().data(), "lamp 1.5k");

    // The name of a file that shows can't tell from it.
    expectFileDialog(write("LAMP 1.5k.ZFL2", lamp()));
    expectMessage(QMessageBox::Yes);
    tool("Import").trigger();
    // The names differ in case only, so it is the same lamp: the user is asked, and the file keeps
    // its first name.
    EXPECT_EQ(imported(), QStringList("Lamp 1.5K.zfl2"));

    QDir("Zephora").mkdir("Maker");
    import(write("Zephora/Maker/Wash.zfl2", lamp()));
    EXPECT_EQ(imported(), QStringList("Lamp 1.5K.zfl2")) << "it is in the library";
    EXPECT_EQ(library.currentIndex().data(), "wash");
}

} // namespace
