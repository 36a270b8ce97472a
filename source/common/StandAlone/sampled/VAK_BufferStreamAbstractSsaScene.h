#pragma once

#include "StandAlone/show/VAK_ByteArray.h"
#include "runtime/VAK_Object.h"
#include "runtime/VAK_StreamBuffer.h"

class VAK_AbstractSsaScene;

// The values file of a scene, sampled while it is read, so that a scene of any length takes two frames of memory. The
// file is a row of blocks: how many frames in a row show the same levels, then those levels.
class VAK_BufferStreamAbstractSsaScene : public VAK_StreamBuffer, public VAK_Object
{
public:
    // Without `runLength` every frame gets a block.
    VAK_BufferStreamAbstractSsaScene(const VAK_AbstractSsaScene& scene, bool runLength);

    // Of what has been read so far.
    std::uint32_t blockCount() const { return blocks; }

protected:
    int_type underflow() override;

private:
    void sample();

    const VAK_AbstractSsaScene& scene;
    const bool runLength;
    const std::uint64_t frameCount;
    std::uint64_t frameNumber = 0; // of `frame`, the first that no block has taken
    VAK_ByteArray frame;
    VAK_ByteArray block;
    std::uint32_t blocks = 0;
};
