#include "KorDevices/models/TobrinModel.h"

TobrinModel::TobrinModel(Configuration layout)
    : VAK_Object("TobrinModel"), VAK_TobrinSettings(this), layout(std::move(layout)), file(this, this->layout.defaults)
{
}

void TobrinModel::addConfigurationItems(int omittedId)
{
    layout.table.addItems(*this, this, omittedId);
    if (file.isLoaded()) enableItem(layout.fadeDurationItem, isFadeForced());
}

void TobrinModel::enableItem(int id, bool enabled)
{
    if (VAK_SettingItem* item = getSettingItemById(id)) item->setEnabled(enabled);
}

bool TobrinModel::commitFiles(bool& written)
{
    return file.commit(written) && commitIrFile(written);
}

void TobrinModel::reloadFiles()
{
    file.forget();
    forgetIrFile();
    ensureConfigurationLoaded();
}

bool TobrinModel::ensureConfigurationLoaded()
{
    if (file.load()) enableItem(layout.fadeDurationItem, isFadeForced());
    return file.isLoaded();
}

bool TobrinModel::isFadeForced() const
{
    return !layout.table.isZero(layout.fadeDurationItem, file.getBytes());
}

void TobrinModel::readItemValue(int id, VAK_Variant* value)
{
    if (!layout.table.contains(id)) return KorModel::readItemValue(id, value);
    if (!ensureConfigurationLoaded()) return;

    if (id == layout.forcedFadeItem)
        *value = isFadeForced();
    else if (id != layout.infraredItem)
        layout.table.read(id, file.getBytes(), *value);
    else if (layout.table.isZero(id, file.getBytes()))
        *value = getIrModeChoice(IrDisabled);
    else
        *value = getIrModeChoice(isDefaultIrFileInstalled() ? IrDefault : IrCustom);
}

void TobrinModel::writeItemValue(int id, const VAK_Variant& value)
{
    KorModel::writeItemValue(id, value);
    if (!layout.table.contains(id)) return;
    if (!ensureConfigurationLoaded()) return file.setEditLost();

    if (id == layout.infraredItem) {
        const int irMode = value.toInt();
        if (irMode < IrDisabled || irMode > IrCustom) return;
        writeField(id, irMode == IrDisabled ? 0 : 1);
        setDefaultIrFile(irMode == IrDefault);
    } else if (id == layout.forcedFadeItem) {
        if (value.toBool())
            getSettingItemById(layout.fadeDurationItem)->setValue(1, true);
        else
            writeField(layout.fadeDurationItem, 0);
        enableItem(layout.fadeDurationItem, value.toBool());
    } else {
        writeField(id, value);
    }
}

void TobrinModel::writeField(int id, const VAK_Variant& value)
{
    if (layout.table.write(id, file.getBytes(), value)) file.setChanged();
}
