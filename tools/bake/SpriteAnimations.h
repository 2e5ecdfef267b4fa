#pragma once

#include "BakedAnimation.h"

#include "engine/Result.h"

#include <filesystem>
#include <optional>

namespace warren {

// One file for each entity, below the content.
[[nodiscard]] std::optional<Failure> WriteSpriteAnimations(const BakedEntities& entities,
                                                           const std::filesystem::path& content);

} // namespace warren
