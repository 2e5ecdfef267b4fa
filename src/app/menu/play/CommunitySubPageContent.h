/*
 * Declares the community tab, whose OnCreate() must run before its button handlers, because it
 * finds the field that they read.
 */
#pragma once

#include "app/menu/SubPageContent.h"
#include "engine/Routine.h"

#include <functional>
#include <string>

namespace warren {

class Element;
class TextField;

// Lets the player play levels of other players, or watch their rounds.
class CommunitySubPageContent final : public SubPageContent {
public:
    std::string PageEventId() const override { return "COMMUNITY"; }

    void OnCreate() override;
    void OnStart() override;

private:
    void AddRow(const char* rowTemplate, const std::string& term, const char* icon, const char* color,
                std::function<void()> onClick) const;
    Routine OnPlayFilterPressed(std::string filter);
    void OnSpectateButtonPressed();
    void OnRecentlyPlayedPressed();
    void OnPlayLinkPressed();
    void OnEnterKingdomPressed();

    // Null until OnCreate() has run. OnPlayLinkPressed() uses it without a check.
    TextField* _levelLinkField = nullptr;
};

} // namespace warren
