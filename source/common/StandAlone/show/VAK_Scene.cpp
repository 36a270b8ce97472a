/*
 * Keeps what scenes of both kinds have in common and supplies the default way to sample them. The
 * channel count comes from the owning show at each call, so the show must outlive the scene.
 * Sampling a whole frame falls back on one call per channel, which a subclass may replace.
 */
#include "StandAlone/show/VAK_Scene.h"

#include "StandAlone/show/Slots.h"
#include "StandAlone/show/VAK_Show.h"

#include <istream>

VAK_Scene::VAK_Scene(std::string className, const VAK_Show& show) : VAK_Object(std::move(className)), owner(show) {}

VAK_Scene::~VAK_Scene() = default;

unsigned VAK_Scene::channelCount() const
{
    return owner.channelCount();
}

void VAK_Scene::setUserData(std::unique_ptr<std::istream> data)
{
    picture = std::move(data);
}

void VAK_Scene::addTimeTrigger(std::unique_ptr<VAK_TimeTrigger> trigger)
{
    if (trigger) timeTriggers.push_back(std::move(trigger));
}

std::unique_ptr<VAK_TimeTrigger> VAK_Scene::setTimeTrigger(std::size_t index, std::unique_ptr<VAK_TimeTrigger> trigger)
{
    // A null trigger leaves the slot as it was and gives nothing back.
    return trigger ? replaceSlot(timeTriggers, index, std::move(trigger)) : nullptr;
}

std::unique_ptr<VAK_TimeTrigger> VAK_Scene::removeTimeTrigger(std::size_t index)
{
    return removeSlot(timeTriggers, index);
}

void VAK_Scene::clear()
{
    timeTriggers.clear();
    picture.reset();
}

std::uint8_t VAK_Scene::getValueAt(unsigned, std::uint64_t) const
{
    logError("[VAK_Scene::getValueAt] RTFM! one of the both function getValueAt or getValuesAt sould be alwais "
             "override ");
    return 0;
}

// Without an override of getValueAt, this logs an error for each channel and fills the buffer with
// zeros.
unsigned VAK_Scene::getValuesAt(std::uint8_t* levels, std::uint64_t milliseconds) const
{
    const unsigned count = channelCount();
    for (unsigned channel = 0; channel < count; ++channel)
        levels[channel] = getValueAt(channel, milliseconds);
    return count;
}
