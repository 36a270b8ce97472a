// Changes a fixture's name, shortcut and place on the plan.
#pragma once

#include "Core/CORVFixture.h"
#include "Core/ShowCommand.h"

class ChangeFixtureCommand : public ShowCommand
{
public:
    ChangeFixtureCommand(CORVFixture* fixture, const CORVFixtureParam& parameters, QUndoCommand* parent = nullptr);

private:
    void apply() override { fixture_->SetParameters(newParameters_); }
    void revert() override { fixture_->SetParameters(oldParameters_); }

    CORVFixture* fixture_;
    CORVFixtureParam newParameters_;
    CORVFixtureParam oldParameters_;
};
