#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/Rect.h"

#include <string_view>

namespace warren {

class BuilderControls;
class BuilderNavBar;
class Button;
class EditLevelNamePanel;
class MainToolbox;
class NotificationPanel;
class PointingEditor;
class TileEditor;

// The builder's interface over the level, and its layout for all screen shapes. Made from the template "builder_hud".
class BuilderHud final : public Component {
public:
    BuilderControls* controls = nullptr; // behind all other elements
    BuilderNavBar* navBar = nullptr;
    Button* renameButton = nullptr;
    NotificationPanel* messagePanel = nullptr; // tells the player what to do next
    MainToolbox* toolbox = nullptr;
    EditLevelNamePanel* editNamePanel = nullptr;
    TileEditor* tileEditor = nullptr; // shown over the level, but behind the bars
    PointingEditor* pointingEditor = nullptr;

    void SetName(std::string_view name) const;

    // The part of the canvas that the bars don't cover.
    Rect RoomForLevel() const;
    // How much of the screen's height the bars cover, from 0 to 1.
    float CoveredAbove() const;
    float CoveredBelow() const;

    void OnCreate() override;
    void OnDestroy() override { _screenChanged.End(); }

private:
    void Arrange() const;

    Subscription _screenChanged;
};

} // namespace warren
