// Moves fixtures on the patch, all by the same distance.
#pragma once

#include "Core/CDmxAddr.h"
#include "Core/ShowCommand.h"

#include <QList>
#include <QVector>

class CORVFixture;

class ChangeFixtureAddressCommand : public ShowCommand
{
public:
    // The caller has checked that the channels there are free. A universe offset of 255 moves down by one.
    ChangeFixtureAddressCommand(const QList<CORVFixture*>& fixtures, int addressOffset, uchar universeOffset,
                                QUndoCommand* parent = nullptr);

private:
    struct Move
    {
        CORVFixture* fixture;
        CDmxAddr from;
        CDmxAddr to;
    };

    void apply() override;
    void revert() override;

    QVector<Move> moves_;
};
