#pragma once

struct ModelDescription;

namespace Models {

extern const ModelDescription kKavel8A;
extern const ModelDescription kKavel8C;

} // namespace Models
