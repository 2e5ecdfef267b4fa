#pragma once

#include "Synthesizer.h"
#include "engine/Result.h"

#include <filesystem>
#include <map>

namespace warren {

// Everything that a folder of JSON files describes. The recipes point to the instruments.
struct SoundRecipes {
    std::map<std::string, std::vector<SoundLayer>> instruments;
    std::vector<SoundRecipe> recipes;

    static Result<SoundRecipes> Read(const std::filesystem::path& folder);
};

} // namespace warren
