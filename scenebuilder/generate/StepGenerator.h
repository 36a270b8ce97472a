// Turns effects into steps, one for each tick. The effects work on the live values; those are put back after each step,
// so the show can go on being put out between two calls. Used with the playback mutex and effectMutex held.
#pragma once

#include "Core/show/CORVStep.h"

#include <QList>

class CORVShow;
struct EffectLayer;

class StepGenerator
{
public:
    // Steps start as copies of the current one, and effects from the last selected one: the show needs both.
    static bool canGenerate(const CORVShow& show);
    StepGenerator(const CORVShow& show, const QList<EffectLayer*>& layers);

    std::shared_ptr<CORVStep> generate(int tick, CORVScene* scene);

private:
    QList<EffectLayer*> layers_;
    // What every step is before the effects.
    CORVStep base_;

    // A fixture that plays an effect.
    struct Player
    {
        CFixtureDmx start; // what the effects start from
        CFixtureDmx live;  // set aside while they run
        int entry;         // among the values of base_
    };
    std::vector<Player> players_;
};
