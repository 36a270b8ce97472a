#pragma once

struct ModelDescription;

namespace Models {

extern const ModelDescription kBront1A;
extern const ModelDescription kBront1A1K;
extern const ModelDescription kBront1B;

} // namespace Models
