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
constexpr int MostAncestors = 8;

[[noreturn]] void Refuse(const std::string& message) {
    throw std::runtime_error(message);
}

Vector2 ReadPlace(const Json& numbers, size_t first = 0) {
    return {numbers.at(first).get<float>() / UnitsPerTile, -numbers.at(first + 1).get<float>() / UnitsPerTile};
}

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
    if ((text.size() != 7 && text.size() != 9) || text[0] != '#')
        Refuse("a colour like \"#ffcc00\" is expected, not " + text);
    const auto channel = [&text](size_t index) {
        return static_cast<float>(std::stoi(text.substr(1 + index * 2, 2), nullptr, 16)) / 255;
    };
    return {channel(0), channel(1), channel(2), text.size() == 9 ? channel(3) : 1};
}

enum class Values { Move, Turn, Size };

std::vector<RigKey> ReadKeys(const Json& json, const char* name, Values values) {
    std::vector<RigKey> keys;
    for (const Json& key : json.value(name, Json::array())) {
        RigKey& read = keys.emplace_back();
        read.time = key.at(0).get<float>();
        if (values == Values::Turn) {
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

Json ReadMerged(std::string_view name, int depth) {
    std::string text;
    const std::string file = "rigs/" + std::string(name) + ".json";
    if (const std::error_code error = Resources::Read(file, text))
        Refuse(file + ": " + error.message());
    Result<Json> json = ParseJson(text, NoJsonLimits);
    if (!json)
        Refuse(file + ": " + json.Error());
    if (!json->contains("is"))
        return *json;
    if (depth == MostAncestors)
        Refuse(file + ": it descends from itself");
    Json merged = ReadMerged(json->at("is").get<std::string>(), depth + 1);
    json->erase("is");
    merged.merge_patch(*json);
    return merged;
}

} // namespace

const Sprite* RigSkin::Find(int slot, std::string_view attachment) const {
    const auto& attachments = attachmentsBySlot[static_cast<size_t>(slot)];
    const auto found = attachments.find(std::string(attachment));
    return found == attachments.end() ? nullptr : found->second;
}

Result<RigData> RigData::Read(std::string_view name, const SpriteCache& sprites) {
    try {
        return FromJson(std::string(name), ReadMerged(name, 0), sprites);
    } catch (const std::exception& error) {
        return Failure{"rig " + std::string(name) + ": " + error.what()};
    }
}

Result<RigData> RigData::FromJson(std::string name, const Json& json, const SpriteCache& sprites) {
    try {
        RigData rig;
        rig.name = std::move(name);
        for (const auto& [boneName, bone] : json.at("bones").items()) {
            Bone read;
            read.name = boneName;
            if (bone.contains("parent")) {
                read.parent = rig.FindBone(bone["parent"].get<std::string>());
                if (read.parent < 0)
                    Refuse("the parent of the bone " + boneName + " must stand before it");
            }
            if (bone.contains("at"))
                read.position = ReadPlace(bone["at"]);
            read.rotation = -bone.value("turn", 0.f);
            if (bone.contains("size"))
                read.scale = {bone["size"].at(0).get<float>(), bone["size"].at(1).get<float>()};
            rig.bones.push_back(std::move(read));
        }

        std::vector<std::string> order;
        for (const auto& [slotName, slot] : json.at("slots").items())
            order.push_back(slotName);
        if (json.contains("order"))
            order = json["order"].get<std::vector<std::string>>();
        for (const std::string& slotName : order) {
            const Json& slot = json.at("slots").at(slotName);
            Slot read;
            read.name = slotName;
            read.bone = rig.FindBone(slot.at("bone").get<std::string>());
            if (read.bone < 0)
                Refuse("the slot " + slotName + " has no bone");
            read.attachment = slot.value("sprite", std::string());
            if (slot.contains("color"))
                read.color = ReadColor(slot["color"].get<std::string>());
            rig.slots.push_back(std::move(read));
        }

        const auto addSkin = [&](const std::string& skinName, const std::string& folder) {
            RigSkin& skin = rig.skins.emplace_back();
            skin.name = skinName;
            skin.attachmentsBySlot.resize(rig.slots.size());
            if (const SpriteAtlas* atlas = sprites.GetSpriteAtlas(folder)) {
                for (const Sprite& sprite : atlas->sprites) {
                    for (auto& attachments : skin.attachmentsBySlot)
                        attachments[sprite.name] = &sprite;
                }
            }
        };
        addSkin("default", json.at("sprites").get<std::string>());
        const Json skins = json.value("skins", Json::object());
        for (const auto& [skinName, folder] : skins.items())
            addSkin(skinName, folder.get<std::string>());

        const Json animations = json.value("animations", Json::object());
        for (const auto& [animationName, animation] : animations.items()) {
            RigAnimation read;
            read.name = animationName;
            read.duration = animation.at("duration").get<float>();
            const Json bones = animation.value("bones", Json::object());
            for (const auto& [boneName, timelines] : bones.items()) {
                const int bone = rig.FindBone(boneName);
                if (bone < 0)
                    Refuse(animationName + " moves a missing bone " + boneName);
                read.bones.push_back({bone, ReadKeys(timelines, "move", Values::Move),
                                      ReadKeys(timelines, "turn", Values::Turn),
                                      ReadKeys(timelines, "size", Values::Size)});
            }
            const Json slots = animation.value("slots", Json::object());
            for (const auto& [slotName, timelines] : slots.items()) {
                RigSlotTimeline timeline;
                timeline.slot = rig.FindSlot(slotName);
                if (timeline.slot < 0)
                    Refuse(animationName + " changes a missing slot " + slotName);
                for (const Json& key : timelines.value("show", Json::array()))
                    timeline.shows.push_back({key.at(0).get<float>(), key.at(1).get<std::string>()});
                for (const Json& key : timelines.value("color", Json::array())) {
                    timeline.tints.push_back(
                        {key.at(0).get<float>(), ReadEase(key, 2), ReadColor(key.at(1).get<std::string>())});
                }
                read.slots.push_back(std::move(timeline));
            }
            const Json events = animation.value("events", Json::object());
            for (const auto& [event, time] : events.items())
                rig._events[animationName].push_back({time.get<float>(), event});
            rig.animations.push_back(std::move(read));
        }
        return rig;
    } catch (const std::exception& error) {
        return Failure{error.what()};
    }
}

int RigData::FindBone(std::string_view bone) const {
    const auto found = std::ranges::find(bones, bone, &Bone::name);
    return found == bones.end() ? -1 : static_cast<int>(found - bones.begin());
}

int RigData::FindSlot(std::string_view slot) const {
    const auto found = std::ranges::find(slots, slot, &Slot::name);
    return found == slots.end() ? -1 : static_cast<int>(found - slots.begin());
}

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
    for (const RigAnimation& animation : animations) {
        const auto events = _events.find(animation.name);
        timing.push_back({animation.name, animation.duration,
                          events == _events.end() ? std::vector<AnimationEvent>() : events->second});
    }
    return timing;
}

} // namespace warren
