#include "KorDevices/models/Specifications.h"

#include "KorDevices/models/ModelDescription.h"
#include "KorDevices/models/bront1/Bront1Models.h"
#include "KorDevices/models/bront2/Bront2Models.h"
#include "KorDevices/models/bront3/Bront3Models.h"
#include "KorDevices/models/kavel7/Kavel7Models.h"
#include "KorDevices/models/kavel8/Kavel8Models.h"
#include "KorDevices/models/kavel9/Kavel9Models.h"
#include "StandAlone/transfer/VAK_SsaSpecification.h"

namespace {

constexpr std::pair<int, const ModelDescription*> kModels[] = {
    {VAK_Tables::Kavel7A, &Models::kKavel7A}, {VAK_Tables::Kavel7B, &Models::kKavel7B},
    {VAK_Tables::Kavel8A, &Models::kKavel8A}, {VAK_Tables::Kavel9A, &Models::kKavel9A},
    {VAK_Tables::Kavel9B, &Models::kKavel9B}, {VAK_Tables::Bront1A1K, &Models::kBront1A1K},
    {VAK_Tables::Bront1A, &Models::kBront1A}, {VAK_Tables::Bront1B, &Models::kBront1B},
    {VAK_Tables::Bront2A, &Models::kBront2A}, {VAK_Tables::Bront2B, &Models::kBront2B},
    {VAK_Tables::Bront3A, &Models::kBront3A},
};

template <class Base>
class Specification : public Base
{
public:
    explicit Specification(const StandAloneLimits& limits) : limits(limits) {}

    const StandAloneLimits& getStandAloneLimits() const override { return limits; }

private:
    const StandAloneLimits& limits;
};

const StandAloneLimits* findLimits(int productType)
{
    for (const auto& [type, model] : kModels)
        if (type == productType) return &model->standAlone;
    return nullptr;
}

} // namespace

std::unique_ptr<VAK_CsaSpecification> createCsaSpecification(int productType)
{
    const StandAloneLimits* limits = findLimits(productType);
    return limits ? std::make_unique<Specification<VAK_CsaSpecification>>(*limits) : nullptr;
}

std::unique_ptr<VAK_SsaSpecification> createSsaSpecification(int productType)
{
    const StandAloneLimits* limits = findLimits(productType);
    if (!limits || limits->format != StandAloneLimits::SampledFiles) return nullptr;
    return std::make_unique<Specification<VAK_SsaSpecification>>(*limits);
}
