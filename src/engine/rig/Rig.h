#pragma once

#include "engine/graphics/DrawList.h"
#include "engine/rig/RigData.h"

#include <span>
#include <string_view>
#include <vector>

namespace warren {

class AnimationState;
class TrackEntry;

// A figure in a pose. Each frame: back to the set-up pose, apply what it plays, draw.
class Rig {
public:
    Color color = White; // of the whole figure

    explicit Rig(const RigData& data);

    const RigData& Data() const { return *_data; }

    // False, with nothing changed, when the figure has no such skin. What a skin lacks is taken from the default one.
    bool SetSkin(std::string_view name);
    // One that was made elsewhere for this figure; it must live as long as it is worn.
    void SetSkin(const RigSkin& skin) { _skin = &skin; }
    const RigSkin& Skin() const { return *_skin; }

    // The picture that it wears under that name; null when there is none.
    const Sprite* FindSprite(int slot, std::string_view attachment) const;

    void SetToSetUpPose();

    // What the animation doesn't move stays as it was.
    void Apply(const RigAnimation& animation, float time);

    // The animation fills its time on the track, whatever its own length: rounds decide how long something takes,
    // pictures follow. `ahead` is added to that time.
    void Apply(const RigAnimation& animation, const TrackEntry& entry, float ahead = 0);
    // All tracks, lowest first, each with the animation of its name.
    void Apply(const AnimationState& state);

    // Turns a bone by so many degrees more than its pose, whatever the figure plays: a barrel aims.
    void Turn(int bone, float degrees);
    // The same for the colour of a slot.
    void Tint(int slot, Color tint);

    // Blends from the pose in which the figure is now to those that will be applied.
    void BeginMix(float seconds);
    void AdvanceMix(float seconds);

    // In the figure's own space, in tiles; valid until the pose changes.
    Transform2D BonePlace(int bone) const;

    void Draw(DrawList& list, const Transform2D& place, DrawOrder order) {
        DrawParts(list, place, std::span(&order, 1));
    }
    // With a drawing order for each part. The last one also counts for all further parts.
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

    // The picture that was found for an attachment.
    struct Worn {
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
    std::vector<Worn> _worn;          // by slot
    std::vector<Transform2D> _places; // by bone, while it is drawn

    int _turnedBone = -1;
    float _turn = 0;
    int _tintedSlot = -1;
    Color _tint = White;

    std::vector<BonePose> _mixedFrom;
    float _mixDuration = 0;
    float _mixTime = 0;
};

} // namespace warren
