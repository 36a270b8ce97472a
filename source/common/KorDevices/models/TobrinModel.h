#pragma once

#include "KorDevices/models/KorModel.h"
#include "KorDevices/settings/ConfigurationFile.h"
#include "devices/kor/VAK_TobrinSettings.h"

// The settings that the Bront1, the Kavel7A and the Kavel7B keep in their configuration file. Most follow from the
// family's table; the infrared remote and the forced fade time need more than a field.
class TobrinModel : public virtual KorModel, public VAK_TobrinSettings
{
public:
    struct Configuration
    {
        SettingTable table;
        std::vector<std::uint8_t> defaults;
        int infraredItem;
        int forcedFadeItem; // on while the duration, which has the same field, is not 0
        int fadeDurationItem;
    };

    void readItemValue(int id, VAK_Variant* value) override;
    void writeItemValue(int id, const VAK_Variant& value) override;

protected:
    explicit TobrinModel(Configuration layout);

    void addConfigurationItems(int omittedId = -1);
    // Greys an item, or lets it be used again.
    virtual void enableItem(int id, bool enabled);

    bool commitFiles(bool& written) override;
    void reloadFiles() override;

private:
    // False when the device can't be read.
    bool ensureConfigurationLoaded();
    void writeField(int id, const VAK_Variant& value);
    bool isFadeForced() const;

    const Configuration layout;
    ConfigurationFile file;
};
