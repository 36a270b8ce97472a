#pragma once

#include "StandAlone/transfer/VAK_CsaSpecification.h"

#include <set>

class VAK_SsaShow;
class VAK_Writer;

// The limits of a memory that keeps a sampled file set, and the files that a model adds to the set.
class VAK_SsaSpecification : public virtual VAK_CsaSpecification
{
public:
    unsigned getScenesPerPage() const { return getStandAloneLimits().sampled.scenesPerPage; }
    unsigned getMaxPages() const { return getStandAloneLimits().sampled.maxPages; }
    unsigned getMaxZones() const { return getStandAloneLimits().sampled.maxZones; }
    // Virtual for the models on which it depends on the firmware.
    virtual int getFileSetVersion() { return getStandAloneLimits().sampled.fileSetVersion; }
    std::set<int> getSupportedFrequencies() const;
    bool isEmptyPageOrSceneAllowed() const { return getStandAloneLimits().sampled.emptyPageOrSceneAllowed; }
    // The page stride.
    unsigned getMaxScenesPerPage() const { return getStandAloneLimits().sampled.pageStride; }

    // Files in the show's folder, written after the show's own, and the progress steps that they take.
    virtual std::uint32_t getExtraStepCount(const VAK_SsaShow&) { return 0; }
    virtual bool exportExtraFiles(const VAK_SsaShow&, VAK_Writer&, std::uint32_t& /*counter*/, std::uint32_t /*total*/)
    {
        return true;
    }
    // Files at the root of the storage, written last.
    virtual std::uint32_t getRootStepCount() { return 0; }
    virtual bool exportRootFiles(VAK_Writer&, std::uint32_t& /*counter*/, std::uint32_t /*total*/) { return true; }
};
