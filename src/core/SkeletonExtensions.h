#pragma once

#include "engine/rig/Rig.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

// Sprites by attachment name.
using Attachments = std::map<std::string, const Sprite*>;

namespace SkinExtensions {

Attachments GetAttachments(const RigSkin& skin, int slot);

} // namespace SkinExtensions

// Lists the sprites, animations and skins of a rig.
namespace SkeletonExtensions {

// The attachments of the current skin, completed by those of the default skin.
Attachments GetAttachments(const Rig& rig, int slot);
Attachments GetAttachments(const Rig& rig, std::string_view slot);

// In the same order as in the rig's file.
std::vector<std::string> GetAnimationNames(const RigData& rig);
std::vector<std::string> GetSkinNames(const RigData& rig, bool includeDefault);

} // namespace SkeletonExtensions

} // namespace warren
