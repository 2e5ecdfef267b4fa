#pragma once

#include "engine/rig/RigData.h"

#include <compare>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

class IRemoteArt;
struct SpriteAtlas;

// Skins of figures: their own, and those that are made of pictures that come later. Each is made once and then shared
// by all who wear it.
class AtlasSkinGenerator {
public:
    // Calls back once, at once or in a later frame. Without such a skin it is the default one.
    //
    // The sub-skin, one of the figure's own, is worn instead of the default one, and gives other skins what that lacks.
    //
    // Without `useCached` the skin is made again. `overrideAtlasAsset` replaces the pictures of that name.
    void GetSkinAsync(IRemoteArt& art, const RigData& rig, std::string_view skinName, std::string_view subSkinName,
                      std::function<void(const RigSkin&)> onComplete, bool useCached = true,
                      const SpriteAtlas* overrideAtlasAsset = nullptr);

    // Makes a skin without caching it. Pictures that it lacks are taken from the default skin when the figure is drawn.
    static std::unique_ptr<RigSkin> LoadSkin(const RigData& rig, std::string_view skinName,
                                             std::string_view subSkinName, const SpriteAtlas& pictures);

    // The pictures of a cached skin; null when it isn't cached.
    const SpriteAtlas* SkinAtlasAsset(const RigData& rig, std::string_view skinName,
                                      std::string_view subSkinName) const;

    // The figure's own skin for a state, with the hat of what is worn: one still sees who it is.
    const RigSkin& Transform(const RigData& rig, const RigSkin& worn, const RigSkin& into);

private:
    struct SkinKey {
        const RigData* rig;
        std::string skinName;
        std::string subSkinName;

        auto operator<=>(const SkinKey&) const = default;
    };

    struct EntitySkin {
        std::unique_ptr<RigSkin> skin;
        const SpriteAtlas* atlasAsset = nullptr;
    };

    std::map<SkinKey, EntitySkin> _skins;
    std::vector<std::unique_ptr<RigSkin>> _formerSkins; // replaced, but perhaps still worn
};

} // namespace warren
