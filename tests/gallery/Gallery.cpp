// Shows every control in its states, in both themes, to people who work on them.
//   Gallery            opens a window for each group of controls in the black theme
//   Gallery FOLDER     writes pictures of them in both themes
#include "Core/library/CZFLFixture.h"
#include "Core/patch/CORVFixture.h"
#include "Core/show/CORVShow.h"
#include "app/ORV.h"
#include "scenebuilder/effects/curve/Waveforms.h"
#include "support/style/QORVStyle.h"
#include "tests/widgets/StandInWindow.h"
#include "views/editor/QDialogStepSettings.h"
#include "views/editor/QDialogTriggerSettings.h"
#include "views/live/QViewItemScene.h"
#include "widgets/basic/QAnimateTabWidget.h"
#include "widgets/basic/QControlCheckableComboBox.h"
#include "widgets/basic/QControlCollapsibleGroupBox.h"
#include "widgets/basic/QControlGridButtons.h"
#include "widgets/basic/QControlTimeEditor.h"
#include "widgets/basic/QFlowLayout.h"
#include "widgets/faders/QControlChannel.h"
#include "widgets/faders/QControlDmxOut.h"
#include "widgets/faders/QControlSliderParameter.h"
#include "widgets/patch/QControlDipSwitch.h"
#include "widgets/patch/QControlFixtureList.h"
#include "widgets/patch/QControlPatch.h"
#include "widgets/patch/QControlPatchList.h"
#include "widgets/patch/QMatrixInputDialog.h"
#include "widgets/patch/QTabBarPatch.h"
#include "widgets/pickers/QControlClassicColorWheel.h"
#include "widgets/pickers/QControlColorPalette.h"
#include "widgets/pickers/QControlCurve.h"
#include "widgets/pickers/QControlPanTilt.h"
#include "widgets/pickers/QControlPresets.h"
#include "window/QDialogDmxOut.h"

#include <QAbstractItemView>
#include <QDir>
#include <QFormLayout>
#include <QGroupBox>
#include <QLabel>
#include <QPixmapCache>
#include <QStyleFactory>
#include <QTest>
#include <cmath>

namespace {

// The show behind the controls: a moving spot and an RGB lamp, some scenes.
class GalleryShow
{
public:
    GalleryShow()
    {
        auto owned = std::make_unique<CORVShow>();
        // The plain pointer is taken before the application becomes the owner in the next line.
        show = owned.get();
        theApp()->replaceShow(std::move(owned));
        spot = patch("Generic/Moving Spot.zfl2", "Spot 1", 1, 0);
        // Starts right behind the last channel of the spot, so the two fixtures fill the first
        // addresses without a gap.
        lamp = patch("Generic/LED Par RGBW.zfl2", "Par 1", spot->GetNbChannel() + 1, 2);
        scene = show->InsertScene();
        scene->SetName("Sunset");
        scene->SetKeyShortcut([] {
            CControlMessage key;
            key.setKeyboard("S", 0);
            return key;
        }());
        // Gives the trigger dialog a slot, a period and dates to show.
        CTimeTrigger trigger;
        trigger.SetKinds(CTimeTrigger::RepeatedSlot, CTimeTrigger::Period);
        trigger.SetTime1(18, 0);
        trigger.SetTime2(23, 30);
        trigger.SetTime3(0, 20);
        trigger.SetDate1(5, 1);
        trigger.SetDate2(9, 33);
        scene->SetTimeTrigger(trigger);
        scene->SetTimeTriggerOn(true);
        // The step dialog opens on this step, so the scene must have at least one.
        scene->InsertStep(false)->SetFadeTime(ORVTime(0, 2, 400));
        for (const char* name : {"Blackout", "Front light", "A scene with a very long name"}) {
            CORVScene* other = show->InsertScene();
            other->SetName(name);
            // The count already includes the new scene. If Sunset was the only one before, it is
            // 2, 3 and 4, which gives three colours and loop counts of 0, 1 and 2.
            other->SetColor(show->GetNumberofScene());
            other->SetNbLoop(show->GetNumberofScene() - 2);
        }
        show->SetCurrentScene(scene);

        // The scene has just set its own.
        for (int channel = 0; channel < spot->GetNbChannel(); ++channel)
            spot->SetDmxValue(channel, uchar(channel * 16));
        // Has to follow the loop, which would otherwise overwrite the levels that open the beam.
        spot->OpenBeam(0);
        lamp->SetDmxValue(0, 255);
        lamp->SetDmxValue(1, 90);
    }
    // Takes the show away from the application. Widgets that still point to its fixtures or scenes
    // must be gone by then.
    ~GalleryShow() { theApp()->replaceShow(nullptr); }

