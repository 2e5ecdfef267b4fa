#pragma once

#include "admin/toolkit/IconSelector.h"
#include "engine/PerGame.h"

#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

// Remembers the page on which the administrator was. The page opens again after a level has been built or tried.
struct KingdomManagerContext {
    std::string realmId = {};
    std::string packId = {};
    std::string levelId = {};
    std::vector<std::string> levelIds = {}; // all levels of the pack, in order

    static KingdomManagerContext& Instance() {
        static PerGame<KingdomManagerContext> context;
        return *context;
    }

    // Opens a selector for the name of an icon or a builder item, over everything else.
    static void DisplayIconSelector(const Component& caller, IconSelector::OnSelect onIconNameSelected);
    static void DismissIconSelector(const Component& caller);

    // The next or previous level of the pack; after the last one comes the first. Empty if there is no pack.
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
