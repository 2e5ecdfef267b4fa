#pragma once

#include "engine/Color.h"
#include "engine/Routine.h"
#include "engine/SceneObject.h"
#include "ui/Control.h"

#include <array>
#include <optional>
#include <string_view>

namespace warren {

class Button;
class GraphicButton;
class Picture;
class Toggle;

// Names of button skins. Each is a folder with the sprites "normal", "highlighted", "pressed" and "inactive".
namespace ButtonColor {

inline constexpr std::string_view PurpleLight = "purple_light";
inline constexpr std::string_view PurpleDark = "purple_dark";
inline constexpr std::string_view PurpleGold = "purple_gold";
inline constexpr std::string_view Gold = "gold";
inline constexpr std::string_view Butter = "butter";
inline constexpr std::string_view Red = "red";
inline constexpr std::string_view Discord = "discord";
inline constexpr std::string_view Green = "green";
inline constexpr std::array All = {PurpleLight, PurpleDark, PurpleGold, Gold, Butter, Red, Green, Discord};

} // namespace ButtonColor

namespace ButtonExtensions {

inline constexpr std::string_view ButtonSpriteAtlasResourcePath = "ui/buttons";

// Each function returns the first component of its type on the object or below it, even an inactive one. Null if there
// is none, or if `object` is null.
Button* GetButton(const SceneObject* object);
Toggle* GetToggle(const SceneObject* object);
Picture* GetImage(const SceneObject* object);
GraphicButton* GetGraphicButton(const SceneObject* object);

// The sprites of a button skin. `part` can be any component on the canvas.
SpriteState MakeSpriteState(const Component& part, std::string_view color);
// Uses the sprites "NAME", "NAME_highlighted", "NAME_pressed" and "NAME_inactive" of the folder `atlas`.
SpriteState MakeSpriteState(const Component& part, std::string_view name, std::string_view atlas);

// If `textColor` is given, the text keeps that colour while the button is hovered or selected.
void MakeButton(Control& button, std::string_view color, std::optional<Color> textColor = {});
void MakeButton(Control& button, std::string_view name, std::string_view atlas);

void MakePurpleLightButton(Control& button);
void MakePurpleDarkButton(Control& button, std::optional<Color> textColor = {});
void MakePurpleGoldButton(Control& button);
void MakeGoldButton(Control& button, std::optional<Color> textColor = {});
void MakeButterButton(Control& button, std::optional<Color> textColor = {});
void MakeRedButton(Control& button);
void MakeDiscordButton(Control& button);

// Flashes the button golden three times, 0.3 seconds each. Restores its look at the end, even if the routine is
// stopped. Start it with StartRoutine() of the calling component.
Routine FlashGold(Ref<Control> button, bool updateSelectables);

} // namespace ButtonExtensions

namespace TextButtonExtensions {

// On phones and tablets, where nothing is ever hovered, the button always has its highlight colour. Does nothing
// elsewhere.
void MakePrimaryMobileButton(GraphicButton& button);

} // namespace TextButtonExtensions

} // namespace warren