    StandInWindow window;
    CORVShow* show;
    CORVFixture* spot;
    CORVFixture* lamp;
    CORVScene* scene;

private:
    CORVFixture* patch(const char* library, const char* name, int address, int color)
    {
        CZFLFixture* type = show->GetZFLFixture(ORV::getLibraryFolder() + library, 0);
        // Without the library no page makes sense, so the program ends here with the name of the
        // file.
        if (!type) qFatal("The fixture library is missing: %s", library);
        const auto fixture = std::make_shared<CORVFixture>(type);
        fixture->SetName(name);
        fixture->SetAddress(CDmxAddr(address, 1));
        fixture->SetColor(color);
        // The local shared pointer ends with this method, so the show must keep a share of its own
        // for the returned pointer to stay valid.
        show->InsertFixture(fixture.get());
        return fixture.get();
    }
};

// A named box around what belongs together.
template <class Layout>
Layout* addGroup(QWidget* page, const char* title)
{
    // The page needs a layout already, as makePage gives it; that layout makes the page the owner
    // of the box.
    auto* group = new QGroupBox(title);
    page->layout()->addWidget(group);
    // A layout built on the box installs itself there, so what the caller adds lands inside the
    // box.
    return new Layout(group);
}

// The page has no parent, so it is a window of its own and the caller owns it.
std::unique_ptr<QWidget> makePage()
{
    auto page = std::make_unique<QDialog>();
    new QVBoxLayout(page.get());
    return page;
}

// All faders stand on the same tab, that of the page made last.
std::unique_ptr<QWidget> faders(GalleryShow& show, int tab, int height)
{
    // The window belongs to the show and is shared. In the mode with windows the live faders are
    // made after the others, so both pages end up on the live tab; for pictures each page is
    // grabbed before the next one is made.
    show.window.tab = tab;
    auto page = makePage();
    auto* row = addGroup<QHBoxLayout>(page.get(), "Channels");
    row->setSpacing(1);
    for (int channel = 0; channel < 28; ++channel) {
        auto* fader = new QControlChannel;
        fader->setMinimumHeight(height);
        const CDmxAddr address(channel + 1, 1);
        // Has to come before the fixture is asked for, which depends on the channel.
        fader->setChannel(show.show->GetPatchChannel(address));
        const CORVFixture* fixture = fader->fixture();
        // Faders without a fixture show a ramp: channels 22 to 27 get 0, 51, 102, 153, 204 and
        // 255. An earlier channel that is free would wrap around, as 21 gives 205.
        fader->setValue(fixture ? fixture->GetDmxValue(address) : uchar((channel - 22) * 51));
        fader->setFocusMark(channel == 4 || channel == 24);
        // Goes through the modes 0, 1 and 2 in turn. The value is stored in the channel of the
        // show, not in the fader, so it outlasts this page.
        if (tab == LiveTab) fader->channel()->outMode = channel % 3;
        row->addWidget(fader);
    }
    return page;
}

std::unique_ptr<QWidget> setupFaders(GalleryShow& show)
{
    return faders(show, SetupTab, 300);
}

std::unique_ptr<QWidget> liveFaders(GalleryShow& show)
{
    return faders(show, LiveTab, 200);
}

std::unique_ptr<QWidget> pickers(GalleryShow& show)
{
    auto page = makePage();
    auto* colors = addGroup<QFlowLayout>(page.get(), "Colours");
    // Two display modes, each with and without a range, make four wheels.
    for (const auto mode : {QControlColorWheel::Hsv, QControlColorWheel::Rgb}) {
        for (const bool range : {false, true}) {
            auto* wheel = new QControlColorWheel(nullptr, 100, true);
            wheel->setDisplayMode(mode);
            // Must be on before the click below can set a second colour. The point of that click
            // suits a wheel made with 100, so it has to change along with that size.
            wheel->setRangeMode(range);
            wheel->setColor(QColor(255, 128, 0));
            // A second colour, opposite the first.
            if (range) QTest::mouseClick(wheel, Qt::LeftButton, {}, QPoint(12, 120));
            colors->addWidget(wheel);
        }
    }
    auto* classic = new QControlClassicColorWheel(nullptr, 100);
    classic->setColor(QColor(200, 30, 180));
    colors->addWidget(classic);

    auto* positions = addGroup<QFlowLayout>(page.get(), "Positions and presets");
    for (const bool range : {false, true}) {
        auto* pad = new QControlPanTilt(nullptr, 80);
        pad->setPanRange(540);
        pad->setRangeMode(range);
        // Without a range there is no second position, and (-1, -1) is passed in its place.
        pad->setPositions({40000, 25000}, range ? QPoint(20000, 50000) : QPoint(-1, -1));
        positions->addWidget(pad);
    }
    for (int i = 0; i < show.spot->GetNbChannel(); ++i) {
        CZFLChannel* channel = show.spot->GetZFLChannel(i);
        // The percentages below go to preset 2, the third one, so a channel needs at least three.
        if (channel->GetNbPreset() < 3) continue;
        auto* ring = new QControlPresets(nullptr, channel, 100);
        for (int preset = 0; preset < channel->GetNbPreset(); ++preset)
            ring->addPreset(channel->GetPreset(preset), 0);
        ring->setPresetPercents(2, 25, 75);
        positions->addWidget(ring);
    }
    // A flow layout wraps its items, so its height follows from the width and has to be asked for.
    page->resize(1120, page->heightForWidth(1120));
    return page;
}

void addFields(QWidget* page)
{
    auto* fields = addGroup<QFormLayout>(page, "Fields");
    for (const int checked : {0, 1, 2, 3}) {
        auto* box = new QControlCheckableComboBox;
        for (const char* name : {"Dimmer", "Shutter", "Iris"})
            box->addItem(QIcon(":/beamOn.png"), name);
        // Checks the first rows only, so the four boxes show none, one, two and all three names.
        for (int row = 0; row < checked; ++row)
            box->setItemCheckState(row, Qt::Checked);
        fields->addRow(QString("%1 of 3 checked").arg(checked), box);
    }
    auto* disabled = new QControlCheckableComboBox;
    disabled->setEnabled(false);
    fields->addRow("Disabled", disabled);
    for (const bool enabled : {true, false}) {
        auto* time = new QControlTimeEditor(nullptr, ORVTime(0), ORVTime(ORVTime::kMaxTicks));
        time->setTime(QTime(0, 1, 5, 400));
        time->setEnabled(enabled);
        fields->addRow(enabled ? "Time" : "Time, disabled", time);
    }
    // As binary switches, 1 sets just one, 300 sets those for 256, 32, 8 and 4, and 511 sets all
    // nine.
    for (const int address : {1, 300, 511}) {
        auto* dip = new QControlDipSwitch;
        dip->setAddress(address);
        fields->addRow(QString("Address %1").arg(address), dip);
    }
    auto* palette = new QControlColorPalette;
    palette->setColors({Qt::red, Qt::green, QColor(0, 90, 255), Qt::white});
    fields->addRow("Palette", palette);
}

void addEffectPanels(QWidget* page)
{
    // Static because the curves get a pointer to it and live on after this method returns.
    static const QEffectSinus sine;
    for (const char* state : {"Selected effect", "Effect", "Folded up"}) {
        auto* box = new QControlCollapsibleGroupBox(state);
        auto* content = new QVBoxLayout(box);
        auto* curve = new QControlCurve;
        curve->setEffect(&sine);
        content->addWidget(curve);
        for (const auto& [name, value] : {std::pair("Rate", 4), std::pair("Size", 100)}) {
            auto* slider = new QControlSliderParameter;
            slider->setText(name);
            // The maximum is set before the value, so that the value is within the range when it
            // arrives.
            slider->setMaximum(200);
            slider->setValue(value);
            content->addWidget(slider);
        }
        page->layout()->addWidget(box);
        // The state is a plain C string, so it is wrapped to compare its text and not its address.
        box->setSelected(state == QLatin1String("Selected effect"));
        box->setCollapsed(state == QLatin1String("Folded up"));
    }
}

// The show isn't used, but the table of pages holds pointers to functions of a single kind.
std::unique_ptr<QWidget> panels(GalleryShow&)
{
    auto page = makePage();
    addFields(page.get());
    addEffectPanels(page.get());
    // The stretch takes up spare height, so the panels stay together at the top.
    static_cast<QVBoxLayout*>(page->layout())->addStretch();
    // A height of 10 is less than the contents need, so the layout raises it and the page becomes
    // just as high as necessary.
    page->resize(420, 10);
    return page;
}

// Returned without a page around it, because writePictures recognizes a combo box by its type and
// opens its list.
std::unique_ptr<QWidget> openList(GalleryShow&)
{
    auto box = std::make_unique<QControlCheckableComboBox>();
    box->addItems({"Dimmer", "Shutter", "Iris"});
    // The separator takes row 2 and moves Iris to 3, so the rows checked below are Shutter and
    // Iris.
    box->insertSeparator(2);
    box->addItem("Zoom");
    box->setItemCheckState(1, Qt::Checked);
    box->setItemCheckState(3, Qt::Checked);
    return box;
}

std::unique_ptr<QWidget> library(GalleryShow&)
{
    auto page = makePage();
    auto* list = new QControlFixtureList;
    page->layout()->addWidget(list);
    const QModelIndex folder = list->model()->index(0, 0);
    list->expand(folder);
    for (int row = 0; row < list->model()->rowCount(folder); ++row) {
        const QModelIndex fixture = list->model()->index(row, 0, folder);
        // The name has to match in lower case, as the list shows it; if none does, nothing is
        // selected.
        if (fixture.data() == "moving spot") list->setCurrentIndex(fixture);
    }
    page->resize(260, 480);
    return page;
}

std::unique_ptr<QWidget> scenes(GalleryShow& show)
{
    auto page = makePage();
    auto* grid = new QControlGridButtons([](CORVScene* scene) { return new QViewItemScene(scene); });
    page->layout()->addWidget(grid);
    page->resize(520, 180);
    // The page isn't shown yet, so its layout is run by hand to give the grid its real size before
    // the buttons are added.
    page->layout()->activate();
    for (int i = 0; i < show.show->GetNumberofScene(); ++i)
        grid->addSceneButton(show.show->GetScene(i), i);
    return page;
}

std::unique_ptr<QWidget> patch(GalleryShow&)
{
    auto page = makePage();
    auto* universes = new QTabBarPatch;
    universes->setUniverses(2, 0, true);
    page->layout()->addWidget(universes);
    page->layout()->addWidget(new QControlPatch);
    auto* list = new QControlPatchList;
    list->setUniverse(0);
    page->layout()->addWidget(list);
    return page;
}

std::unique_ptr<QWidget> dmxLevels(GalleryShow&)
{
    auto page = makePage();
    auto* levels = new QControlDmxOut;
    // The braces set all levels to 0, so behind the ramp of the first 256 channels only channel
    // 300 stands out.
    QControlDmxOut::Levels values{};
    for (int channel = 0; channel < 256; ++channel)
        values[channel] = uchar(channel);
    values[300] = 255;
    levels->setLevels(values);
    page->layout()->addWidget(levels);
    return page;
}

std::unique_ptr<QWidget> tabs(GalleryShow&)
{
    auto page = makePage();
    auto* tabs = new QAnimateTabWidget;
    for (const char* name : {"Setup", "Editor", "Live"}) {
        auto* label = new QLabel(name);
        label->setAlignment(Qt::AlignCenter);
        tabs->addTab(label, name);
    }
    page->layout()->addWidget(tabs);
    page->resize(480, 240);
    return page;
}

std::unique_ptr<QWidget> stepSettings(GalleryShow& show)
{
    // The dialog works on the step of the show itself, so the show has to outlive it.
    return std::make_unique<QDialogStepSettings>(*show.scene->GetStep(0));
}

std::unique_ptr<QWidget> triggerSettings(GalleryShow& show)
{
    return std::make_unique<QDialogTriggerSettings>(*show.scene);
}

std::unique_ptr<QWidget> matrixSize(GalleryShow&)
{
    auto dialog = std::make_unique<QMatrixInputDialog>();
    dialog->setWindowTitle("Custom matrix");
    dialog->setItems(10);
    return dialog;
}

std::unique_ptr<QWidget> dmxOutput(GalleryShow&)
{
    return std::make_unique<QDialogDmxOut>();
}

// Adding a page takes a function and a row here. The name becomes the window title or part of the
// picture's file name, so it must be unique and fit for a file. The pages are made in this order.
constexpr struct
{
    const char* name;
    std::unique_ptr<QWidget> (*make)(GalleryShow&);
} kPages[] = {
    {"faders", setupFaders},
    {"live-faders", liveFaders},
    {"pickers", pickers},
    {"panels", panels},
    {"open-list", openList},
    {"library", library},
    {"scenes", scenes},
    {"patch", patch},
    {"dmx-levels", dmxLevels},
    {"tabs", tabs},
    {"step-settings", stepSettings},
    {"trigger-settings", triggerSettings},
    {"matrix-size", matrixSize},
    {"dmx-output", dmxOutput},
};

// Both themes act on the one style object that main has installed, so a look stays until the next
// is applied.
constexpr struct
{
    const char* name;
    void (*apply)(QStyle*);
} kLooks[] = {{"white", QORVStyle::applyWhiteLook}, {"black", QORVStyle::applyBlackLook}};

// Long enough for what unfolds, grows or slides when it is shown.
constexpr int kAnimationTime = 400;

void writePictures(const QDir& folder)
{
    // Creates the folder itself with its missing parents; one that exists is fine.
    folder.mkpath(".");
    for (const auto& look : kLooks) {
        look.apply(QApplication::style());
        // Pixmaps drawn in the previous theme could otherwise be reused from the cache.
        QPixmapCache::clear();
        // Made anew for each theme, after the look is set, so that changes by the pages of the
        // last round don't carry over.
        GalleryShow show;
        for (const auto& page : kPages) {
            const std::unique_ptr<QWidget> widget = page.make(show);
            widget->show();
            QWidget* pictured = widget.get();
            if (auto* box = qobject_cast<QComboBox*>(pictured)) {
                // An open list is a separate window, so grabbing the box would miss it; the window
                // around its view is taken instead.
                box->showPopup();
                pictured = box->view()->window();
            }
            // Waits with events running, which a plain sleep would not do, so animations get to
            // their end.
            QTest::qWait(kAnimationTime);
            // The open list in the white theme becomes open-list-white.png, for example; 14 pages
            // in two themes make 28 pictures.
            pictured->grab().save(folder.filePath(QString("%1-%2.png").arg(page.name, look.name)));
        }
    }
}

} // namespace

int main(int argc, char** argv)
{
    // Qt reads this variable when the application is constructed, so it must be set before.
    // Pictures need no screen, but a platform that the caller has chosen is kept.
    if (argc > 1 && qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM")) qputenv("QT_QPA_PLATFORM", "offscreen");
    QCoreApplication::setAttribute(Qt::AA_UseHighDpiPixmaps);
    ORV application(argc, argv);
    // The application takes ownership of the style, and QORVStyle is built on top of the one from
    // the factory.
    QApplication::setStyle(new QORVStyle(QStyleFactory::create("windows")));
    if (argc > 1) {
        writePictures(QDir(argv[1]));
        return 0;
    }
    QORVStyle::applyBlackLook(QApplication::style());
    // Declared before the pages, so it is destroyed after them and their widgets never outlive the
    // fixtures and scenes they point to.
    GalleryShow show;
    std::vector<std::unique_ptr<QWidget>> pages;
    for (const auto& page : kPages) {
        pages.push_back(page.make(show));
        pages.back()->setWindowTitle(page.name);
        pages.back()->show();
    }
    return application.exec();
}
