#pragma once

#include "KorDevices/models/TobrinModel.h"

// The settings of the Bront1A and the Bront1B, however they are reached. Over Ethernet they can only be seen: the item
// of the password takes an edit there too, but the interface doesn't, and the commit fails with VAK_NotSupported.
class VAK_Bront1 : public TobrinModel
{
public:
    void readItemValue(int id, VAK_Variant* value) override;
    void writeItemValue(int id, const VAK_Variant& value) override;

protected:
    explicit VAK_Bront1(bool startsWithLastScene);

    void buildSettings() override;
    void enableItem(int id, bool enabled) override;

private:
    const bool startsWithLastScene; // has the item for it
};

class VAK_Bront1A : public VAK_Bront1
{
protected:
    VAK_Bront1A() : VAK_Object("VAK_Bront1A"), VAK_Bront1(true) {}
};

class VAK_Bront1B : public VAK_Bront1
{
protected:
    VAK_Bront1B() : VAK_Object("VAK_Bront1B"), VAK_Bront1(false) {}
};

// The small model has no setting items.
class VAK_Bront1A1K : public virtual KorModel
{
protected:
    VAK_Bront1A1K() : VAK_Object("VAK_Bront1A1K") {}

    void buildSettings() override {}
};
