#pragma once

#include "engine/rig/RigData.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <utility>

namespace warren {

class IRemoteArt;

// Skins of figures: their own, and those that are made of pictures that come later. Each is made once and then shared
// by all who wear it.
class AtlasSkinGenerator {
public:
    // Calls back once, at once or in a later frame. Without such a skin it is the default one.
    void GetSkinAsync(IRemoteArt& art, const RigData& rig, std::string_view skinName,
                      std::function<void(const RigSkin&)> onComplete);

private:
    std::map<std::pair<const RigData*, std::string>, std::unique_ptr<RigSkin>> _skins;
};

} // namespace warren
