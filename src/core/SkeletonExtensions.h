#pragma once

#include "engine/rig/Rig.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

// Pictures by the names under which a slot shows them.
using Attachments = std::map<std::string, const Sprite*>;

namespace SkinExtensions {

Attachments GetAttachments(const RigSkin& skin, int slot);

} // namespace SkinExtensions

// What a figure consists of.
namespace SkeletonExtensions {

// Of the skin it wears and, where that lacks a name, of the default one.
Attachments GetAttachments(const Rig& rig, int slot);
Attachments GetAttachments(const Rig& rig, std::string_view slot);

// Both in the order of the data.
std::vector<std::string> GetAnimationNames(const RigData& rig);
std::vector<std::string> GetSkinNames(const RigData& rig, bool includeDefault);

} // namespace SkeletonExtensions

} // namespace warren
