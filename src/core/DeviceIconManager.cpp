/*
 * Finds button icons in sprite atlases by fixed sprite names. LoadDefaultMappings() builds one
 * mapping per controller style, and each mapping pairs controls with the sprites that its atlas
 * contains. GetSprite() then asks the mapping for the given style and falls back to the one for
 * DeviceStyle::Unknown. The mappings keep plain pointers, so the atlases and sprites must outlive
 * them.
 */
#include "core/DeviceIconManager.h"

#include "core/Logger.h"
#include "core/PlayerActionExtensions.h"

#include <algorithm>

namespace warren {

namespace {

struct ControlName {
    std::string_view sprite;
    ControllerControl control;
};

constexpr ControlName ControlTypeBySpriteName[] = {
    {"action_1", ControllerControl::Action1},
    {"action_2", ControllerControl::Action2},
    {"action_3", ControllerControl::Action3},
    {"action_4", ControllerControl::Action4},
    {"start", ControllerControl::Start},
    {"select", ControllerControl::Select},
    {"bumper_left", ControllerControl::LeftBumper},
    {"bumper_right", ControllerControl::RightBumper},
    {"trigger_left", ControllerControl::LeftTrigger},
    {"trigger_right", ControllerControl::RightTrigger},
    {"dpad_up", ControllerControl::DPadUp},
    {"dpad_down", ControllerControl::DPadDown},
    {"dpad_left", ControllerControl::DPadLeft},
    {"dpad_right", ControllerControl::DPadRight},
};

struct Family {
    DeviceStyle style;
    std::string_view folder;
};

constexpr Family Families[] = {
    {DeviceStyle::Unknown, "glyphs"},
    {DeviceStyle::Letters, "glyphs/letters"},
    {DeviceStyle::SwappedLetters, "glyphs/letters_swapped"},
    {DeviceStyle::Shapes, "glyphs/shapes"},
};

// Lets all controls in the start list share one icon, and likewise those in the select list. Start
// is checked first, so it wins if a control is in both.
ControllerControl GlyphOf(ControllerControl control) {
    if (std::ranges::count(PlayerActionExtensions::StartControls, control) > 0)
        return ControllerControl::Start;
    if (std::ranges::count(PlayerActionExtensions::SelectControls, control) > 0)
        return ControllerControl::Select;
    return control;
}

} // namespace

void DeviceIconMapping::MapIcons() {
    if (!spriteAtlas) {
        LogWarning(*this, "Select a SpriteAtlas first");
        // Leaves before the clear, so the icons of an earlier call stay.
        return;
    }
    LogInfo(*this, "Mapping from: " + spriteAtlas->path);
    iconMappings.clear();
    for (const ControlName& name : ControlTypeBySpriteName) {
        // A name that the atlas lacks gets no entry, so that GetSprite() returns null for it and
        // the manager can fall back.
        if (const Sprite* sprite = spriteAtlas->Find(name.sprite))
            iconMappings.push_back({name.control, sprite});
    }
    // Keeps the order that the field promises. GetSprite() searches linearly and doesn't rely on
    // it.
    std::ranges::sort(iconMappings, {}, &IconMapping::control);
}

const Sprite* DeviceIconMapping::GetSprite(ControllerControl control) const {
    const auto found = std::ranges::find(iconMappings, GlyphOf(control), &IconMapping::control);
    return found == iconMappings.end() ? nullptr : found->sprite;
}

void DeviceIconManager::LoadDefaultMappings(const SpriteCache& sprites) {
    deviceIconMappings.clear();
    for (const Family& family : Families) {
        // This reference is valid only until the next emplace_back(), which may move the elements.
        DeviceIconMapping& mapping = deviceIconMappings.emplace_back();
        mapping.spriteAtlas = sprites.GetSpriteAtlas(family.folder);
        mapping.deviceStyles = {family.style};
        mapping.MapIcons();
    }
}

const Sprite* DeviceIconManager::GetSprite(DeviceStyle style, ControllerControl control) const {
    // An atlas needs only the icons that differ: if the one for Shapes has no DPadUp, the icon
    // from "glyphs" is used.
    for (const DeviceStyle each : {style, DeviceStyle::Unknown}) {
        const DeviceIconMapping* mapping = Find(each);
        if (const Sprite* sprite = mapping ? mapping->GetSprite(control) : nullptr)
            return sprite;
    }
    return nullptr;
}

// If several mappings have this style, the last one is used.
const DeviceIconMapping* DeviceIconManager::Find(DeviceStyle style) const {
    // The index is compared before it is decremented, so it can't wrap around inside the body: two
    // mappings are visited as 1, 0, and an empty list not at all.
    for (size_t i = deviceIconMappings.size(); i-- > 0;) {
        if (std::ranges::find(deviceIconMappings[i].deviceStyles, style) != deviceIconMappings[i].deviceStyles.end())
            return &deviceIconMappings[i];
    }
    return nullptr;
}

} // namespace warren
