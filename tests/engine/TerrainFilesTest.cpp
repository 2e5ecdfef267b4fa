/*
 * Cross-checks the shipped ground animations against the shipped sprite sheets. For each skin of
 * an entity, it gathers the sprite names of all its sheets and then looks up the frames of the
 * animations among them.
 */
#include "engine/graphics/SpriteCache.h"
#include "engine/sprites/SpriteAnimationFile.h"

#include <gtest/gtest.h>
#include <set>

namespace warren {

// If a frame's name is misspelt, the ground has a hole, which only shows in some levels.
TEST(TerrainFiles, EveryFrameHasASpriteInEverySkin) {
    const auto sprites = SpriteCache::Load();
    ASSERT_TRUE(sprites) << sprites.Error();
    for (const char* entity :
         {"ground", "ground_corners", "ground_ice", "ground_ice_corners", "ground_breakable", "ground_breakable_ice"}) {
        const auto config = SpriteAnimationFile::Load(entity);
        ASSERT_TRUE(config) << config.Error();
        for (const auto& [skin, sheets] : config->spriteSheetResourcePathsBySkin) {
            // The set starts afresh for each skin, so a sprite of one skin cannot hide a gap in
            // another. The name for an empty frame is added by hand, as it needs no sprite.
            std::set<std::string, std::less<>> names = {std::string(SpriteAnimation::EmptyFrameSpriteName)};
            for (const std::string& sheet : sheets) {
                const SpriteAtlas* atlas = (*sprites)->GetSpriteAtlas(sheet);
                ASSERT_TRUE(atlas) << sheet;
                // Names must be unique across all sheets of a skin, because frames refer to
                // sprites by name alone.
                for (const Sprite& sprite : atlas->sprites)
                    EXPECT_TRUE(names.insert(sprite.name).second) << sprite.name << " is twice in " << skin;
            }
            for (const SpriteAnimation& animation : config->animations) {
                for (const auto& [layer, frames] : animation.frameSpriteNamesByLayerIndex) {
                    for (const std::string& frame : frames)
                        EXPECT_TRUE(names.contains(frame)) << entity << " " << skin << ": " << frame;
                }
            }
        }
    }
}

} // namespace warren
