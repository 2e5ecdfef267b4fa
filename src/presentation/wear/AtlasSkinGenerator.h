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

// Creates the skins of figures, from the rig itself or from sprites that may have to be downloaded. Each skin is
// created once and shared by all figures.
class AtlasSkinGenerator {
public:
    // Calls `onComplete` once, immediately or in a later frame. If the skin doesn't exist, passes the default one.
    //
    // `subSkinName` names one of the rig's own skins, which replaces the default skin. Other skins get those of its
    // sprites that the default skin lacks, such as a hat.
    //
    // If `useCached` is false, creates the skin again. If `overrideAtlasAsset` is given, takes the sprites from that
    // atlas.
    void GetSkinAsync(IRemoteArt& art, const RigData& rig, std::string_view skinName, std::string_view subSkinName,
                      std::function<void(const RigSkin&)> onComplete, bool useCached = true,
                      const SpriteAtlas* overrideAtlasAsset = nullptr);

    // Creates a skin without caching it. Sprites that it lacks are taken from the default skin
    // when the figure is drawn.
    static std::unique_ptr<RigSkin> LoadSkin(const RigData& rig, std::string_view skinName,
                                             std::string_view subSkinName, const SpriteAtlas& pictures);

    // The atlas of a cached skin; null if the skin isn't cached.
    const SpriteAtlas* SkinAtlasAsset(const RigData& rig, std::string_view skinName,
                                      std::string_view subSkinName) const;

    // Returns the skin for a state, such as "charmed", and adds the hat of the worn skin, so that the
    // player stays recognisable.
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
    std::vector<std::unique_ptr<RigSkin>> _formerSkins; // replaced skins that figures may still wear
};

} // namespace warren
