#pragma once

#include "BakedAnimation.h"

#include "engine/Result.h"

#include <filesystem>
#include <optional>

namespace warren {

// Writes one file for each entity into a folder below `content`.
[[nodiscard]] std::optional<Failure> WriteSpriteAnimations(const BakedEntities& entities,
                                                           const std::filesystem::path& content);

} // namespace warren
