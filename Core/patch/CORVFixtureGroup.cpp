#include "Core/patch/CORVFixtureGroup.h"

#include "Core/patch/CORVFixture.h"

QList<CORVFixtureBeam*> CORVFixtureGroup::GetBeams() const
{
    QList<CORVFixtureBeam*> present;
    for (CORVFixtureBeam* beam : beams_)
        if (beam->GetFixture()->IsPatched()) present.append(beam);
    return present;
}
