#pragma once

#include "engine/AnimationSet.h"
#include "engine/Color.h"
#include "engine/Result.h"
#include "engine/TextMap.h"
#include "engine/Vector.h"

#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

class SpriteCache;
struct Sprite;

// How an animated value changes between two keys. The later key stores this.
enum class RigEase { Smooth, Linear, Step, In, Out, Back };

struct RigKey {
    float time = 0;
    RigEase ease = RigEase::Smooth;
    Vector2 value; // rotations only use x
};

// Changes relative to the set-up pose: `move` and `turn` are added to it, `size` is a factor.
struct RigBoneTimeline {
    int bone = 0;
    std::vector<RigKey> move;
    std::vector<RigKey> turn;
    std::vector<RigKey> size;
};

struct RigSlotTimeline {
    struct Show {
        float time = 0;
        std::string attachment; // empty if the slot shows nothing
    };
    struct Tint {
        float time = 0;
        RigEase ease = RigEase::Smooth;
        Color color;
    };

    int slot = 0;
    std::vector<Show> shows;
    std::vector<Tint> tints;
};

struct RigAnimation {
    std::string name;
    float duration = 0;
    std::vector<RigBoneTimeline> bones;
    std::vector<RigSlotTimeline> slots;
    std::vector<AnimationEvent> events;
};

// The sprites of a rig: for each slot, the sprite for each attachment name.
struct RigSkin {
    std::string name;
    std::vector<TextMap<const Sprite*>> attachmentsBySlot;

    // Null if there is none.
    const Sprite* Find(int slot, std::string_view attachment) const;
};

// A character made of sprites on bones, with animations that move the bones. It is stored as JSON, in the units of its
// drawings: 128 per tile, y growing downwards, angles clockwise.
//
//     {"is": "character",                          the rig from which it inherits everything that it doesn't define
//      "sprites": "rigs/rabbit",                   the folder of its sprites
//      "bones": {"body": {"at": [0, -20]}, "head": {"parent": "body", "at": [0, -30], "turn": 5, "size": [1, 1]}},
//      "slots": {"head": {"bone": "head", "sprite": "head", "color": "#ffffff"}},    from back to front
//      "order": ["tail", "head"],                  replaces the order of the slots, which may be inherited
//      "separators": ["head"],                     slots that begin a new part, which can have its own drawing order
//      "skins": {"gold": "rigs/rabbit_gold"},      a folder whose sprites replace those of the same name
//      "animations": {"idle": {"duration": 1.2,
//          "bones": {"body": {"move": [[0, 0, 0], [0.6, 0, -3, "out"]], "turn": [[0, 5]], "size": [[0, 1, 1]]}},
//          "slots": {"eyes": {"show": [[0, "eyes_closed"]], "color": [[0, "#ffffff80"]]}},
//          "events": {"step": 0.3}}}}
struct RigData {
    struct Bone {
        std::string name;
        int parent = -1; // index of the parent, which comes before its children; -1 if there is none
        Vector2 position;
        float rotation = 0;
        Vector2 scale{1, 1};
    };
    struct Slot {
        std::string name;
        int bone = 0;
        std::string attachment;
        Color color = White;
        size_t part = 0; // index of the part to which the slot belongs, counted from the back
    };

    std::string name;
    std::vector<Bone> bones;
    std::vector<Slot> slots;
    std::vector<RigSkin> skins; // the first one is "default"
    std::vector<RigAnimation> animations;

    // Reads a rig from the content folder "rigs".
    static Result<RigData> Read(std::string_view name, const SpriteCache& sprites);
    // Reads a rig that isn't part of the content. If it inherits from other rigs, these must be part of the content.
    static Result<RigData> Parse(std::string name, std::string_view text, const SpriteCache& sprites);
    static Result<RigData> FromJson(std::string name, const nlohmann::ordered_json& json, const SpriteCache& sprites);

    int FindBoneIndex(std::string_view bone) const; // -1 if there is none; the same goes for FindSlot
    int FindSlot(std::string_view slot) const;
    const RigSkin* FindSkin(std::string_view skin) const;
    const RigAnimation* FindAnimation(std::string_view animation) const;
    size_t PartCount() const { return slots.empty() ? 1 : slots.back().part + 1; }

    // The names, durations in seconds and events of all animations, for an AnimationState.
    std::vector<Animation> Timing() const;
};

} // namespace warren
