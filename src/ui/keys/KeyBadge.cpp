/*
 * Shows a player action as a key name or a button picture, whichever fits the input device.
 * BindToPlayerAction() stores the action's primary key and button, and UpdateDisplay() chooses
 * between them, at once and again when the device changes. SetKeyText() and SetKeySprite() each
 * fill one of two children and end in Show(), which swaps the children and resizes the badge.
 */
#include "ui/keys/KeyBadge.h"

#include "core/Device.h"
#include "core/InputDeviceChangeListener.h"
#include "core/PlayerActionExtensions.h"
#include "engine/ListenWhileAlive.h"
#include "engine/Utf16.h"
#include "engine/input/KeyName.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/ColorPalette.h"
#include "ui/Label.h"
#include "ui/Picture.h"

#include <algorithm>

namespace warren {

KeyBadge* KeyBadge::Of(const Component& control) {
    const auto badges = control.Owner().GetComponentsInChildren<KeyBadge>(true);
    return badges.empty() ? nullptr : badges.front();
}

void KeyBadge::OnCreate() {
    _deviceChanged = ListenWhileAlive(*this, InputDeviceChangeListener::OnInputDeviceChanged(),
                                      [this](DeviceClass device, DeviceStyle style) { UpdateDisplay(device, style); });
}

void KeyBadge::BindToPlayerAction(const PlayerAction& action) {
    _key = PlayerActionExtensions::GetPrimaryKeyboardBinding(action);
    _control = PlayerActionExtensions::GetPrimaryControllerBinding(action);
    const InputDeviceChangeListener* devices = InputDeviceChangeListener::Instance();
    // Without a listener instance the device counts as Unknown, so the stored key decides what is
    // shown, and only on a desktop.
    UpdateDisplay(devices ? devices->lastDeviceClass : DeviceClass::Unknown,
                  devices ? devices->lastDeviceStyle : DeviceStyle::Unknown);
}

// Hides the badge on phones, and if the current device has no key or button for the action.
void KeyBadge::UpdateDisplay(DeviceClass device, DeviceStyle style) {
    const InputDeviceChangeListener* devices = InputDeviceChangeListener::Instance();
    const DeviceIconManager* icons = devices ? devices->GetDeviceIconManager() : nullptr;
    const bool isController = device == DeviceClass::Controller && icons;
    const Sprite* glyph = isController && _control ? icons->GetSprite(style, *_control) : nullptr;
    // With a controller and icons, a missing glyph hides the badge even if the action has a key;
    // the text set below then stays unseen.
    Owner().SetActive(!HideKeyBadges && (isController ? glyph != nullptr : _key && Device::IsDesktop()));
    if (glyph)
        SetKeySprite(*glyph);
    else if (_key)
        SetKeyText(*_key == Key::Escape   ? "ESC"
                   : *_key == Key::Delete ? "DEL"
                                          : NameOfKey(*_key, MediaOf(*this).terms));
}

void KeyBadge::SetKeyText(std::string_view text) {
    constexpr float LetterWidth = 8;
    Child<Label>(*this, "text").SetText(text);
    const auto letters = static_cast<float>(ToUtf16(text).size());
    // One letter gives a square of 20. "ESC" would need 3 * 8 = 24 and gets the minimum of 40,
    // while six letters get 6 * 8 = 48.
    Show(true, letters > 1 ? std::max(LongTextWidth, letters * LetterWidth) : TextBadgeSize, TextBadgeSize);
}

void KeyBadge::SetKeySprite(const Sprite& sprite) {
    Child<Picture>(*this, "glyph").SetSprite(&sprite);
    Show(false, ImageBadgeSize, ImageBadgeSize);
}

void KeyBadge::Show(bool isText, float width, float height) {
    Child<Label>(*this, "text").Owner().SetActive(isText);
    Child<Picture>(*this, "glyph").Owner().SetActive(!isText);
    Place& place = GetComponent<Element>()->EditPlace();
    place.width = width;
    place.height = height;
}

void KeyBadge::SetNotificationEnabled(bool isEnabled) {
    const ColorPalette& palette = MediaOf(*this).palette;
    Child<Label>(*this, "text").SetColor(isEnabled ? palette.lightTextColor : palette.darkTextColor);
    // The background is optional: without a picture on the badge's own object, only the text
    // changes its color.
    if (Picture* background = GetComponent<Picture>())
        background->SetColor(isEnabled ? palette.errorColor : White);
}

} // namespace warren
