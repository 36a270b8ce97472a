#pragma once

struct ModelDescription;

namespace Models {

extern const ModelDescription kBront2A;
extern const ModelDescription kBront2B;
extern const ModelDescription kBront2C;

} // namespace Models
