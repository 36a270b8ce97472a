/*
 * Wraps each property or selection dialog in a function that builds it from the site and the
 * preset, runs it and reports whether it was accepted. The callers thus need neither the dialog
 * classes nor their constructor arguments.
 */
#include "editor/controls/presets/PresetDialogs.h"

#include "editor/context/DocumentBase.h"
#include "editor/dialogs/preset/CGoboPropertiesDlg.h"
#include "editor/dialogs/preset/CLampPropertiesDlg.h"
#include "editor/dialogs/preset/CPresetDlg.h"
#include "editor/dialogs/preset/CPresetPropertiesDlg.h"
#include "editor/dialogs/preset/CRotPresetPropertiesDlg.h"
#include "editor/dialogs/preset/CRotTypeDlg.h"
#include "support/dialogs/Dialogs.h"

namespace zephora {
namespace {

// Takes a temporary, so that a dialog can be built right in the call. It lives until the full
// expression ends, which is after exec has returned, and is then destroyed whatever the user
// chose.
bool run(QDialog&& dialog)
{
    return Dialogs::exec(dialog) == QDialog::Accepted;
}

} // namespace

bool runPresetSelectionDialog(const PresetSite& site, const CPreset& preset)
{
    return run(CPresetDlg(site.context, preset, site.window));
}

bool runRotationTypeDialog(const PresetSite& site, CPreset& preset, bool indexed)
{
    return run(CRotTypeDlg(site.context, preset, indexed, site.window));
}

bool runRotationPropertiesDialog(const PresetSite& site, CPreset& preset)
{
    return run(CRotPresetPropertiesDlg(preset, site.mode, site.window));
}

bool runGoboPropertiesDialog(const PresetSite& site, CPreset& preset)
{
    return run(CGoboPropertiesDlg(preset, site.window));
}

bool runLampPropertiesDialog(const PresetSite& site, CPreset& preset)
{
    return run(CLampPropertiesDlg(preset, site.window));
}

bool runPresetPropertiesDialog(const PresetSite& site, CPreset& preset)
{
    return run(CPresetPropertiesDlg(preset, site.document.library.beamOpening, site.window));
}

} // namespace zephora
