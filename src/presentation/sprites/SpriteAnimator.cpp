/*
 * Plays animations made of several layers that share one clock and one frame index. SetAnimation()
 * replaces the state, and Update() and SetAnimationTime() move its index. SetLayerSprites() then
 * looks up the sprite and offset of each layer for the current skin, and drawing reads nothing but
 * the layers. The cache is filled on demand; an animator without a cache finds no animations, so
 * SetAnimation() fails.
 */
#include "presentation/sprites/SpriteAnimator.h"

#include "core/Logger.h"
#include "presentation/LevelSorting.h"
#include "presentation/sprites/SpriteAnimationCache.h"

#include <algorithm>
#include <utility>

namespace warren {

namespace {

constexpr float PixelsPerTile = 200; // scale of the offsets in the files

} // namespace

void SpriteAnimator::SetSkin(std::string_view name) {
    skin = name;
    if (state)
        SetLayerSprites();
}

bool SpriteAnimator::SetAnimation(std::string_view name, bool loop, float animationTime,
                                  std::function<void()> onComplete) {
    // Comes before any change, so that a failure leaves the former animation running. It also
    // creates the layers, which the loop below needs.
    auto animation = GetAnimation(name);
    if (!animation) {
        LogWarning(*this, "SetAnimation: " + std::string(name) + " cannot be found for " + entityName);
        return false;
    }
    state.emplace();
    state->framesCount = animation->GetMaxLayerFramesCount();
    state->timePerFrame = animation->timePerFrame;
    state->loop = loop;
    state->onComplete = std::move(onComplete);
    state->animation = std::move(animation);
    for (size_t i = 0; i < layers.size(); ++i) {
        // A layer is still if no two neighbouring names differ: "a, a, a" is still, "a, a, b"
        // isn't. A layer without names in this animation counts as still too.
        const auto names = state->animation->frameSpriteNamesByLayerIndex.find(static_cast<int32_t>(i));
        layers[i].isStill = names == state->animation->frameSpriteNamesByLayerIndex.end() ||
                            std::ranges::adjacent_find(names->second, std::not_equal_to()) == names->second.end();
    }
    // The default index 0 makes SetAnimationTime() set the sprites even if the index doesn't
    // change. Without it, those of the former animation could remain.
    if (animationTime == 0)
        SetLayerSprites();
    else
        SetAnimationTime(animationTime, 0);
    return true;
}

std::shared_ptr<const SpriteAnimation> SpriteAnimator::GetAnimation(std::string_view name) {
    LoadAnimationsIfNeeded();
    return _cache ? _cache->GetAnimation(entityName, name, skin) : nullptr;
}

void SpriteAnimator::SetAnimationTime(float animationTime, std::optional<int> defaultFrameIndex) {
    if (!state)
        return;
    const int former = state->currentFrameIndex;
    state->SetTime(animationTime);
    if (state->currentFrameIndex != former || defaultFrameIndex)
        SetLayerSprites(defaultFrameIndex);
}

void SpriteAnimator::SetTimeScale(float timeScale) {
    if (state)
        state->timeScale = timeScale;
}

void SpriteAnimator::Update(float seconds) {
    if (Advance(state, seconds))
        SetLayerSprites();
}

void SpriteAnimator::LoadAnimationsIfNeeded() {
    if (_cache && !skin.empty() && !_cache->IsLoaded(entityName, skin))
        _cache->Load(entityName, skin);
    // Layers are created once and outlast changes of skin and animation. While the cache doesn't
    // know the entity, the list stays empty and this is tried again.
    if (_cache && layers.empty()) {
        for (const SpriteAnimationLayer& layer : _cache->GetLayers(entityName))
            layers.emplace_back().sortingLayerID = layer.sortingLayerID;
    }
}

void SpriteAnimator::SetLayerSprites(std::optional<int> defaultFrameIndex) {
    LoadAnimationsIfNeeded();
    const SpriteAnimation& animation = *state->animation;
    // A skin's own table replaces the general one entirely: a sprite that it lacks gets no offset,
    // even if the general table has one.
    const auto ofSkin = animation.offsetBySpriteNameBySkinName.find(skin);
    const auto& offsets =
        ofSkin == animation.offsetBySpriteNameBySkinName.end() ? animation.offsetBySpriteName : ofSkin->second;
    for (size_t i = 0; i < layers.size(); ++i) {
        const auto names = animation.frameSpriteNamesByLayerIndex.find(static_cast<int32_t>(i));
        if (names == animation.frameSpriteNamesByLayerIndex.end())
            continue;
        auto frame = static_cast<size_t>(state->currentFrameIndex);
        // At index 4, a layer with 3 frames shows frame 0 if the default is 0, and keeps its
        // sprite if there is none.
        if (frame >= names->second.size() && defaultFrameIndex)
            frame = static_cast<size_t>(*defaultFrameIndex);
        if (frame >= names->second.size())
            continue;
        const std::string& name = names->second[frame];
        // The name for an empty frame is handled here, so that the cache doesn't look for it and
        // report it as missing.
        layers[i].sprite =
            name == SpriteAnimation::EmptyFrameSpriteName ? nullptr : _cache->GetSpriteFrame(entityName, name, skin);
        const auto offset = offsets.find(name);
        // An offset of 50 in the file becomes 50 / 200 = 0.25 tiles.
        layers[i].offset = offset == offsets.end() ? Vector2() : offset->second * (1 / PixelsPerTile);
    }
}

void SpriteAnimator::Draw(DrawList& list, Vector2 center, StaticSortingOrder onTerrain, Color color) const {
    for (size_t i = 0; i < layers.size(); ++i)
        DrawLayer(i, list, center, onTerrain, color);
}

void SpriteAnimator::DrawLayer(size_t index, DrawList& list, Vector2 center, StaticSortingOrder onTerrain,
                               Color color) const {
    const Layer& layer = layers[index];
    if (!layer.sprite || !layer.isActive)
        return;
    DrawOrder order{layer.sortingLayerID, static_cast<int32_t>(onTerrain)};
    // On terrain, all layers get the same order. Elsewhere the index is added to the order for the
    // row, so that a later layer of the entity lies in front of an earlier one in the same sorting
    // layer.
    if (layer.sortingLayerID != static_cast<int32_t>(SortingLayer::Terrain))
        order.order += SortingOrderForY(center.y) + static_cast<int32_t>(index);
    list.Add(*layer.sprite, {.position = center + layer.offset}, order, color);
}

} // namespace warren
