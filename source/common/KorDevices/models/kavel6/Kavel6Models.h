#pragma once

struct ModelDescription;

namespace Models {

extern const ModelDescription kKavel6A;
extern const ModelDescription kKavel6C;

} // namespace Models
