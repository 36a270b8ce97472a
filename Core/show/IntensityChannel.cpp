/*
 * Sets the dimmer flag of a patch channel, then has the levels of its fixture updated, the current
 * ones as well as those in recorded steps.
 */
#include "Core/show/IntensityChannel.h"

#include "Core/show/CORVShow.h"

void setIntensityChannel(CORVShow& show, CPatchChannel& channel, bool isIntensity)
{
    channel.intensity = isIntensity;
    CORVFixture* fixture = channel.owner;
    if (!fixture) return;
    fixture->GetDmx().UpdateOutput();
    fixture->GetOutModeDmx().UpdateOutput();
    for (const CORVScene* scene : show.GetScenes()) {
        for (int i = 0; i < scene->GetNumberofStep(); ++i) {
            CFixtureDmxList& values = scene->GetStep(i)->GetFixtureDmx();
            const CFixtureDmx* own = values.Find(fixture);
            // Steps without dimmed values of this fixture stay untouched.
            if (own && own->IsDimmed()) values.EntryOf(fixture).UpdateOutput();
        }
    }
}
