#pragma once

struct ModelDescription;

namespace Models {

extern const ModelDescription kKavel5A;
extern const ModelDescription kKavel5C;
extern const ModelDescription kKavel5D;

} // namespace Models
