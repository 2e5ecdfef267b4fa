#pragma once

#include "engine/Preferences.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace warren {

// Settings that belong to this device rather than to an account. Changes are saved immediately.
class UserPreferences {
public:
    enum class Seen { MovementTutorial, ZoomTutorial, BuilderTutorial, RateModal, DiscordModal };

    explicit UserPreferences(Preferences& preferences) : _preferences(preferences) {}

    bool HasSeen(Seen what) const;
    void SetSeen(Seen what);

    // Returns true if the player hasn't seen the hint before.
    bool RememberHint(std::string_view term);

    int64_t NeedAHintDismissalCount() const;
    void SetNeedAHintDismissalCount(int64_t count);

    // The system's language until the player chooses one.
    std::string LocalLanguageCode() const;
    void SetLocalLanguageCode(std::string_view code);

    void ResetPrefs();

private:
    Preferences& _preferences;
};

} // namespace warren
