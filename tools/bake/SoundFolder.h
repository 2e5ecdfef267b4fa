#pragma once

#include "engine/Result.h"

#include <filesystem>
#include <optional>

namespace warren {

// Renders all sounds and music that the JSON files of a folder describe, each into a WAV file with its name. See
// art/README.md for the format.
[[nodiscard]] std::optional<Failure> RenderSoundFolder(const std::filesystem::path& recipes,
                                                       const std::filesystem::path& output);

} // namespace warren
