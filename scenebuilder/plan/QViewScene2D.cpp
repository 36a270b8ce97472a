// What stands on the plan, and the selection. The mouse is in QViewScene2DMouse.cpp.
#include "scenebuilder/plan/QViewScene2D.h"

#include "Core/patch/CORVFixture.h"
#include "app/QORVGlobalIni.h"
#include "scenebuilder/plan/Arrangements.h"
#include "scenebuilder/plan/QViewItemBox.h"
#include "scenebuilder/plan/QViewItemFixture.h"
#include "scenebuilder/plan/QViewItemFixtureBeam.h"
#include "support/dialogs/Dialogs.h"

#include <QGraphicsSceneContextMenuEvent>
#include <QMenu>
#include <QPainter>
#include <QVariantAnimation>

#include <algorithm>

namespace {

using Order = QViewScene2D::Order;

constexpr int kGridSpacing = 25;
constexpr int kFadeInMSecs = 1000;

// Ties a menu entry to its settings key and its field. OnContextMenu finds the entry by its text,
// so the texts must differ.
struct Option
{
    const char* text;
    const char* key;
    bool DisplayOptions::*member;
};
constexpr Option kOptions[] = {{"show color", "View2D/showColor", &DisplayOptions::showColor},
                               {"show gobo", "View2D/showGobo", &DisplayOptions::showGobo},
                               {"show iris", "View2D/showIris", &DisplayOptions::showIris},
                               {"Anti-aliasing", "View2D/antiAliasing", &DisplayOptions::antiAliasing}};

// Compares by fixture first and then by beam, so {10, 2} comes before {11, 0}. TopmostFirst has no
// key, as sorted() handles it by reversing.
std::pair<int, int> sortKey(const QViewItemFixtureBeam* item, Order order)
{
    if (order == Order::Selection) return {item->selectionOrder(), 0};
    const CORVFixture& fixture = *item->fixture();
    return {order == Order::Address ? fixture.GetAddress().GetIndex() : fixture.GetIndex(), item->beam()->GetIndex()};
}

// A fixture takes the key of its first beam, and so needs at least one.
std::pair<int, int> sortKey(const QViewItemFixture* item, Order order)
{
    return sortKey(item->beams().constFirst(), order);
}

// The items come bottommost first.
template <class Item>
QList<Item*> sorted(QList<Item*> items, Order order)
{
    if (order == Order::TopmostFirst)
        std::reverse(items.begin(), items.end());
    else
        std::stable_sort(items.begin(), items.end(),
                         [order](const Item* a, const Item* b) { return sortKey(a, order) < sortKey(b, order); });
    return items;
}

template <class Item>
QList<Item*> selectedOf(const QList<Item*>& items)
{
    QList<Item*> selected;
    std::copy_if(items.begin(), items.end(), std::back_inserter(selected),
                 [](const Item* item) { return item->isSelected(); });
    return selected;
}

} // namespace

QViewScene2D::QViewScene2D(QObject* parent) : QGraphicsScene(parent)
{
    const QORVGlobalIni settings;
    for (const Option& option : kOptions)
        options_.*option.member = settings.value(option.key, true).toBool();
    // Qt then searches through the items in turn, and keeps no index that moving items would have
    // to update.
    setItemIndexMethod(NoIndex);
}

QViewScene2D::~QViewScene2D()
{
    // Items that go would report a change of the selection.
    blockSignals(true);
}

// --- What stands on it ---

void QViewScene2D::addFixtures(const QList<CORVFixture*>& fixtures)
{
    QList<CORVFixture*> unplaced;
    for (CORVFixture* fixture : fixtures) {
        // A position of (0, 0) stands for never placed. Fixtures that have a place go in first,
        // because the new ones are laid out from the area already in use.
        if (fixture->GetPosition().isNull()) {
            unplaced.append(fixture);
        } else {
            fixtures_.append(new QViewItemFixture(fixture));
            addItem(fixtures_.last());
        }
    }
    changeSelection([&] { placeNewFixtures(unplaced); });
}

