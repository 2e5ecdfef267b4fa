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

// One network of advertisements.
class IAdProvider {
public:
    virtual ~IAdProvider() = default;

    // As the configuration's priority list names it.
    virtual std::string_view ProviderId() const = 0;

    // Prepares the next one. False when there is none to be had.
    virtual Task<bool> LoadAd() = 0;
    virtual bool IsAdReady() const = 0;
    // Ends when the player is back in the game.
    virtual Task<ShownAd> ShowAd() = 0;
};

} // namespace warren
