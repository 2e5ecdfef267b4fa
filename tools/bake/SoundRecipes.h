#pragma once

#include "Synthesizer.h"
#include "engine/Result.h"

#include <filesystem>
#include <map>

namespace warren {

// All instruments and sounds that the JSON files of a folder describe. The recipes point to the instruments.
struct SoundRecipes {
    std::map<std::string, std::vector<SoundLayer>> instruments;
    std::vector<SoundRecipe> recipes;

    static Result<SoundRecipes> Read(const std::filesystem::path& folder);
};

} // namespace warren
