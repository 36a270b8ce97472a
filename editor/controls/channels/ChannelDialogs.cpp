#include "editor/controls/channels/ChannelDialogs.h"

#include "editor/context/DocumentBase.h"
#include "editor/controls/channels/CDrawChannels.h"
#include "editor/controls/channels/ChannelTypeTable.h"
#include "editor/dialogs/channel/C2PresetsPropertiesDlg.h"
#include "editor/dialogs/channel/CChannelBeamsDlg.h"
#include "editor/dialogs/channel/CChannelDlg.h"
#include "editor/dialogs/channel/CWhiteAmberDlg.h"
#include "support/dialogs/Dialogs.h"

namespace zephora {

std::optional<ChannelTemplate> runChannelTypeDialog(CDrawChannels& strip, const CChannel& channel)
{
    // A component, such as Pan or Red, has no row: the dialog opens on "Free", which nobody has chosen by that.
    const int position = listPositionOf(channel.type);
    CChannelDlg dialog(strip.context(), qMax(0, position), &strip);
    const bool isAccepted = Dialogs::exec(dialog) == QDialog::Accepted;
    if (!isAccepted || !dialog.wasRowClicked() || dialog.rowIndex() == position) return {};
    return channelTemplate(dialog.rowIndex());
}

std::optional<QVector<quint8>> runChannelBeamsDialog(CDrawChannels& strip, const CChannel& channel)
{
    CChannelBeamsDlg dialog(channel.beams, strip.document().library.beamCount(), &strip);
    // A file may name beams that the fixture doesn't have; they stay until the user chooses others.
    const QVector<quint8> shown = dialog.beams();
    if (Dialogs::exec(dialog) != QDialog::Accepted || dialog.beams() == shown) return {};
    return dialog.beams();
}

bool runTwoPresetsDialog(CDrawChannels& strip, CChannel& channel)
{
    C2PresetsPropertiesDlg dialog(strip.currentMode(), channel, &strip);
    return Dialogs::exec(dialog) == QDialog::Accepted;
}

bool runWhiteAmberDialog(CDrawChannels& strip, CChannel& channel)
{
    CWhiteAmberDlg dialog(strip.context(), channel, &strip);
    if (Dialogs::exec(dialog) != QDialog::Accepted) return false;
    channel.colorMin = dialog.colors().firstColor();
    channel.colorMax = dialog.colors().secondColor();
    return true;
}

} // namespace zephora
