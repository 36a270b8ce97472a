/*
 * Works out the old and the new address of each fixture at construction. Redo and undo set these
 * fixed addresses, so repeating them adds no further offset.
 */
#include "Core/ChangeFixtureAddressCommand.h"

#include "Core/CORVShow.h"
#include "support/QtTralex.h"

ChangeFixtureAddressCommand::ChangeFixtureAddressCommand(const QList<CORVFixture*>& fixtures, int addressOffset,
                                                         uchar universeOffset, QUndoCommand* parent)
    : ShowCommand({"ChangeFixtureAddressCommand::redo", "ChangeFixtureAddressCommand::undo"}, Refresh::All,
                  QtTralex::tr("Change Fixture(s) Address"), parent)
{
    for (CORVFixture* fixture : fixtures) {
        CDmxAddr to = fixture->GetAddress() + addressOffset;
        // An offset of 255 counts on eight-bit wrapping: from universe 3 the sum is 258, which
        // leaves 2.
        to.SetUniverse(to.GetUniverse() + universeOffset);
        moves_.append({fixture, fixture->GetAddress(), to});
    }
}

void ChangeFixtureAddressCommand::apply()
{
    for (const Move& move : qAsConst(moves_))
        show().ChangeAddress(move.fixture, move.to);
}

void ChangeFixtureAddressCommand::revert()
{
    for (const Move& move : qAsConst(moves_))
        show().ChangeAddress(move.fixture, move.from);
}
