#pragma once

#include "admin/toolkit/IconSelector.h"
#include "engine/PerGame.h"

#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

// Where the administrator was in the kingdom: he comes back from building and trying levels to the same page.
struct KingdomManagerContext {
    std::string realmId = {};
    std::string packId = {};
    std::string levelId = {};
    std::vector<std::string> levelIds = {}; // of the pack, in their order

    static KingdomManagerContext& Instance() {
        static PerGame<KingdomManagerContext> context;
        return *context;
    }

    // Over everything else, to choose a picture by its name: every icon of the game, and every thing in the builder.
    static void DisplayIconSelector(const Component& caller, IconSelector::OnSelect onIconNameSelected);
    static void DismissIconSelector(const Component& caller);

    // The level of the pack that comes after it, or before it; after the last comes the first. Empty without a pack.
    std::string LevelBeside(std::string_view id, bool isForward) const {
        const size_t count = levelIds.size();
        for (size_t i = 0; i < count; ++i) {
            if (levelIds[i] == id)
                return levelIds[(i + (isForward ? 1 : count - 1)) % count];
        }
        return count > 0 ? levelIds.front() : std::string();
    }
};

} // namespace warren
