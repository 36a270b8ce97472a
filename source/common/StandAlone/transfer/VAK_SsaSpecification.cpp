/*
 * Makes a set of the model's frequencies without 0, so checkShow refuses a frequency of 0.
 */
#include "StandAlone/transfer/VAK_SsaSpecification.h"

std::set<int> VAK_SsaSpecification::getSupportedFrequencies() const
{
    const SampledLimits::Frequencies& all = getStandAloneLimits().sampled.frequencies;
    std::set<int> frequencies(all.begin(), all.end());
    frequencies.erase(0);
    return frequencies;
}
