#include "presentation/wear/AtlasSkinGenerator.h"

#include "engine/graphics/SpriteCache.h"
#include "presentation/wear/IRemoteArt.h"

#include <algorithm>

namespace warren {

namespace {

// Shadow and glow look the same in all skins.
bool HasSkins(const RigData::Slot& slot) {
    return slot.name != "shadow" && slot.name != "glow";
}

// The sprites for one side of a figure. All sides share an atlas, such as rabbit_NAME_Atlas, in which the names of
// sprites begin with the side, as in "front_head".
struct Side {
    std::string entityName;
    std::string prefix; // prefix of the sprites' names
};

Side SideOf(const std::string& rigName) {
    // A rabbit or a ring for sale has a rig of its own, but uses the sprites of the worn one.
    if (rigName == "rabbit_for_sale")
        return {"rabbit", "front_"};
    if (rigName == "ring_for_sale")
        return {"ring", ""};
    for (const std::string side : {"front", "back", "side"}) {
        if (rigName.ends_with("_" + side))
            return {rigName.substr(0, rigName.size() - side.size() - 1), side + "_"};
    }
    return {rigName, ""};
}

// Copies the sprites that the default skin lacks, such as a hat, from `from` to `skin`. Doesn't replace those that
// `skin` already has.
void AddExtras(RigSkin& skin, const RigSkin& from, size_t slot, const RigData& rig) {
    for (const auto& [name, sprite] : from.attachmentsBySlot[slot]) {
        if (!rig.skins.front().attachmentsBySlot[slot].contains(name))
            skin.attachmentsBySlot[slot].emplace(name, sprite);
    }
}

} // namespace

std::unique_ptr<RigSkin> AtlasSkinGenerator::LoadSkin(const RigData& rig, std::string_view skinName,
                                                      std::string_view subSkinName, const SpriteAtlas& pictures) {
    const std::string prefix = SideOf(rig.name).prefix;
    const RigSkin* subSkin = rig.FindSkin(subSkinName);
    auto skin = std::make_unique<RigSkin>();
    skin->name = skinName;
    skin->attachmentsBySlot.resize(rig.slots.size());
    for (size_t i = 0; i < rig.slots.size(); ++i) {
        if (!HasSkins(rig.slots[i]))
            continue;
        if (subSkin)
            AddExtras(*skin, *subSkin, i, rig);
        for (const Sprite& sprite : pictures.sprites) {
            if (sprite.name.starts_with(prefix))
                skin->attachmentsBySlot[i][sprite.name.substr(prefix.size())] = &sprite;
        }
    }
    return skin;
}

void AtlasSkinGenerator::GetSkinAsync(IRemoteArt& art, const RigData& rig, std::string_view skinName,
                                      std::string_view subSkinName, std::function<void(const RigSkin&)> onComplete,
                                      bool useCached, const SpriteAtlas* overrideAtlasAsset) {
    const RigSkin* own = rig.FindSkin(skinName);
    if (own == &rig.skins.front() && rig.FindSkin(subSkinName))
        own = rig.FindSkin(subSkinName);
    if (own) {
        onComplete(*own);
        return;
    }
    SkinKey key{&rig, std::string(skinName), std::string(subSkinName)};
    if (const auto made = _skins.find(key); made != _skins.end() && useCached) {
        onComplete(*made->second.skin);
        return;
    }
    const std::string atlasName = SideOf(rig.name).entityName + "_" + key.skinName + "_Atlas";
    auto make = [this, key, useCached, onComplete = std::move(onComplete)](const SpriteAtlas* pictures) {
        const RigData& figure = *key.rig;
        if (!pictures) {
            onComplete(figure.skins.front());
            return;
        }
        // Reuses the skin if another request has created it in the meantime, unless `useCached` is false.
        EntitySkin& made = _skins[key];
        if (!made.skin || !useCached) {
            if (made.skin)
                _formerSkins.push_back(std::move(made.skin));
            made = {LoadSkin(figure, key.skinName, key.subSkinName, *pictures), pictures};
        }
        onComplete(*made.skin);
    };
    if (overrideAtlasAsset)
        make(overrideAtlasAsset);
    else
        art.LoadPictures(atlasName, std::move(make));
}

const SpriteAtlas* AtlasSkinGenerator::SkinAtlasAsset(const RigData& rig, std::string_view skinName,
                                                      std::string_view subSkinName) const {
    const auto made = _skins.find({&rig, std::string(skinName), std::string(subSkinName)});
    return made == _skins.end() ? nullptr : made->second.atlasAsset;
}

const RigSkin& AtlasSkinGenerator::Transform(const RigData& rig, const RigSkin& worn, const RigSkin& into) {
    std::unique_ptr<RigSkin>& skin = _skins[{&rig, into.name, worn.name}].skin;
    if (!skin) {
        skin = std::make_unique<RigSkin>(into);
        for (size_t i = 0; i < rig.slots.size(); ++i)
            AddExtras(*skin, worn, i, rig);
    }
    return *skin;
}

} // namespace warren
