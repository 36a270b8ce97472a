/*
 * Streams a scene as blocks, each a two-byte count and one frame of levels. The constructor
 * samples the first frame, and underflow() packs the waiting frame with its equal successors and
 * hands the block to the reader. The number of blocks is therefore final only once the stream has
 * been read to its end.
 */
#include "StandAlone/sampled/VAK_BufferStreamAbstractSsaScene.h"

#include "StandAlone/sampled/VAK_SsaShow.h"

#include <algorithm>

namespace {

constexpr std::size_t kCountSize = 2;

} // namespace

VAK_BufferStreamAbstractSsaScene::VAK_BufferStreamAbstractSsaScene(const VAK_AbstractSsaScene& scene, bool runLength)
    : VAK_Object("VAK_BufferStreamAbstractSsaScene"), scene(scene), runLength(runLength),
      frameCount(scene.sampledShow().framesIn(scene.duration())), frame(scene.channelCount()),
      block(kCountSize + frame.size())
{
    sample();
}

void VAK_BufferStreamAbstractSsaScene::sample()
{
    // At 40 frames a second, frame 3 is taken at 3 * 1000 / 40 = 75 ms. A frequency of 0 gives no
    // frames, so the test also prevents a division by zero.
    if (frameNumber < frameCount) scene.getValuesAt(frame.data(), frameNumber * 1000 / scene.sampledShow().frequency());
}

VAK_BufferStreamAbstractSsaScene::int_type VAK_BufferStreamAbstractSsaScene::underflow()
{
    if (frameNumber >= frameCount) return traits_type::eof();
    if (blocks == UINT32_MAX) {
        logError("[VAK_BufferStreamAbstractSsaScene::underflow()]stepCount reach -1, Scene export is interupted");
        return traits_type::eof();
    }

    const auto levels = block.begin() + kCountSize;
    std::copy(frame.begin(), frame.end(), levels);
    std::uint16_t repeats = 0;
    // Sampling runs one frame ahead, so the frame that ends a run waits in `frame` for the next
    // block. The count is a word: 70000 equal frames become blocks of 65535 and 4465.
    do {
        ++repeats;
        ++frameNumber;
        sample();
    } while (runLength && frameNumber < frameCount && repeats < UINT16_MAX &&
             std::equal(frame.begin(), frame.end(), levels));
    setWord(block, 0, repeats, LowByteFirst);

    ++blocks;
    setMemory(block.data(), block.size());
    return block.front();
}
