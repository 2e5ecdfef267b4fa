/*
 * Supplies the art of worn items from local resources under bundles/, either as an atlas of
 * sprites or as an effect described in JSON. Both methods call back before they return, so a
 * caller must have its own state ready beforehand.
 */
#include "presentation/wear/LocalArt.h"

#include "core/Logger.h"
#include "engine/Record.h"
#include "engine/RecordJson.h"
#include "engine/Resources.h"
#include "engine/graphics/SpriteCache.h"

namespace warren {

// Only the particles are required. The other fields may be left out, because RingEffect has
// defaults for them, such as the bone "body".
template<> Record<RingEffect> Describe() {
    return {
        {"particles", &RingEffect::particles, Field::Required},
        {"boneToFollow", &RingEffect::boneToFollow},
        {"sortFudge", &RingEffect::sortFudge},
        {"sortingLayerName", &RingEffect::sortingLayerName},
        {"useStaticSortingOrder", &RingEffect::useStaticSortingOrder},
        {"audioClip", &RingEffect::audioClip},
    };
}

void LocalArt::LoadPictures(std::string_view name, std::function<void(const SpriteAtlas*)> onLoaded) {
    onLoaded(_sprites.GetSpriteAtlas("bundles/" + std::string(name)));
}

void LocalArt::LoadEffect(std::string_view name, std::function<void(const std::optional<RingEffect>&)> onLoaded) {
    const std::string file = "bundles/" + std::string(name) + ".json";
    std::string json;
    std::optional<RingEffect> effect;
    if (!Resources::Read(file, json)) {
        if (Result<RingEffect> read = ReadEffect(json))
            effect = std::move(*read);
        else
            LogError(*this, "Failed to load asset " + file + ": " + read.Error());
    }
    // Reached on each path, so that the caller gets exactly one answer, which is empty if the JSON
    // is invalid.
    onLoaded(effect);
}

Result<RingEffect> LocalArt::ReadEffect(std::string_view json) {
    return FromJson<RingEffect>(json);
}

} // namespace warren
