#pragma once

#include <cstdint>

class VAK_SsaShow;
class VAK_Writer;

// The display of the Bront3A has no font: every text that it shows is a picture in its storage. Both operations report
// one progress step for each file, and stop at the first that fails.
namespace DisplayPictures {

constexpr std::uint32_t kNamePictureCount = 2;
// One picture with the names of the scenes and one with those of the zones. Fails with VAK_MissingFont without the
// library's font.
bool writeNames(const VAK_SsaShow& show, VAK_Writer& writer, std::uint32_t& step, std::uint32_t total);

// The labels of the keys in Chinese, Japanese and Russian.
bool writeLabels(VAK_Writer& writer, std::uint32_t& step, std::uint32_t total);

} // namespace DisplayPictures
