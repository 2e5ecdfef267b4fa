#pragma once

#include "engine/Task.h"

#include <string>
#include <string_view>

namespace warren {

enum class ShowResult { Success, Canceled, Failed };

struct ShownAd {
    std::string providerId;
    ShowResult result = ShowResult::Success;
    std::string error = {};
};

// Client of one advertising network.
class IAdProvider {
public:
    virtual ~IAdProvider() = default;

    // The name of the network in the configuration's priority list.
    virtual std::string_view ProviderId() const = 0;

    // Loads the next advertisement. Returns false if none is available.
    virtual Task<bool> LoadAd() = 0;
    virtual bool IsAdReady() const = 0;
    // Completes when the player is back in the game.
    virtual Task<ShownAd> ShowAd() = 0;
};

} // namespace warren
