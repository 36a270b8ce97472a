// What is true of a show whatever its user does. The tests with random users check it after every action.
#pragma once

#include "Core/show/CORVShow.h"

#include <gtest/gtest.h>

namespace ShowRules {

// Unless a scene plays, the fixtures and the free channels hold the step that was selected last. In the Stand alone
// tab, levels can be tried that no step has.
inline void expectSelectedStepHeld(const CORVShow& show)
{
    const CORVScene* scene = show.GetCurrentScene();
    ASSERT_TRUE(scene);
    EXPECT_EQ(show.GetSelectedSteps().isEmpty(), scene->GetNumberofStep() == 0);
    for (const CORVStep* step : show.GetSelectedSteps())
        EXPECT_EQ(step->GetScene(), scene);
    if (show.IsPlaying() || show.GetMode() == CORVShow::StandAlone || show.GetSelectedSteps().isEmpty()) return;
    const CORVStep& step = *show.GetSelectedSteps().last();
    EXPECT_EQ(&step, scene->GetCurrentStep());
    for (int i = 1; i <= CDmxUniverses::kInitialCount * CDmxAddr::kChannelsPerUniverse; ++i)
        ASSERT_EQ(show.GetLevels().GetValue(CDmxAddr(i)), step.GetLevels().GetValue(CDmxAddr(i))) << "channel " << i;
    for (const CORVFixture* fixture : show.GetFixtures())
        EXPECT_TRUE(fixture->GetDmx().HasSameValues(step.GetFixtureDmx(fixture))) << qPrintable(fixture->GetName());
}

// A free channel's level would shine through, or stay behind when the fixture moves.
inline void expectNoLevelsUnderFixtures(const CORVShow& show)
{
    for (const CORVScene* scene : show.GetScenes())
        for (const CORVStep* step : scene->GetSteps())
            for (const CORVFixture* fixture : show.GetFixtures())
                for (int i = 0; i < fixture->GetNbChannel(); ++i)
                    EXPECT_EQ(step->GetLevels().GetValue(fixture->GetAddress() + i), 0)
                        << qPrintable(fixture->GetName());
}

// What goes out is what the beams' dimmers leave of their colours, and no lamp that shines counts as black.
inline void expectLampsMatchTheirLevels(const CORVShow& show)
{
    for (const CORVScene* scene : show.GetScenes())
        for (const CORVStep* step : scene->GetSteps())
            for (const CFixtureDmx& values : step->GetFixtureDmx()) {
                CFixtureDmx computed = values;
                computed.UpdateOutput();
                EXPECT_TRUE(computed.IsSameOutput(values)) << qPrintable(values.GetFixture()->GetName());
                computed.UpdateBeamColor();
                for (const CORVFixtureBeam* beam : values.GetFixture()->GetBeams())
                    if (beam->HasColor() && computed.GetBeamColor(beam->GetIndex()) != Qt::black) {
                        EXPECT_GT(values.GetBeamColor(beam->GetIndex()).value(), 0) << qPrintable(beam->GetName());
                    }
            }
}

// The chain of scenes would stop at one that is gone.
inline void expectNextScenesThere(const CORVShow& show)
{
    for (const CORVScene* scene : show.GetScenes())
        EXPECT_TRUE(scene->GetNextScene().isEmpty() || show.GetSceneIndex(scene->GetNextScene()) >= 0)
            << qPrintable(scene->GetNextScene());
}

inline void expectAll(const CORVShow& show)
{
    expectSelectedStepHeld(show);
    expectNoLevelsUnderFixtures(show);
    expectLampsMatchTheirLevels(show);
    expectNextScenesThere(show);
}

inline void expectSameFrames(const CORVShow& show, const CORVShow& opened, int scene)
{
    CORVScene copy;
    CORVScene openedCopy;
    copy.Copy(*show.GetScene(scene));
    openedCopy.Copy(*opened.GetScene(scene));
    CDmxUniverses frame;
    CDmxUniverses openedFrame;
    constexpr int kTicks = 60;
    for (int tick = 0; tick < kTicks; ++tick) {
        copy.GetLiveDmxData(show, frame);
        openedCopy.GetLiveDmxData(opened, openedFrame);
        ASSERT_TRUE(openedFrame.IsSimilar(frame, 0)) << "scene " << scene << ", tick " << tick;
    }
}

// Saved and opened again, every step puts out the same, every scene plays the same, and the file is the same.
inline void expectSameAfterOpening(const CORVShow& show, const QByteArray& saved)
{
    CORVShow opened;
    ASSERT_TRUE(opened.LoadFile(saved));
    QByteArray savedAgain;
    opened.SaveFile(savedAgain);
    EXPECT_EQ(savedAgain.toStdString(), saved.toStdString());
    ASSERT_EQ(opened.GetNumberofScene(), show.GetNumberofScene());
    for (int scene = 0; scene < show.GetNumberofScene(); ++scene) {
        for (int step = 0; step < show.GetScene(scene)->GetNumberofStep(); ++step)
            EXPECT_TRUE(opened.GetScene(scene)->GetStep(step)->GetDmxData().IsSimilar(
                show.GetScene(scene)->GetStep(step)->GetDmxData(), 0))
                << "scene " << scene << ", step " << step;
        expectSameFrames(show, opened, scene);
    }
}

} // namespace ShowRules
