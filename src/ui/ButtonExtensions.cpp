/*
 * Skins controls by fetching one sprite per state from the canvas's sprite cache and, where asked,
 * fixing the text colour. The functions for single skins choose a skin, in some cases with a text
 * colour, and hand it to MakeButton(), which applies it. FlashGold() takes the same path
 * repeatedly and relies on ButtonLook to put the first look back. Sprites and palette come from
 * MediaOf(), so a control must already be on a canvas when it is skinned.
 */
#include "ui/ButtonExtensions.h"

#include "core/Device.h"
#include "engine/graphics/SpriteCache.h"
#include "ui/Button.h"
#include "ui/Canvas.h"
#include "ui/ColorPalette.h"
#include "ui/GraphicButton.h"
#include "ui/Label.h"
#include "ui/Picture.h"
#include "ui/StateGraphics.h"
#include "ui/Toggle.h"

#include <string>

namespace warren {

namespace ButtonExtensions {

namespace {

template<class T> T* FirstIn(const SceneObject* object) {
    T* first = nullptr;
    if (object) {
        object->ForEachComponent<T>(
            [&](T& component) {
                // The walk goes on after a match, so later matches are visited but ignored.
                if (!first)
                    first = &component;
            },
            true);
    }
    return first;
}

// Remembers how a button looks, and restores that when the routine ends or is stopped.
class ButtonLook {
public:
    // Needs a non-null button, because its sprites are read at once. Without a
    // SelectableGraphicColor, no text colour is recorded and Restore() resets only the sprites.
    explicit ButtonLook(Ref<Control> button) : _button(button), _sprites(button->Sprites()) {
        if (const auto* color = button->GetComponent<SelectableGraphicColor>())
            _textColor = color->normalColor;
    }
    // A copy would restore the look a second time when it is destroyed.
    ButtonLook(const ButtonLook&) = delete;
    ButtonLook& operator=(const ButtonLook&) = delete;
    ~ButtonLook() { Restore(); }

    std::optional<Color> TextColor() const { return _textColor; }

    void Restore() const {
        if (!_button)
            return;
        _button->SetSprites(_sprites);
        if (!_textColor)
            return;
        SelectableGraphicColorExtensions::SetNormalColor(_button->Owner(), *_textColor);
        // MakeButton() disables these components on the button's own object, so only those are
        // enabled again. Others further down keep their state.
        _button->Owner().ForEachComponent<SelectableGraphicColor>([this](SelectableGraphicColor& color) {
            if (&color.Owner() == &_button->Owner())
                color.SetEnabled(true);
        });
    }

private:
    Ref<Control> _button;
    SpriteState _sprites;
    std::optional<Color> _textColor;
};

} // namespace

Button* GetButton(const SceneObject* object) {
    return FirstIn<Button>(object);
}
Toggle* GetToggle(const SceneObject* object) {
    return FirstIn<Toggle>(object);
}
Picture* GetImage(const SceneObject* object) {
    return FirstIn<Picture>(object);
}
GraphicButton* GetGraphicButton(const SceneObject* object) {
    return FirstIn<GraphicButton>(object);
}

SpriteState MakeSpriteState(const Component& part, std::string_view color) {
    const SpriteCache& sprites = MediaOf(part).sprites;
    // For "gold" this gives the folder "ui/buttons/gold".
    const std::string skin = std::string(ButtonSpriteAtlasResourcePath).append("/").append(color);
    const Sprite* highlighted = sprites.Find(skin, "highlighted");
    return {.normal = sprites.Find(skin, "normal"),
            .highlighted = highlighted,
            .selected = highlighted,
            .pressed = sprites.Find(skin, "pressed"),
            .disabled = sprites.Find(skin, "inactive")};
}

SpriteState MakeSpriteState(const Component& part, std::string_view name, std::string_view atlas) {
    const auto find = [&](std::string_view state) {
        return MediaOf(part).sprites.Find(atlas, std::string(name).append(state));
    };
    return {.normal = find(""),
            .highlighted = find("_highlighted"),
            .selected = find("_highlighted"),
            .pressed = find("_pressed"),
            .disabled = find("_inactive")};
}

void MakeButton(Control& button, std::string_view name, std::string_view atlas) {
    button.SetSprites(MakeSpriteState(button, name, atlas));
}

void MakeButton(Control& button, std::string_view color, std::optional<Color> textColor) {
    // Without a target graphic nothing changes, not even the text colour.
    if (!button.TargetGraphic())
        return;
    button.SetSprites(MakeSpriteState(button, color));
    if (!textColor)
        return;
    if (Label* label = FirstIn<Label>(&button.Owner()))
        label->SetColor(*textColor);
    SelectableGraphicColorExtensions::SetNormalColor(button.Owner(), *textColor);
    // Enabled components would change the text colour again on hover or selection.
    for (const auto& component : button.Owner().Components()) {
        if (auto* selectable = ComponentCast<SelectableGraphicColor>(*component))
            selectable->SetEnabled(false);
    }
}

void MakePurpleLightButton(Control& button) {
    MakeButton(button, ButtonColor::PurpleLight, MediaOf(button).palette.darkTextColor);
}
void MakePurpleDarkButton(Control& button, std::optional<Color> textColor) {
    MakeButton(button, ButtonColor::PurpleDark, textColor.value_or(MediaOf(button).palette.lightTextColor));
}
void MakePurpleGoldButton(Control& button) {
    MakeButton(button, ButtonColor::PurpleGold);
}
void MakeGoldButton(Control& button, std::optional<Color> textColor) {
    MakeButton(button, ButtonColor::Gold, textColor.value_or(MediaOf(button).palette.darkTextColor));
}
// Has no default colour: without `textColor`, the text and its hover colours stay as they are.
void MakeButterButton(Control& button, std::optional<Color> textColor) {
    MakeButton(button, ButtonColor::Butter, textColor);
}
void MakeRedButton(Control& button) {
    MakeButton(button, ButtonColor::Red, MediaOf(button).palette.darkTextColor);
}
void MakeDiscordButton(Control& button) {
    MakeButton(button, ButtonColor::Discord, White);
}

Routine FlashGold(Ref<Control> button, bool updateSelectables) {
    constexpr int Flashes = 3;
    constexpr float HalfFlash = 0.15f;
    if (!button)
        co_return;
    // Taken once before the loop, so that it holds the look from before the first flash. It lives
    // in the routine's frame, so its destructor also runs if the routine is stopped halfway.
    const ButtonLook look(button);
    // Checks the button again each time, as it may disappear during a wait. Three flashes of 2 *
    // 0.15 seconds take 0.9 seconds.
    for (int flash = 0; flash < Flashes && button; ++flash) {
        // Without `updateSelectables`, the text keeps its recorded colour. If none was recorded,
        // MakeGoldButton() falls back to the dark one.
        MakeGoldButton(*button, updateSelectables ? MediaOf(*button).palette.darkTextColor : look.TextColor());
        co_await Seconds{HalfFlash};
        look.Restore();
        co_await Seconds{HalfFlash};
    }
}

} // namespace ButtonExtensions

void TextButtonExtensions::MakePrimaryMobileButton(GraphicButton& button) {
    if (!Device::IsMobile())
        return;
    button.normalColor = button.highlightColor;
    button.ShowColor();
}

} // namespace warren
