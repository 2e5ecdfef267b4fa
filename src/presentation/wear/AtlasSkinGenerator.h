#pragma once

#include "engine/rig/RigData.h"

#include <compare>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

namespace warren {

class IRemoteArt;

// Skins of figures: their own, and those that are made of pictures that come later. Each is made once and then shared
// by all who wear it.
class AtlasSkinGenerator {
public:
    // Calls back once, at once or in a later frame. Without such a skin it is the default one.
    //
    // The sub-skin, one of the figure's own, is worn instead of the default one, and gives other skins what that lacks.
    void GetSkinAsync(IRemoteArt& art, const RigData& rig, std::string_view skinName, std::string_view subSkinName,
                      std::function<void(const RigSkin&)> onComplete);

    // The figure's own skin for a state, with the hat of what is worn: one still sees who it is.
    const RigSkin& Transform(const RigData& rig, const RigSkin& worn, const RigSkin& into);

private:
    struct SkinKey {
        const RigData* rig;
        std::string skinName;
        std::string subSkinName;

        auto operator<=>(const SkinKey&) const = default;
    };

    std::map<SkinKey, std::unique_ptr<RigSkin>> _skins;
};

} // namespace warren
