#pragma once

// Drawings of the interfaces, as SVG texts; embedded at build time.
namespace DevicePictures {

extern const char kKavel[]; // Kavel5 and Kavel7
extern const char kKavel8A[];
extern const char kKavel8C[];
extern const char kKavel9[]; // also the Mokki
extern const char kBront1[];
extern const char kBront2A[];
extern const char kBront2BC[];
extern const char kBront3A[];

} // namespace DevicePictures
