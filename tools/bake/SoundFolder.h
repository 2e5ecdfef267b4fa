#pragma once

#include "engine/Result.h"

#include <filesystem>
#include <optional>

namespace warren {

// Renders every sound and music that the JSON files of a folder describe, each into a WAV file of its name. How they
// are written stands in art/README.md.
[[nodiscard]] std::optional<Failure> RenderSoundFolder(const std::filesystem::path& recipes,
                                                       const std::filesystem::path& output);

} // namespace warren