void QViewScene2D::placeNewFixtures(const QList<CORVFixture*>& fixtures)
{
    // Taken before the new items exist, which would count as used area. If that area starts at
    // (300, 200), the corner is (200, 100) before it snaps to the grid.
    const QPointF corner = fixtures_.isEmpty() ? sceneRect().center() : usedRect().topLeft() - QPointF(100, 100);
    QList<QViewItemFixture*> items;
    QVector<QSizeF> sizes;
    for (CORVFixture* fixture : fixtures) {
        auto* item = new QViewItemFixture(fixture);
        // Has to come before spreadBeams and setAllSelected: the beams write their positions to
        // the show and take selection numbers only once they are on a plan.
        addItem(item);
        item->spreadBeams();
        item->setAllSelected(true);
        items.append(item);
        sizes.append(item->boundingRect().size());
    }
    fixtures_ += items;

    const QVector<QPointF> places = arrangeInMatrix(sizes, squareColumns(sizes.size()), snapToGrid(corner.toPoint()));
    for (int i = 0; i < items.size(); ++i) {
        items[i]->setPos(places[i]);
        // Belongs to the item, so it goes with it if the fixture is removed during the fade.
        auto* fadeIn = new QVariantAnimation(items[i]);
        fadeIn->setDuration(kFadeInMSecs);
        fadeIn->setStartValue(0.0);
        fadeIn->setEndValue(1.0);
        items[i]->setPresence(0);
        connect(fadeIn, &QVariantAnimation::valueChanged, items[i],
                [item = items[i]](const QVariant& share) { item->setPresence(share.toDouble()); });
        fadeIn->start(QAbstractAnimation::DeleteWhenStopped);
    }
}

void QViewScene2D::removeFixtures()
{
    const QSignalBlocker blocker(this);
    // The gesture and the selection lists can hold pointers to the items, so both are ended before
    // the items go. No signal tells of the lost selection.
    endGesture();
    clearSelectionLists();
    qDeleteAll(std::exchange(fixtures_, {}));
}

QList<QViewItemFixture*> QViewScene2D::fixtureItems(Order order) const
{
    return sorted(fixtures_, order);
}

QList<QViewItemFixtureBeam*> QViewScene2D::beamItems(Order order) const
{
    QList<QViewItemFixtureBeam*> beams;
    for (const QViewItemFixture* item : fixtures_)
        beams += item->beams();
    return sorted(beams, order);
}

void QViewScene2D::addBox(QViewItemBox* box)
{
    boxes_.append(box);
    addItem(box);
}

void QViewScene2D::deleteBox(QViewItemBox* box)
{
    const QSignalBlocker blocker(this);
    boxes_.removeOne(box);
    removeItem(box);
    delete box;
}

QRectF QViewScene2D::usedRect() const
{
    // Stays null on an empty plan. Uniting with a null rectangle yields the other one, so the
    // origin is not drawn in.
    QRectF rect;
    for (const QViewItemFixture* item : fixtures_)
        rect |= item->sceneBoundingRect();
    // sceneBoundingRect would take the box's pixels for plan units, hence sceneArea.
    for (const QViewItemBox* box : boxes_)
        rect |= box->sceneArea();
    return rect;
}

// Stands in for the scene's own advance, which would call each item twice, with phases 0 and 1;
// here the beams alone are called, once.
void QViewScene2D::advance()
{
    for (const QViewItemFixture* item : qAsConst(fixtures_))
        for (QViewItemFixtureBeam* beam : item->beams())
            beam->advance(1);
}

// --- The selection ---

void QViewScene2D::changeSelection(const std::function<void()>& change)
{
    {
        const QSignalBlocker blocker(this);
        change();
    }
    // Signals are on again here, and the lists are brought up to date first so that receivers read
    // the new selection.
    updateSelectionLists();
    emit selectionChanged();
}

void QViewScene2D::chooseBeams(const std::function<void()>& change)
{
    // Both lists are in selection order, so A, B turning into B, A counts as a change.
    const QList<CORVFixtureBeam*> before = selection();
    changeSelection(change);
    if (selection() != before) emit beamsChosen();
}

void QViewScene2D::clearSelectionLists()
{
    // Emits selectionChanged if something was selected, so callers that want silence block signals
    // first.
    clearSelection();
    selectedFixtures_.clear();
    selectedBeams_.clear();
    selectionCounter_ = 1;
}

void QViewScene2D::updateSelectionLists()
{
    selectedFixtures_ = selectedOf(fixtures_);
    selectedBeams_ = selectedOf(beamItems());
    // Numbering starts again once nothing is selected; until then it goes on rising, even if beams
    // are dropped in between.
    if (selectedBeams_.isEmpty()) selectionCounter_ = 1;
}

