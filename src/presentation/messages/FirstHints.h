#pragma once

#include "engine/Component.h"

#include <functional>
#include <set>
#include <string_view>

namespace warren {

class LevelEntity;

// Explains unusual objects, each once, when the rabbit first comes near. Belongs to the same object as LevelMessages.
class FirstHints final : public Component {
public:
    // Returns whether the player hasn't seen this hint yet. Called once for each term. If empty, all hints are new.
    std::function<bool(std::string_view term)> isNew;

    void LateUpdate() override;

private:
    bool TellAbout(const LevelEntity& entity);

    std::set<std::string_view> _told; // terms of the hints that needn't be shown any more
    float _secondsToRead = 0;         // seconds until the next hint may appear
};

} // namespace warren
