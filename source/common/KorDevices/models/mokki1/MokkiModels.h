#pragma once

// The incomplete type is enough for declaring the constant below.
struct ModelDescription;

namespace Models {

extern const ModelDescription kMokki1A;

} // namespace Models
