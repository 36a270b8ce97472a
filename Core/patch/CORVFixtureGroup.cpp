/*
 * Remembers beams by a weak fixture pointer and a beam number, so a group keeps no fixture alive,
 * and GetBeams skips those gone or unpatched.
 */
#include "Core/patch/CORVFixtureGroup.h"

#include "Core/patch/CORVFixture.h"

void CORVFixtureGroup::AddBeam(const CORVFixtureBeam* beam)
{
    members_.push_back({beam->GetFixture()->weak_from_this(), beam->GetIndex()});
}

QList<CORVFixtureBeam*> CORVFixtureGroup::GetBeams() const
{
    QList<CORVFixtureBeam*> present;
    for (const Member& member : members_)
        if (const auto fixture = member.fixture.lock(); fixture && fixture->IsPatched())
            present.append(fixture->GetBeam(member.beam));
    return present;
}
