#pragma once

// Drawings of the interfaces, as SVG texts; embedded at build time.
namespace DevicePictures {

extern const char* const kKavel;

} // namespace DevicePictures
