// A scene builder without a main window, on a show of one step whose fixtures stand in a row.
#pragma once

#include "app/QORVGlobalIni.h"
#include "tests/Core/ShowBuilder.h"
#include "tests/scenebuilder/BuilderUser.h"
#include "tests/views/ViewWindow.h"

#include <QTemporaryDir>
#include <QUndoStack>

#include <gtest/gtest.h>

// A test calls open before anything else that needs the builder, which is null until then.
class BuilderTest : public testing::Test, protected BuilderUser
{
protected:
    static constexpr char kSpot[] = "Generic/Moving Spot.zfl2";
    static constexpr char kPar[] = "Generic/LED Par RGB.zfl2";
    static constexpr char kBar[] = "Generic/LED Bar 4.zfl2";

    // folder_ is a member and exists before this body runs, so its path can be handed over here.
    // The destructor withdraws it before the folder is deleted.
    BuilderTest() { QORVGlobalIni::setFolder(folder_.path()); }
    ~BuilderTest() override
    {
        delete builder;
        QORVGlobalIni::setFolder({});
    }

    void open(const QStringList& types, bool placed = true)
    {
        // A new show for each call, so nothing patched or selected earlier remains.
        theApp()->replaceShow(std::make_unique<CORVShow>());
        for (int i = 0; i < types.size(); ++i) {
            CZFLFixture* type = show().GetZFLFixture(ORV::getLibraryFolder() + types[i], 0);
            // Start addresses lie 20 apart: 1, 21, 41.
            CORVFixture* patched = ShowBuilder::patchFixture(show(), type, CDmxAddr(1 + 20 * i));
            if (placed) patched->SetPosition({100 + 60 * i, 100});
        }
        // The step is selected before the builder is made, and step() relies on there being a
        // selected one.
        show().SelectStep(show().InsertScene()->InsertStep(false), false);
        builder = new QView2D;
        // The window passes its updates and ticks on to the builder, which has no main window to
        // call it.
        window.onUpdate = [this] { builder->OnUpdate(); };
        window.onTick = [this] {
            builder->processTask();
            builder->updateView();
        };
        builder->show();
        settle();
    }

    static CORVStep& step() { return *show().GetSelectedSteps().last(); }
    // One value for each fixture in show order, taken from its first beam alone.
    static std::vector<int> forAll(const std::function<int(const CORVFixtureBeam&)>& value)
    {
        std::vector<int> values;
        for (const CORVFixture* each : show().GetFixtures())
            values.push_back(value(*each->GetFirstBeam()));
        return values;
    }

    ViewWindow window{EditorTab};

private:
    QTemporaryDir folder_;
};
