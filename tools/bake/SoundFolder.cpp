#include "SoundFolder.h"

#include "Parallel.h"
#include "SoundRecipes.h"
#include "engine/sound/AudioWriter.h"

#include <algorithm>

namespace warren {

std::optional<Failure> RenderSoundFolder(const std::filesystem::path& recipes, const std::filesystem::path& output) {
    auto sounds = SoundRecipes::Read(recipes);
    if (!sounds)
        return Failure{sounds.Error()};
    // Starts with the longest sounds, so that no thread still renders one when the others have finished.
    std::ranges::stable_sort(sounds->recipes, std::ranges::greater(),
                             [](const SoundRecipe& recipe) { return recipe.notes.size(); });

    // Deletes sounds whose recipes have been removed.
    std::error_code error;
    std::filesystem::remove_all(output, error);
    std::filesystem::create_directories(output, error);

    std::vector<std::optional<Failure>> failures(sounds->recipes.size());
    ForEachInParallel(sounds->recipes.size(), [&](size_t i) {
        const SoundRecipe& recipe = sounds->recipes[i];
        AudioWriter writer;
        writer.StartWriting(output / (recipe.name + ".wav"), recipe.channels);
        writer.Write(Render(recipe));
        failures[i] = writer.EndWriting();
    });
    const auto failure = std::ranges::find_if(failures, [](const auto& found) { return found.has_value(); });
    return failure == failures.end() ? std::nullopt : *failure;
}

} // namespace warren
