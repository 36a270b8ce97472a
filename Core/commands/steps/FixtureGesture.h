// What a gesture changes on one fixture: on its live values while the user moves something, then in the same way on the
// values of each step. Over a playing scene it sets out modes. Part of LevelGesture.
#pragma once

#include "Core/patch/CFixtureDmx.h"
#include "Core/patch/MovedPart.h"

#include <memory>
#include <utility>
#include <vector>

class CORVFixture;
class CPatchChannel;
class CZFLPreset;

class FixtureGesture
{
public:
    // The last change of the same kind and index counts; a colour is made of the parts that were moved.
    struct Change
    {
        enum Kind { Level, Preset, Color, Dimmer, Opening };
        Kind kind;
        int index; // of the channel or the beam
        int level = 0;
        const CZFLPreset* preset = nullptr;
        std::vector<std::pair<ColorPart, QColor>> colors = {};
        // No dimmer is shown beside the picker: the colours are those that go out.
        bool isWithoutDimmer = false;
    };

    FixtureGesture(CORVFixture& fixture, bool isOverScene);

    const CORVFixture& fixture() const { return *fixture_; }
    void set(Change change);
    // Takes the colours back and leaves the other changes.
    void dropColors();
    // A step's values with the changes. Each beam keeps what it has besides.
    CFixtureDmx changed(const CFixtureDmx& values) const;

private:
    // Returns the channels of a colour or dimmer. Colours go out from those before the gesture: on the way down to
    // black and up again, none is lost.
    static CFixtureDmx::Channels apply(const Change& change, CFixtureDmx& values, const CFixtureDmx& before);
    void show(const Change& change);
    void layOverScene(const Change& change);

    std::shared_ptr<CORVFixture> fixture_; // undo may take it out of the show meanwhile
    std::vector<Change> changes_;
    bool isOverScene_;
    CFixtureDmx before_;
    // For each channel, and their levels.
    std::vector<int> outModesBefore_;
    CFixtureDmx outModeLevelsBefore_;
};
