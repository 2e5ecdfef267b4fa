#pragma once

#include "app/menu/settings/SettingsPage.h"
#include "engine/Routine.h"

#include <string_view>

namespace warren {

// The languages of the game. The name of each is written in that language.
class LanguagePageContent final : public SettingsPage {
public:
    void OnCreate() override;
    void OnStart() override;

private:
    void OnLanguageCodePressed(std::string_view code);
    Routine FetchTexts(std::string languageBefore);
    int IndexOfChosen() const;
    void BeginAtChosen() const; // selects the current language for keys and controllers
    void ApplyLanguage(std::string_view code) const;
};

} // namespace warren
