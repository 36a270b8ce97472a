/*
 * Moves a show to and from the device as one block of bytes. Writing a show and erasing both end
 * in the image overload of writeShow, so its size check and the flag for a broken show apply to
 * them too. The transport's writeShowImage and readShowImage do the moving.
 */
#include "StandAlone/transfer/VAK_CsaForCsaDevices.h"

#include "StandAlone/computed/VAK_CsaShow.h"
#include "runtime/VAK_Error.h"

namespace {

// Eight fading channels, no ports or triggers, one scene of two dark steps of a second.
VAK_ByteArray darkImage(int byteOrder)
{
    constexpr std::size_t kChannels = 8;
    constexpr std::uint16_t kSteps = 2;
    VAK_ByteArray image{0x02, 0x05, 0x00, kChannels / 2 - 1, 0x01, 0x00};
    appendWord(image, 1, byteOrder);
    image.insert(image.end(), 4, 0x00);
    image.insert(image.end(), kChannels, 0x80);
    // A position counted in 16-bit words: with 20 bytes so far it gives 11, the place just after
    // this word.
    appendWord(image, image.size() / 2 + 1, byteOrder);
    appendWord(image, kSteps, byteOrder);
    image.insert(image.end(), 4, 0x00);
    for (int step = 0; step < kSteps; ++step) {
        appendWord(image, 0, byteOrder);
        appendWord(image, 1000 / VAK_CsaStep::kTickMilliseconds, byteOrder);
        image.insert(image.end(), kChannels, 0x00);
    }
    return image;
}

} // namespace

bool VAK_CsaForCsaDevices::writeShow(VAK_CsaShow& show, const std::string&, bool)
{
    VAK_ByteArray image;
    return checkShow(show) && show.exportToByteArray(image, getByteOrder()) && writeShow(image);
}

bool VAK_CsaForCsaDevices::writeShow(const VAK_ByteArray& image)
{
    const std::uint64_t memorySize = readMemorySize();
    // A size of 0 means that the device tells none, so the image goes out without the check.
    const bool isKnown = memorySize != 0;
    if (isKnown && image.size() > memorySize) return refuse(VAK_ShowTooBig);
    return endChange(writeShowImage(image));
}

bool VAK_CsaForCsaDevices::readShowFile(const std::string&, VAK_ByteArray&, const std::string&)
{
    return refuse(VAK_NotSupported);
}

bool VAK_CsaForCsaDevices::readShow(VAK_CsaShow& show)
{
    VAK_ByteArray image;
    return readShowImage(image) && show.loadFromByteArray(image, getByteOrder());
}

bool VAK_CsaForCsaDevices::eraseShow()
{
    return writeShow(darkImage(getByteOrder()));
}
