/*
 * Converts a whole show to the memory image of a device and back. The image holds a 12-byte
 * header, the port table, the time triggers, an option byte for each channel, a table of scene
 * offsets and the scene records. Export checks the limits first and then appends these parts in
 * order. Loading walks the same order but holds the triggers and ports back until the scenes they
 * start exist. stepCapacity() applies the same size rules to an outline.
 */
#include "StandAlone/computed/VAK_CsaShow.h"

#include "runtime/VAK_Error.h"
#include "runtime/VAK_Text.h"

#include <algorithm>

namespace {

constexpr std::uint8_t kShowVersion = 2;
constexpr std::uint8_t kFormatByte = 5;
constexpr std::size_t kHeaderSize = 12;
constexpr std::size_t kPortCount = std::tuple_size_v<VAK_Show::PortTable>;
constexpr std::size_t kKibibyte = 1024;
// 262143 bytes: one more would make 256 KiB, which no longer fits the byte.
constexpr std::size_t kMaxByteSize = (UINT8_MAX + 1) * kKibibyte - 1; // the header counts KiB in a byte
// Word 65535 is byte 131070, the last place at which a scene can begin.
constexpr std::size_t kLastSceneStart = 2 * UINT16_MAX;               // the offset table counts words in 16 bits
constexpr int kTriggerMode = VAK_TimeTrigger::OneByteSceneNumber;

// Places in the header that a reader needs.
constexpr std::size_t kFirstChannelAt = 2;
constexpr std::size_t kChannelCountAt = 3;
constexpr std::size_t kSceneCountAt = 6;
constexpr std::size_t kPortCountAt = 8;
constexpr std::size_t kTriggerCountAt = 9;

} // namespace

VAK_CsaShow::VAK_CsaShow(unsigned channelCount, int firstChannelOffset)
    : VAK_Show("VAK_CsaShow", channelCount, firstChannelOffset)
{
}

void VAK_CsaShow::checkScene(const VAK_CsaScene& scene) const
{
    if (&scene.show() != this) logError("[VAK_CsaScene::checkScene]Show sould be the parent of the scene");
}

std::unique_ptr<VAK_CsaScene> VAK_CsaShow::setScene(unsigned number, std::unique_ptr<VAK_CsaScene> scene)
{
    if (!scene) return nullptr;
    checkScene(*scene);
    // The scene that held this number goes back to the caller. A null scene returned early above,
    // so it can't be used to remove one.
    return std::exchange(numberedScenes[number], std::move(scene));
}

void VAK_CsaShow::clear()
{
    resetChannelSettings();
    numberedScenes.clear();
}

void VAK_CsaShow::setChannelCount(unsigned count)
{
    VAK_Show::setChannelCount(count);
    // The steps keep levels of their own, so they must follow the show's channel count.
    for (const auto& [number, scene] : numberedScenes)
        scene->setChannelCount(count);
}

std::size_t VAK_CsaShow::byteSize() const
{
    // Leaves out the offset table, 2 bytes for each scene; stepCapacity() keeps the two sizes
    // apart as `budgeted` and `written`.
    std::size_t size =
        kHeaderSize + 2 * kPortCount + timeTriggerBytes(collectTimeTriggers(), kTriggerMode) + channelCount();
    for (const auto& [number, scene] : numberedScenes)
        size += scene->byteSize();
    return size;
}

