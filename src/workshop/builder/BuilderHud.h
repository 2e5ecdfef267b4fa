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

// All that lies over the level while it is built, and where it stands on screens of every shape. Made from the template
// "builder_hud".
class BuilderHud final : public Component {
public:
    BuilderControls* controls = nullptr; // lies behind the others
    BuilderNavBar* navBar = nullptr;
    Button* renameButton = nullptr;
    NotificationPanel* messagePanel = nullptr; // the next step
    MainToolbox* toolbox = nullptr;
    EditLevelNamePanel* editNamePanel = nullptr;
    TileEditor* tileEditor = nullptr; // hang over the level, and behind the bars
    PointingEditor* pointingEditor = nullptr;

    void SetName(std::string_view name) const;

    // Where the bars cover nothing, on the canvas.
    Rect RoomForLevel() const;
    // What they cover of the level, in shares of the screen's height.
    float CoveredAbove() const;
    float CoveredBelow() const;

    void OnCreate() override;
    void OnDestroy() override { _screenChanged.End(); }

private:
    void Arrange() const;

    Subscription _screenChanged;
};

} // namespace warren
