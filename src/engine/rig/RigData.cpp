/*
 * Turns JSON into a RigData. ReadMerged loads a file and MergeWithAncestor lays it over the rig
 * that it inherits from, calling each other until a rig has no ancestor; FromJson then builds
 * bones, slots, skins and animations from the merged result. The helpers report errors by
 * throwing, and the static functions of RigData turn the exceptions into a Failure. Units and
 * directions are converted while reading, so the finished data is in tiles with y upwards and
 * angles anticlockwise.
 */
#include "engine/rig/RigData.h"

#include "engine/Json.h"
#include "engine/Resources.h"
#include "engine/graphics/SpriteCache.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <stdexcept>
#include <utility>

namespace warren {

namespace {

using Json = nlohmann::ordered_json;

constexpr float UnitsPerTile = 128;
// A rig may have eight ancestors in a row. A longer chain is taken for a circle, which would
// otherwise be followed without end.
constexpr int MostAncestors = 8;

[[noreturn]] void Refuse(const std::string& message) {
    throw std::runtime_error(message);
}

// Reads two neighbouring numbers from index `first` on, which lets keys skip their time. The sign
// of y flips because the file's y grows downwards: [0, -20] becomes 0 and 0.15625 tiles.
Vector2 ReadPlace(const Json& numbers, size_t first = 0) {
    return {numbers.at(first).get<float>() / UnitsPerTile, -numbers.at(first + 1).get<float>() / UnitsPerTile};
}

// `index` is where the ease would stand in the key. A key that ends before it is smooth, but an
// unknown name is an error.
RigEase ReadEase(const Json& key, size_t index) {
    static const std::unordered_map<std::string, RigEase> Eases = {
        {"smooth", RigEase::Smooth}, {"linear", RigEase::Linear}, {"step", RigEase::Step},
        {"in", RigEase::In},         {"out", RigEase::Out},       {"back", RigEase::Back},
    };
    if (key.size() <= index)
        return RigEase::Smooth;
    const auto ease = Eases.find(key[index].get<std::string>());
    return ease == Eases.end() ? throw std::runtime_error("there is no ease " + key[index].dump()) : ease->second;
}

Color ReadColor(const std::string& text) {
    const std::optional<Color> color = ColorFromHex(text);
    return color ? *color : throw std::runtime_error("a colour like \"#ffcc00\" is expected, not " + text);
}

enum class Values { Move, Turn, Size };

// A missing list gives no keys, and the rig then leaves that value alone. The keys stay in the
// order of the file, and Rig searches them by time, so they must be written with rising times.
std::vector<RigKey> ReadKeys(const Json& json, const char* name, Values values) {
    std::vector<RigKey> keys;
    for (const Json& key : json.value(name, Json::array())) {
        RigKey& read = keys.emplace_back();
        read.time = key.at(0).get<float>();
        if (values == Values::Turn) {
            // Negated because the file's angles are clockwise. A turn has one number, so its ease
            // stands at index 2, and at index 3 for the others.
            read.value = {-key.at(1).get<float>(), 0};
            read.ease = ReadEase(key, 2);
        } else {
            read.value =
                values == Values::Move ? ReadPlace(key, 1) : Vector2{key.at(1).get<float>(), key.at(2).get<float>()};
            read.ease = ReadEase(key, 3);
        }
    }
    return keys;
}

Json ReadMerged(std::string_view name, int depth);

Json MergeWithAncestor(Json json, int depth) {
    if (!json.contains("is"))
        return json;
    if (depth == MostAncestors)
        Refuse("it descends from itself");
    // The ancestor is merged completely before this rig's own values are laid over it, so the
    // nearest definition wins.
    Json merged = ReadMerged(json.at("is").get<std::string>(), depth + 1);
    json.erase("is");
    // A merge patch combines objects member by member, replaces arrays as a whole and removes
    // members whose new value is null. A rig can therefore change one bone's "at" and inherit its
    // "turn", but a list of keys is replaced entirely.
    merged.merge_patch(json);
    return merged;
}

// `depth` counts the ancestors so far: 0 is the rig that was asked for.
Json ReadMerged(std::string_view name, int depth) {
    std::string text;
    const std::string file = "rigs/" + std::string(name) + ".json";
    if (const std::error_code error = Resources::Read(file, text))
        Refuse(file + ": " + error.message());
    Result<Json> json = ParseJson(text, NoJsonLimits);
    if (!json)
        Refuse(file + ": " + json.Error());
    return MergeWithAncestor(std::move(*json), depth);
}

// `rig` holds the bones read so far, so a parent is found only if it stands earlier.
// Rig::DrawParts depends on this order.
RigData::Bone ReadBone(const std::string& name, const Json& json, const RigData& rig) {
    RigData::Bone bone;
    bone.name = name;
    if (json.contains("parent")) {
        bone.parent = rig.FindBoneIndex(json["parent"].get<std::string>());
        if (bone.parent < 0)
            Refuse("the parent of the bone " + name + " must stand before it");
    }
    if (json.contains("at"))
        bone.position = ReadPlace(json["at"]);
    bone.rotation = -json.value("turn", 0.f);
    if (json.contains("size"))
        bone.scale = {json["size"].at(0).get<float>(), json["size"].at(1).get<float>()};
    return bone;
}

// Without "order", the slots are drawn as they stand in the JSON, which works because ordered_json
// keeps the order of its members. Slots that a rig adds come after the inherited ones. With
// "order", a slot that isn't listed doesn't become part of the rig.
std::vector<std::string> SlotOrder(const Json& json) {
    if (json.contains("order"))
        return json["order"].get<std::vector<std::string>>();
    std::vector<std::string> order;
    for (const auto& [name, slot] : json.at("slots").items())
        order.push_back(name);
    return order;
}

RigData::Slot ReadSlot(const std::string& name, const Json& json, const RigData& rig) {
    RigData::Slot slot;
    slot.name = name;
    slot.bone = rig.FindBoneIndex(json.at("bone").get<std::string>());
    if (slot.bone < 0)
        Refuse("the slot " + name + " has no bone");
    // Without a sprite the name is empty, and the slot shows nothing until an animation gives it
    // an attachment.
    slot.attachment = json.value("sprite", std::string());
    if (json.contains("color"))
        slot.color = ReadColor(json["color"].get<std::string>());
    return slot;
}

// Makes a skin from the sprites of a folder. Every slot may show any of them.
RigSkin MakeSkin(const std::string& name, const std::string& folder, const RigData& rig, const SpriteCache& sprites) {
    RigSkin skin;
    skin.name = name;
    // Done even if there is no atlas, because RigSkin::Find indexes this list by slot without a
    // check.
    skin.attachmentsBySlot.resize(rig.slots.size());
    if (const SpriteAtlas* atlas = sprites.GetSpriteAtlas(folder)) {
        for (const Sprite& sprite : atlas->sprites) {
            for (auto& attachments : skin.attachmentsBySlot)
                attachments[sprite.name] = &sprite;
        }
    }
    return skin;
}

RigSlotTimeline ReadSlotTimeline(int slot, const Json& json) {
    RigSlotTimeline timeline;
    timeline.slot = slot;
    for (const Json& key : json.value("show", Json::array()))
        timeline.shows.push_back({key.at(0).get<float>(), key.at(1).get<std::string>()});
    for (const Json& key : json.value("color", Json::array()))
        timeline.tints.push_back({key.at(0).get<float>(), ReadEase(key, 2), ReadColor(key.at(1).get<std::string>())});
    return timeline;
}

RigAnimation ReadAnimation(const std::string& name, const Json& json, const RigData& rig) {
    RigAnimation animation;
    animation.name = name;
    animation.duration = json.at("duration").get<float>();

    // The copy must have a name: items() refers to the object it is called on, and a temporary one
    // could be gone while the loop runs.
    const Json bones = json.value("bones", Json::object());
    for (const auto& [boneName, timelines] : bones.items()) {
        const int bone = rig.FindBoneIndex(boneName);
        if (bone < 0)
            Refuse(name + " moves a missing bone " + boneName);
        // The three lists must follow the order of the members of RigBoneTimeline. They have the
        // same type, so a mix-up would still compile.
        animation.bones.push_back({bone, ReadKeys(timelines, "move", Values::Move),
                                   ReadKeys(timelines, "turn", Values::Turn),
                                   ReadKeys(timelines, "size", Values::Size)});
    }

    const Json slots = json.value("slots", Json::object());
    for (const auto& [slotName, timelines] : slots.items()) {
        const int slot = rig.FindSlot(slotName);
        if (slot < 0)
            Refuse(name + " changes a missing slot " + slotName);
        animation.slots.push_back(ReadSlotTimeline(slot, timelines));
    }

    const Json events = json.value("events", Json::object());
    // Events are stored by name, so an animation can have an event of a certain name once.
    for (const auto& [event, time] : events.items())
        animation.events.push_back({time.get<float>(), event});
    return animation;
}

} // namespace

// `slot` must be a valid index of the rig for which the skin was made.
const Sprite* RigSkin::Find(int slot, std::string_view attachment) const {
    const auto& attachments = attachmentsBySlot[static_cast<size_t>(slot)];
    const auto found = attachments.find(attachment);
    return found == attachments.end() ? nullptr : found->second;
}

Result<RigData> RigData::Read(std::string_view name, const SpriteCache& sprites) {
    try {
        return FromJson(std::string(name), ReadMerged(name, 0), sprites);
    } catch (const std::exception& error) {
        return Failure{"rig " + std::string(name) + ": " + error.what()};
    }
}

// The text itself counts as depth 0, so it may have as many ancestors as a rig from a file.
Result<RigData> RigData::Parse(std::string name, std::string_view text, const SpriteCache& sprites) {
    try {
        Result<Json> json = ParseJson(text);
        return json ? FromJson(std::move(name), MergeWithAncestor(std::move(*json), 0), sprites)
                    : Failure{json.Error()};
    } catch (const std::exception& error) {
        return Failure{error.what()};
    }
}

// The order of the steps matters: slots look up their bones, skins need the number of slots, and
// animations look up both bones and slots.
Result<RigData> RigData::FromJson(std::string name, const Json& json, const SpriteCache& sprites) {
    try {
        RigData rig;
        rig.name = std::move(name);
        for (const auto& [boneName, bone] : json.at("bones").items())
            rig.bones.push_back(ReadBone(boneName, bone, rig));
        const auto separators = json.value("separators", std::vector<std::string>());
        for (const std::string& slotName : SlotOrder(json)) {
            RigData::Slot slot = ReadSlot(slotName, json.at("slots").at(slotName), rig);
            // A part continues until a separator. With the slots tail, body and head and the
            // separator head, the parts are 0, 0 and 1. The first slot belongs to part 0 even if
            // it is a separator itself.
            if (!rig.slots.empty())
                slot.part = rig.slots.back().part + (std::ranges::count(separators, slotName) ? 1 : 0);
            rig.slots.push_back(std::move(slot));
        }

        // Must come before the other skins, because Rig starts with the first skin and falls back
        // to it for missing sprites.
        rig.skins.push_back(MakeSkin("default", json.at("sprites").get<std::string>(), rig, sprites));
        const Json skins = json.value("skins", Json::object());
        for (const auto& [skinName, folder] : skins.items())
            rig.skins.push_back(MakeSkin(skinName, folder.get<std::string>(), rig, sprites));

        const Json animations = json.value("animations", Json::object());
        for (const auto& [animationName, animation] : animations.items())
            rig.animations.push_back(ReadAnimation(animationName, animation, rig));
        return rig;
    } catch (const std::exception& error) {
        return Failure{error.what()};
    }
}

// The index refers to the bones in their drawing data order, and timelines store it instead of the
// name.
int RigData::FindBoneIndex(std::string_view bone) const {
    const auto found = std::ranges::find(bones, bone, &Bone::name);
    return found == bones.end() ? -1 : static_cast<int>(found - bones.begin());
}

int RigData::FindSlot(std::string_view slot) const {
    const auto found = std::ranges::find(slots, slot, &Slot::name);
    return found == slots.end() ? -1 : static_cast<int>(found - slots.begin());
}

// The result points into this RigData and is valid as long as its list of skins stays unchanged.
const RigSkin* RigData::FindSkin(std::string_view skin) const {
    const auto found = std::ranges::find(skins, skin, &RigSkin::name);
    return found == skins.end() ? nullptr : &*found;
}

const RigAnimation* RigData::FindAnimation(std::string_view animation) const {
    const auto found = std::ranges::find(animations, animation, &RigAnimation::name);
    return found == animations.end() ? nullptr : &*found;
}

std::vector<Animation> RigData::Timing() const {
    std::vector<Animation> timing;
    for (const RigAnimation& animation : animations)
        timing.push_back({animation.name, animation.duration, animation.events});
    return timing;
}

} // namespace warren