// The number of steps that the outlined show can have in total: the smallest of what the memory,
// the size byte in the header and the reach of the offset table allow.
std::size_t VAK_CsaShow::stepCapacity(const Outline& outline, std::uint64_t memorySize)
{
    const auto stepsIn = [](std::uint64_t room, std::size_t taken, std::size_t stepSize) {
        // The comparison keeps the unsigned difference from wrapping when the fixed parts alone
        // fill the room.
        return room > taken ? std::size_t((room - taken) / stepSize) : 0;
    };
    // Rounded up to even, as exportToByteArray() does: 511 channels count as 512.
    const std::size_t channels = outline.channels + outline.channels % 2;
    const std::size_t step = VAK_CsaStep::kHeadSize + channels;
    const std::size_t budgeted =
        kHeaderSize + 2 * kPortCount + outline.triggerBytes + channels + VAK_CsaScene::kHeadSize * outline.scenes;
    const std::size_t written = budgeted + 2 * outline.scenes; // with the offset table

    // The memory is measured against the bytes written, offset table included. The header's limit
    // is measured against the budget without that table but with spare bytes for each step.
    const std::size_t capacity =
        std::min(stepsIn(memorySize, written, step), stepsIn(kMaxByteSize, budgeted, step + VAK_CsaStep::kSpareSize));
    // A single scene has no steps ahead of it that could push its start out of reach.
    if (outline.scenes < 2) return capacity;
    // Only what lies ahead of the last scene counts for its start, so its own head is taken off
    // and its own steps are added back below: if 200 steps fit ahead and it has 30, the limit is
    // 230.
    const std::size_t beforeLastScene = stepsIn(kLastSceneStart, written - VAK_CsaScene::kHeadSize, step);
    return std::min(capacity, beforeLastScene + outline.stepsOfLastScene);
}

// Returns false in each case, so that a failed check can log, set the error and leave in one
// statement.
bool VAK_CsaShow::refuseExport(int error, const char* reason) const
{
    logError(std::string("[VAK_CsaShow::exportToByteArray] ") + reason);
    createError(error);
    return false;
}

bool VAK_CsaShow::exportToByteArray(VAK_ByteArray& image, int byteOrder)
{
    // Scenes are found by their offset in words, so every record has an even length.
    setChannelCount(channelCount() + channelCount() % 2);
    // Measured after the rounding above, which can lengthen the steps. The three refusals that
    // follow come before the first byte is appended, so they leave the image as it was.
    const std::size_t size = byteSize();
    if (size > kMaxByteSize) return refuseExport(VAK_ShowTooBig, "Show is is bigger than 255*1024 !!");
    if (sceneCount() > UINT16_MAX) return refuseExport(VAK_TooManyScenes, "There is more than 65535 scenes!!");
    const std::vector<VAK_TimeTrigger*> triggers = collectTimeTriggers();
    if (triggers.size() > UINT8_MAX)
        return refuseExport(VAK_TooManyTimeTriggers, "There is more than 255 time trigger!!");

    image.reserve(size);
    image.push_back(kShowVersion);
    image.push_back(kFormatByte);
    // Halved to fit a byte: channel offset 101 is stored as 50, and loading turns it back into 2 *
    // 50 + 1.
    image.push_back((std::uint32_t(firstChannelOffset) - 1) >> 1);
    // Counts pairs less one, so 2 to 512 channels fit a byte: 512 is stored as 255.
    image.push_back(channelCount() / 2 - 1);
    // Whole KiB, rounded down but at least 1: 700 bytes give 1, and 5000 give 4.
    image.push_back(std::max<std::size_t>(size / kKibibyte, 1));
    image.push_back(0);
    appendWord(image, sceneCount(), byteOrder);
    image.push_back(kPortCount);
    image.push_back(triggers.size());
    appendWord(image, timeTriggerBytes(triggers, kTriggerMode), byteOrder);

    for (const std::uint16_t number : portSceneTable())
        appendWord(image, number, byteOrder);
    for (const VAK_TimeTrigger* trigger : triggers)
        if (!trigger->exportToByteArray(image, kTriggerMode)) return false;
    for (unsigned channel = 0; channel < channelCount(); ++channel)
        image.push_back(channelSetting(channel).toOptionByte());
    return exportScenes(image, byteOrder);
}

bool VAK_CsaShow::exportScenes(VAK_ByteArray& image, int byteOrder) const
{
    std::size_t entry = image.size();
    // Makes room for the table first, because a scene's offset is known only once the scenes
    // before it are written.
    image.resize(image.size() + 2 * sceneCount());
    for (const auto& [number, scene] : numberedScenes) {
        // Limits where a scene begins, not where it ends, so the last one may reach past this
        // point.
        if (image.size() > kLastSceneStart)
            return refuseExport(VAK_ShowTooBig, "A scene begins beyond the offset table's reach");
        // Counts words from the start of the image: a scene at byte 1000 is entered as 500. The
        // image must therefore be empty when the export starts, and each scene must begin at an
        // even byte.
        setWord(image, entry, image.size() / 2, byteOrder);
        entry += 2;
        if (!scene->exportToByteArray(image, byteOrder)) return false;
    }
    return true;
}

