/*
 * Collects the sprites of a slot and the names of animations and skins in new containers. The
 * lookups on a rig end in `SkinExtensions::GetAttachments`, which reads a single skin and returns
 * nothing for a slot outside its range. The first skin of the rig is treated as the default one.
 */
#include "core/SkeletonExtensions.h"

namespace warren {

Attachments SkinExtensions::GetAttachments(const RigSkin& skin, int slot) {
    const auto index = static_cast<size_t>(slot);
    if (slot < 0 || index >= skin.attachmentsBySlot.size())
        return {};
    const auto& attachments = skin.attachmentsBySlot[index];
    return {attachments.begin(), attachments.end()};
}

namespace SkeletonExtensions {

Attachments GetAttachments(const Rig& rig, int slot) {
    Attachments attachments = SkinExtensions::GetAttachments(rig.Skin(), slot);
    // `merge` doesn't overwrite existing names, so a sprite of the current skin wins over the
    // default one of the same name.
    attachments.merge(SkinExtensions::GetAttachments(rig.Data().skins.front(), slot));
    return attachments;
}

Attachments GetAttachments(const Rig& rig, std::string_view slot) {
    return GetAttachments(rig, rig.Data().FindSlot(slot));
}

std::vector<std::string> GetAnimationNames(const RigData& rig) {
    std::vector<std::string> names;
    for (const RigAnimation& animation : rig.animations)
        names.push_back(animation.name);
    return names;
}

std::vector<std::string> GetSkinNames(const RigData& rig, bool includeDefault) {
    std::vector<std::string> names;
    for (size_t i = includeDefault ? 0 : 1; i < rig.skins.size(); ++i)
        names.push_back(rig.skins[i].name);
    return names;
}

} // namespace SkeletonExtensions

} // namespace warren
