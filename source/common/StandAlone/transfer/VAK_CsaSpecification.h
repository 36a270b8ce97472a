#pragma once

#include "StandAlone/StandAloneLimits.h"

#include <memory>

class VAK_SceneIndex;

// The limits of a model's stand-alone memory. A virtual base of the stand-alone interfaces: the model implements
// getStandAloneLimits, and the interface checks shows against what it returns.
class VAK_CsaSpecification
{
public:
    virtual ~VAK_CsaSpecification() = default;

    virtual const StandAloneLimits& getStandAloneLimits() const = 0;

    // 1: one computed image, 2: a sampled file set.
    int getShowFormatVersion() const { return getStandAloneLimits().format; }
    unsigned getMaxScenes() const { return getStandAloneLimits().maxScenes; }
    unsigned getMaxTimeTriggers() const { return getStandAloneLimits().maxTimeTriggers; }
    unsigned getMaxChannels() const { return getStandAloneLimits().maxChannels; }
    unsigned getMaxPortScenes() const { return getStandAloneLimits().maxPortScenes; }
    VAK_ByteOrder getByteOrder() const { return getStandAloneLimits().byteOrder; }
    std::uint64_t getNominalMemorySize() const { return getStandAloneLimits().nominalMemorySize; }

    // Numbers the scenes as the model does: in pages where it keeps files, else from 1 on.
    std::unique_ptr<VAK_SceneIndex> createSceneIndex() const;
};