void QViewScene2D::selectBeams(const QList<CORVFixtureBeam*>& beams)
{
    const QSignalBlocker blocker(this);
    clearSelectionLists();
    QHash<const CORVFixtureBeam*, QViewItemFixtureBeam*> items;
    for (QViewItemFixtureBeam* item : beamItems())
        items.insert(item->beam(), item);
    // The given pointers serve as keys and are not followed, so a beam that is gone is simply
    // passed over. A beam listed twice keeps its first number.
    for (const CORVFixtureBeam* beam : beams)
        if (QViewItemFixtureBeam* item = items.value(beam)) item->setSelected(true);
    updateSelectionLists();
}

void QViewScene2D::setCategory(const CZFLFixture* type)
{
    // Undoes an earlier type first, as Qt does not select disabled items.
    for (QViewItemFixture* item : qAsConst(fixtures_))
        item->setEnabled(true);
    if (!type) return;
    changeSelection([this, type] {
        for (QViewItemFixture* item : qAsConst(fixtures_)) {
            if (item->fixture()->GetZFLFixture() == type) continue;
            item->setAllSelected(false);
            item->setEnabled(false);
        }
        // The lists must be current already to tell whether a beam of this type is still selected.
        // If none is, the loop selects them by address, so the numbers follow the addresses.
        updateSelectionLists();
        if (!selectedBeams_.isEmpty()) return;
        for (QViewItemFixtureBeam* item : beamItems(Order::Address))
            item->setSelected(true);
    });
}

QList<QViewItemFixture*> QViewScene2D::selectedFixtures(Order order) const
{
    return sorted(selectedFixtures_, order);
}

QList<QViewItemFixtureBeam*> QViewScene2D::selectedBeams(Order order) const
{
    return sorted(selectedBeams_, order);
}

QList<CORVFixtureBeam*> QViewScene2D::selection() const
{
    QList<CORVFixtureBeam*> beams;
    for (const QViewItemFixtureBeam* item : selectedBeams())
        beams.append(item->beam());
    return beams;
}

QRectF QViewScene2D::selectedFixturesRect() const
{
    QRectF rect;
    for (const QViewItemFixture* item : selectedFixtures_)
        rect |= item->sceneBoundingRect();
    return rect;
}

// --- How it is shown ---

void QViewScene2D::contextMenuEvent(QGraphicsSceneContextMenuEvent* event)
{
    if (tool_ != Tool::Select || gesture_ != Gesture::None) return;
    // The menu gets the release of the button.
    endGesture();
    QMenu menu;
    for (const Option& option : kOptions) {
        QAction* action = menu.addAction(option.text);
        action->setCheckable(true);
        action->setChecked(options_.*option.member);
    }
    connect(&menu, &QMenu::triggered, this, &QViewScene2D::OnContextMenu);
    Dialogs::exec(menu, *event->widget(), event->screenPos());
}

void QViewScene2D::OnContextMenu(QAction* action)
{
    QORVGlobalIni settings;
    for (const Option& option : kOptions) {
        if (action->text() == option.text) options_.*option.member = action->isChecked();
        settings.setValue(option.key, options_.*option.member);
    }
}

void QViewScene2D::drawBackground(QPainter* painter, const QRectF& rect)
{
    // Seen from far away, all dots together would be a grey surface.
    constexpr int kLeastPixels = 8;
    int spacing = kGridSpacing;
    // At zoom 0.1, 25 units are 2.5 pixels, so the spacing grows to 50 and then to 100, which
    // makes 10. The zoom has to be above 0 for this to end.
    while (spacing * painter->worldTransform().m11() < kLeastPixels)
        spacing *= 2;

    QVector<QPoint> dots;
    // Starts on a multiple of the spacing, so the dots fall on the same points whichever part is
    // redrawn.
    for (int x = int(rect.left()) / spacing * spacing; x < rect.right(); x += spacing)
        for (int y = int(rect.top()) / spacing * spacing; y < rect.bottom(); y += spacing)
            dots.append({x, y});
    painter->setRenderHint(QPainter::Antialiasing, false);
    // One pixel wide on the screen, whatever the zoom.
    painter->setPen(QPen(Qt::gray, 1 / painter->worldTransform().m11()));
    painter->drawPoints(dots.constData(), dots.size());
}
