#pragma once

struct ModelDescription;

namespace Models {

extern const ModelDescription kKavel7A;
extern const ModelDescription kKavel7B;
extern const ModelDescription kKavel7C;

} // namespace Models
