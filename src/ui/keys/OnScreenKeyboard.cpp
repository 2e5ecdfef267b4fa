/*
 * Lets a player type into a text field by choosing letters from a grid. The board activates its
 * own key layer when it is created and gives it back in OnDisable(), however it closes.
 * UpdateActions() either moves the choice, which Show() redraws, or turns a button into an SDL
 * event, which Tell() passes to the field. The chosen cell is kept as column and row, and Chosen()
 * converts it to the index shared by the letters and the key objects.
 */
#include "ui/keys/OnScreenKeyboard.h"

#include "core/InputDeviceChangeListener.h"
#include "engine/Scene.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/TextField.h"
#include "ui/keys/KeyBadge.h"
#include "ui/keys/KeyListenerLayer.h"
#include "ui/keys/KeyListenerManager.h"

#include <SDL2/SDL.h>

#include <string>
#include <string_view>
#include <utility>

namespace warren {

namespace {

constexpr int LetterColumns = 10;
// Both strings list the keys row by row, so one index finds a key in either: 10 is "q" here and
// "Q" below. Each key must be a single byte, because Letter() returns one char.
constexpr std::string_view SmallLetters = "1234567890qwertyuiopasdfghjkl@zxcvbnm._ ";
constexpr std::string_view LargeLetters = "!?#$%&*+-/QWERTYUIOPASDFGHJKL'ZXCVBNM,: ";
constexpr int LetterRows = static_cast<int>(SmallLetters.size()) / LetterColumns;
static_assert(SmallLetters.size() == LargeLetters.size() && SmallLetters.size() % LetterColumns == 0);

} // namespace

void OnScreenKeyboard::Open(TextField& field, std::function<void()> onDone) {
    auto& board = field.GetComponent<Element>()->GetCanvas()->Make<OnScreenKeyboard>("letter_board");
    board._field = &field;
    board._onDone = std::move(onDone);
}

void OnScreenKeyboard::OnCreate() {
    // Set before the layer is activated, because activating it compares this number with the
    // active layer.
    keyListenerLayer = KeyListenerLayer::Dropdown;
    if (KeyListenerManager* keys = KeyListenerManager::Find(GetScene()))
        keys->SetActiveKeyListenerLayer(keyListenerLayer);
    SceneObject& keys = Child<Element>(*this, "keys").Owner();
    // Makes one object per letter, in the order of the strings, because Show() matches the
    // children to the letters by position.
    for (size_t i = 0; i < SmallLetters.size(); ++i)
        GetComponent<Element>()->GetCanvas()->Make("letter_key", &keys);
    Show();
}

void OnScreenKeyboard::OnActionSetCreated() {
    const std::pair<const char*, const PlayerAction*> helps[] = {
        {"shift", &actionSet->shift}, {"erase", &actionSet->erase}, {"done", &actionSet->done}};
    // The badges are bound here and not in OnCreate(), because `actionSet` is null until the board
    // listens. The template needs a badge at each of the three names.
    for (const auto& [name, action] : helps)
        KeyBadge::Of(Child<Element>(*this, name))->BindToPlayerAction(*action);
}

void OnScreenKeyboard::OnDisable() {
    KeyListener::OnDisable();
    if (KeyListenerManager* keys = KeyListenerManager::Find(GetScene()))
        keys->RestoreLastActiveKeyListenerLayer(keyListenerLayer);
}

// Closes as soon as the player uses the keyboard or the mouse.
void OnScreenKeyboard::Update() {
    const InputDeviceChangeListener* devices = InputDeviceChangeListener::Instance();
    const bool isByController = devices && devices->lastDeviceClass == DeviceClass::Controller;
    if (!_field || !_field->IsSelected() || !isByController)
        GetScene().Destroy(Owner());
}

void OnScreenKeyboard::UpdateActions(OnScreenKeyboardActionSet& actions) {
    KeyListener::UpdateActions(actions);
    if (TakePress(actions.up))
        Choose(_column, _row - 1);
    else if (TakePress(actions.down))
        Choose(_column, _row + 1);
    else if (TakePress(actions.left))
        Choose(_column - 1, _row);
    else if (TakePress(actions.right))
        Choose(_column + 1, _row);
    SDL_Event event;
    // The zeros also end the text after its single letter, since SDL text is null-terminated.
    SDL_zero(event);
    if (TakePress(actions.write)) {
        event.type = SDL_TEXTINPUT;
        event.text.text[0] = Letter(Chosen());
        Tell(event);
    } else if (TakePress(actions.erase)) {
        event.type = SDL_KEYDOWN;
        event.key.keysym.sym = SDLK_BACKSPACE;
        Tell(event);
    } else if (TakePress(actions.shift)) {
        _isShifted = !_isShifted;
        Show();
    } else if (TakeRelease(actions.done)) {
        GetScene().Destroy(Owner());
        if (_field)
            _onDone();
    }
}

void OnScreenKeyboard::Tell(const SDL_Event& event) const {
    if (_field)
        _field->HandleText(event);
}

void OnScreenKeyboard::Choose(int column, int row) {
    // Wraps around at the edges. The count is added first because the remainder of a negative
    // number is negative in C++: left of column 0 is (-1 + 10) % 10 = 9.
    _column = (column + LetterColumns) % LetterColumns;
    _row = (row + LetterRows) % LetterRows;
    Show();
}

size_t OnScreenKeyboard::Chosen() const {
    return static_cast<size_t>(_row) * LetterColumns + static_cast<size_t>(_column);
}

char OnScreenKeyboard::Letter(size_t key) const {
    return _isShifted ? LargeLetters[key] : SmallLetters[key];
}

void OnScreenKeyboard::Show() {
    const auto& keys = Child<Element>(*this, "keys").Owner().Children();
    for (size_t i = 0; i < keys.size(); ++i) {
        const auto& key = *keys[i]->GetComponent<Element>();
        const char letter = Letter(i);
        // A space would look like an empty key, so a visible sign is drawn for it; writing still
        // sends the real space from Letter().
        Child<Label>(key, "text").SetText(letter == ' ' ? "\u2423" : std::string(1, letter));
        Child<Element>(key, "chosen").Owner().SetActive(i == Chosen());
    }
}

} // namespace warren
