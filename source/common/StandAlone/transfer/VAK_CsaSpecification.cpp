/*
 * Builds a new scene index from the model's limits on each call, which the caller owns; page size
 * and stride count for sampled files only.
 */
#include "StandAlone/transfer/VAK_CsaSpecification.h"

#include "StandAlone/show/VAK_SceneIndex.h"

std::unique_ptr<VAK_SceneIndex> VAK_CsaSpecification::createSceneIndex() const
{
    const StandAloneLimits& limits = getStandAloneLimits();
    if (limits.format != StandAloneLimits::SampledFiles)
        return std::make_unique<VAK_SimpleSceneIndex>(limits.maxScenes);
    return std::make_unique<VAK_PageSceneIndex>(limits.maxScenes, limits.sampled.scenesPerPage,
                                                limits.sampled.pageStride);
}
