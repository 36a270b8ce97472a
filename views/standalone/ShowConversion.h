// Between the show that the user edits and the computed show that an interface keeps.
#pragma once

#include <memory>

class CORVShow;
class VAK_CsaShow;
class VAK_CsaSpecification;

namespace ShowConversion {

// The enabled scenes with the channels 1 to `lastChannel`. Scenes and time triggers beyond the model's limits are left
// out. Needs the playback mutex; the result refers to nothing of the show.
std::unique_ptr<VAK_CsaShow> toComputedShow(const CORVShow& show, int lastChannel, const VAK_CsaSpecification& model);

// What an image holds: steps on free channels, loops, next scenes and triggers, but no names and no fixtures. Any
// thread.
std::unique_ptr<CORVShow> fromComputedShow(const VAK_CsaShow& computed);

} // namespace ShowConversion
