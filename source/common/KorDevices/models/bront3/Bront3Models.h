#pragma once

struct ModelDescription;

namespace Models {

extern const ModelDescription kBront3A;

} // namespace Models
