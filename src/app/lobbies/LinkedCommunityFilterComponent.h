#pragma once

#include "app/lobbies/LobbyPortal.h"
#include "core/StringExtensions.h"

namespace warren {

class LevelView;

// Leads to levels of other players that match a filter, such as "recommended".
class LinkedCommunityFilterComponent final : public LobbyPortal {
public:
    static std::string GetTileObjectIdForFilter(std::string_view filter) {
        return "community_play." + StringExtensions::ToSnakeCase(filter);
    }
    static std::string GetFilterFromTileObjectId(std::string_view id) { return LinkOf(id); }
    // Gives the portal the skin of its filter, if there is one.
    static void Dress(const LevelView& level, const LevelEntity& portal);

private:
    void Dress() override;
    void OnPlayerEntered() override;
    Routine PlayCommunityLevel(std::string filter);
    bool RemovesOthers() const override { return false; }
};

} // namespace warren
