#pragma once

#include "engine/graphics/DrawList.h"
#include "engine/rig/RigData.h"

#include <span>
#include <string_view>
#include <vector>

namespace warren {

class AnimationState;
class TrackEntry;

// An animated character in a certain pose. In each frame, call SetToSetUpPose, then Apply for its animations, then
// Draw.
class Rig {
public:
    Color color = White; // tints the whole character

    explicit Rig(const RigData& data);

    const RigData& Data() const { return *_data; }

    // Returns false and changes nothing if there is no such skin. Sprites that a skin lacks are taken from the default
    // skin.
    bool SetSkin(std::string_view name);
    // Sets a skin that isn't part of the RigData. The skin must stay alive while the rig uses it.
    void SetSkin(const RigSkin& skin) { _skin = &skin; }
    const RigSkin& Skin() const { return *_skin; }

    // The current skin's sprite for this attachment; null if there is none.
    const Sprite* FindSprite(int slot, std::string_view attachment) const;

    void SetToSetUpPose();

    // Bones and slots that the animation doesn't change keep their pose.
    void Apply(const RigAnimation& animation, float time);

    // Stretches the animation to the entry's duration, because the simulation decides how long an action takes. `ahead`
    // is added to the entry's time.
    void Apply(const RigAnimation& animation, const TrackEntry& entry, float ahead = 0);
    // Applies the animations of all tracks, the lowest track first. Skips animations that the rig doesn't have.
    void Apply(const AnimationState& state);

    // Rotates a bone by additional degrees, whatever the animation does. Used to aim a cannon's barrel, for example.
    void Turn(int bone, float degrees);
    // Tints a slot, in addition to the colour of its pose.
    void Tint(int slot, Color tint);

    // Starts a smooth transition from the current pose to the poses applied from now on.
    void BeginMix(float seconds);
    void AdvanceMix(float seconds);

    // The bone's transform relative to the character, in tiles. It changes with the pose.
    Transform2D BonePlace(int bone) const;

    void Draw(DrawList& list, const Transform2D& place, DrawOrder order) {
        DrawParts(list, place, std::span(&order, 1));
    }
    // Draws each part of the character with its own order. If there are more parts than orders, the remaining parts use
    // the last order.
    void DrawParts(DrawList& list, const Transform2D& place, std::span<const DrawOrder> parts);

private:
    struct BonePose {
        Vector2 position;
        float rotation = 0;
        Vector2 scale;
    };
    struct SlotPose {
        const std::string* attachment = nullptr;
        Color color;
    };

    // Caches the sprite that was found for a slot's attachment.
    struct CachedSprite {
        const std::string* attachment = nullptr;
        const RigSkin* skin = nullptr;
        const Sprite* sprite = nullptr;
    };

    BonePose MixedPose(size_t bone) const;
    Transform2D LocalPlace(size_t bone) const;
    const Sprite* SpriteOf(size_t slot);

    const RigData* _data;
    const RigSkin* _skin;
    std::vector<BonePose> _bones;
    std::vector<SlotPose> _slots;
    std::vector<CachedSprite> _cachedSprites; // indexed by slot
    std::vector<Transform2D> _places;         // indexed by bone; only used while drawing

    int _turnedBone = -1;
    float _turn = 0;
    int _tintedSlot = -1;
    Color _tint = White;

    std::vector<BonePose> _mixedFrom;
    float _mixDuration = 0;
    float _mixTime = 0;
};

} // namespace warren