bool VAK_CsaShow::refuseImage(int check, std::size_t position, const VAK_ByteArray& image) const
{
    // The check number shows in the log which of the bounds checks refused the image.
    logError(formatString("[VAK_CsaShow::loadFromByteArray] parse error %d, index:%zu ,data.size:%zu", check, position,
                          image.size()));
    createError(VAK_ShowLoadFailed);
    return false;
}

bool VAK_CsaShow::loadFromByteArray(const VAK_ByteArray& image, int byteOrder, std::size_t start)
{
    if (!hasBytes(image, start, kHeaderSize)) return refuseImage(1, start, image);
    // Comes before clear(), so a wrong version leaves the show as it was. A failure further down
    // leaves it partly loaded.
    if (image[start] != kShowVersion) {
        createError(VAK_WrongShowVersion);
        return false;
    }
    clear();
    firstChannelOffset = 2 * image[start + kFirstChannelAt] + 1;
    // Must precede the reading of options and scenes: it sets how many option bytes follow. A
    // stored 255 means 512 channels.
    setChannelCount(2 * image[start + kChannelCountAt] + 2);

    const std::size_t portTable = start + kHeaderSize;
    const std::size_t portCount = image[start + kPortCountAt];
    if (!hasBytes(image, portTable, 2 * portCount + 1)) return refuseImage(2, portTable, image);
    std::size_t position = portTable + 2 * portCount;

    // Triggers lie ahead of the scenes in the image but belong to them, so they wait here until
    // the scenes are loaded.
    Slots<VAK_TimeTrigger> triggers;
    for (unsigned i = 0; i < image[start + kTriggerCountAt]; ++i) {
        // A trigger that can't be read is logged and left out; loading goes on with the next.
        if (auto trigger = VAK_TimeTrigger::createFromByteArray(image, position, kTriggerMode))
            triggers.push_back(std::move(trigger));
        else
            logError("[VAK_CsaShow::loadFromByteArray]Unable to load a TimeTrger");
    }

    if (!hasBytes(image, position, channelCount() + 1)) return refuseImage(3, position, image);
    for (unsigned channel = 0; channel < channelCount(); ++channel)
        channelSetting(channel).setOptionByte(image[position++]);

    if (!loadScenes(image, byteOrder, start, position, wordAt(image, start + kSceneCountAt, byteOrder))) return false;
    // A trigger whose scene number leads to no scene is dropped.
    for (auto& trigger : triggers)
        if (VAK_CsaScene* started = scene(trigger->sceneIndex())) started->addTimeTrigger(std::move(trigger));
    // Ports count from 1, so the table's first entry belongs to port 1. Entries that lead to no
    // scene are passed over.
    for (std::size_t port = 0; port < portCount; ++port)
        if (VAK_CsaScene* started = scene(wordAt(image, portTable + 2 * port, byteOrder))) started->setPort(port + 1);
    return true;
}

bool VAK_CsaShow::loadScenes(const VAK_ByteArray& image, int byteOrder, std::size_t start, std::size_t table,
                             unsigned count)
{
    std::size_t stepBytes = 0;
    // Scenes get the numbers 1 to `count` in the order of the table.
    for (unsigned number = 1; number <= count; ++number, table += 2) {
        if (!hasBytes(image, table, 2)) return refuseImage(4, table, image);
        auto scene = std::make_unique<VAK_CsaScene>(*this);
        // Table entries count words from the start of the show, which may lie anywhere in the
        // image.
        if (!scene->loadFromByteArray(image, byteOrder, start + 2 * wordAt(image, table, byteOrder))) return false;
        // A damaged table whose entries all name one long record would otherwise fill the computer's memory.
        if (scene->hasSteps()) stepBytes += scene->stepCount() * scene->step(0)->recordSize();
        // Steps of honest records can't take more bytes than the image has. If each entry names
        // the same 1000 bytes of steps in an image of 20000, loading stops at the 21st scene.
        if (stepBytes > image.size()) return refuseImage(5, table, image);
        numberedScenes[number] = std::move(scene);
    }
    return true;
}
