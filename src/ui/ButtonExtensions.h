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

// The skins of buttons: for each a folder with the pictures "normal", "highlighted", "pressed" and "inactive".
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

// The first on the object or below it, switched off or not; null without one or without an object.
Button* GetButton(const SceneObject* object);
Toggle* GetToggle(const SceneObject* object);
Picture* GetImage(const SceneObject* object);
GraphicButton* GetGraphicButton(const SceneObject* object);

// `part` is anything on the canvas that the pictures are for.
SpriteState MakeSpriteState(const Component& part, std::string_view color);
// "NAME", "NAME_highlighted", "NAME_pressed" and "NAME_inactive" from any folder of pictures.
SpriteState MakeSpriteState(const Component& part, std::string_view name, std::string_view atlas);

// A text colour also stays when the button is hovered or selected.
void MakeButton(Control& button, std::string_view color, std::optional<Color> textColor = {});
void MakeButton(Control& button, std::string_view name, std::string_view atlas);

void MakePurpleLightButton(Control& button);
void MakePurpleDarkButton(Control& button, std::optional<Color> textColor = {});
void MakePurpleGoldButton(Control& button);
void MakeGoldButton(Control& button, std::optional<Color> textColor = {});
void MakeButterButton(Control& button, std::optional<Color> textColor = {});
void MakeRedButton(Control& button);
void MakeDiscordButton(Control& button);

// Three golden flashes of 0.3 seconds. Run it on a component of yours; the button ends as it was, also when the routine
// is stopped.
Routine FlashGold(Ref<Control> button, bool updateSelectables);

} // namespace ButtonExtensions

namespace TextButtonExtensions {

// On phones and tablets, where nothing is ever highlighted, the button always has the brighter colour.
void MakePrimaryMobileButton(GraphicButton& button);

} // namespace TextButtonExtensions

} // namespace warren
