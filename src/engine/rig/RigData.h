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

// How a value moves towards a key from the one before.
enum class RigEase { Smooth, Linear, Step, In, Out, Back };

struct RigKey {
    float time = 0;
    RigEase ease = RigEase::Smooth;
    Vector2 value; // a turn has only x
};

// Moves are added to the set-up pose, turns too, sizes are multiplied with it.
struct RigBoneTimeline {
    int bone = 0;
    std::vector<RigKey> move;
    std::vector<RigKey> turn;
    std::vector<RigKey> size;
};

struct RigSlotTimeline {
    struct Show {
        float time = 0;
        std::string attachment; // empty: nothing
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

// Which picture each slot shows for the name of an attachment.
struct RigSkin {
    std::string name;
    std::vector<TextMap<const Sprite*>> attachmentsBySlot;

    // Null when it has none.
    const Sprite* Find(int slot, std::string_view attachment) const;
};

// A cut-out figure: bones that carry pictures, and animations that move the bones. It is written as JSON in the units
// of its drawings, 128 to a tile, y growing downwards, angles clockwise:
//
//     {"is": "character",                          what it doesn't say itself is taken from that rig
//      "sprites": "rigs/rabbit",                   the folder of its pictures
//      "bones": {"body": {"at": [0, -20]}, "head": {"parent": "body", "at": [0, -30], "turn": 5, "size": [1, 1]}},
//      "slots": {"head": {"bone": "head", "sprite": "head", "color": "#ffffff"}},    from back to front
//      "order": ["tail", "head"],                  instead of the order of the slots, which may be inherited
//      "separators": ["head"],                     slots that begin a part with a drawing order of its own
//      "skins": {"gold": "rigs/rabbit_gold"},      a folder whose pictures replace those of the same name
//      "animations": {"idle": {"duration": 1.2,
//          "bones": {"body": {"move": [[0, 0, 0], [0.6, 0, -3, "out"]], "turn": [[0, 5]], "size": [[0, 1, 1]]}},
//          "slots": {"eyes": {"show": [[0, "eyes_closed"]], "color": [[0, "#ffffff80"]]}},
//          "events": {"step": 0.3}}}}
struct RigData {
    struct Bone {
        std::string name;
        int parent = -1; // stands before its children
        Vector2 position;
        float rotation = 0;
        Vector2 scale{1, 1};
    };
    struct Slot {
        std::string name;
        int bone = 0;
        std::string attachment;
        Color color = White;
        size_t part = 0; // counted from the back
    };

    std::string name;
    std::vector<Bone> bones;
    std::vector<Slot> slots;
    std::vector<RigSkin> skins; // the first is "default"
    std::vector<RigAnimation> animations;

    // The rig of that name, from the folder "rigs" of the resources.
    static Result<RigData> Read(std::string_view name, const SpriteCache& sprites);
    // One that comes from outside. Those that it descends from are in the resources.
    static Result<RigData> Parse(std::string name, std::string_view text, const SpriteCache& sprites);
    static Result<RigData> FromJson(std::string name, const nlohmann::ordered_json& json, const SpriteCache& sprites);

    int FindBoneIndex(std::string_view bone) const; // -1 when there is none, like the next
    int FindSlot(std::string_view slot) const;
    const RigSkin* FindSkin(std::string_view skin) const;
    const RigAnimation* FindAnimation(std::string_view animation) const;
    size_t PartCount() const { return slots.empty() ? 1 : slots.back().part + 1; }

    // Their names, lengths in seconds and events, for an AnimationState.
    std::vector<Animation> Timing() const;
};

} // namespace warren
