/*
 * Holds what the stand-alone memories share: the limit check for computed shows, writing with a
 * temporary extra entry, progress reports and the flag for a broken show. A subclass calls
 * beginChange before it touches the memory and passes its result through endChange. The flag
 * therefore stays set when a write breaks off.
 */
#include "StandAlone/transfer/VAK_DmxComputedStandAloneInterface.h"

#include "StandAlone/computed/VAK_CsaShow.h"
#include "runtime/VAK_Error.h"

VAK_DmxComputedStandAloneInterface::VAK_DmxComputedStandAloneInterface()
    : VAK_Object("VAK_DmxComputedStandAloneInterface"), VAK_Interface(InterfaceId)
{
}

std::string VAK_DmxComputedStandAloneInterface::getInterfaceName() const
{
    return "DMX512 Computed Stand-Alone";
}

bool VAK_DmxComputedStandAloneInterface::refuse(int error)
{
    createError(error);
    return false;
}

bool VAK_DmxComputedStandAloneInterface::endChange(bool succeeded)
{
    // A failure leaves the flag as it is, so an earlier broken write isn't forgotten either.
    if (succeeded) showBroken = false;
    return succeeded;
}

bool VAK_DmxComputedStandAloneInterface::checkShow(const VAK_CsaShow& show)
{
    // The first test that fails decides the error code.
    if (show.sceneCount() == 0) return refuse(VAK_ShowEmpty);
    if (show.collectTimeTriggers().size() > getMaxTimeTriggers()) return refuse(VAK_TooManyTimeTriggers);
    if (show.sceneCount() > getMaxScenes()) return refuse(VAK_TooManyScenes);
    if (show.channelCount() > getMaxChannels()) return refuse(VAK_TooManyChannels);
    // Counts along with the loop: after scenes 1 and 2, a scene 4 meets the expected 3 and is
    // refused, as is a scene without steps.
    unsigned expected = 1;
    for (const auto& [number, scene] : show.scenes())
        if (number != expected++ || !scene->hasSteps()) return refuse(VAK_EmptyScene);
    return true;
}

bool VAK_DmxComputedStandAloneInterface::writeShowWithEntry(VAK_CsaShow& show, const std::string& entryName,
                                                            const VAK_ByteArray& bytes, const std::string& showName)
{
    show.setEntry(entryName, &bytes);
    return writeAndRemoveEntry(show, entryName, showName);
}

bool VAK_DmxComputedStandAloneInterface::writeShowWithEntry(VAK_CsaShow& show, const std::string& entryName,
                                                            std::istream& data, const std::string& showName)
{
    show.setEntry(entryName, &data);
    return writeAndRemoveEntry(show, entryName, showName);
}

bool VAK_DmxComputedStandAloneInterface::writeAndRemoveEntry(VAK_CsaShow& show, const std::string& entryName,
                                                             const std::string& showName)
{
    // The result is kept so that the entry goes after a failed write too. It was set with a
    // pointer to the caller's data, which need not outlive this call.
    const bool written = writeShow(show, showName, true);
    show.removeEntry(entryName);
    return written;
}

void VAK_DmxComputedStandAloneInterface::notifyWriteProgress(VAK_Device* device, std::uint32_t done,
                                                             std::uint32_t total, const VAK_WString& text)
{
    progressListeners.notify(&CallBackOnProgress::onWriteProgress, device, done, total, text);
}

void VAK_DmxComputedStandAloneInterface::notifyReadProgress(VAK_Device* device, std::uint32_t done, std::uint32_t total,
                                                            const VAK_WString& text)
{
    progressListeners.notify(&CallBackOnProgress::onReadProgress, device, done, total, text);
}
