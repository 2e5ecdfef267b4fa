/*
 * Takes a typed command from a privileged user and passes it to the component that has it. Update
 * polls the keys and opens the console, closes it, or has RunLine split the line and call
 * HandleCommand. The "skin" command is handled here, by changing the user's stored rabbit and the
 * one in play. Modules are looked up at each opening and for each command, so they may come and go
 * with the scenes.
 */
#include "admin/console/ClientConsoleComponent.h"

#include "backend/items/RemoteItemManager.h"
#include "backend/records/User.h"
#include "backend/records/UserData.h"
#include "core/ListExtensions.h"
#include "core/StringExtensions.h"
#include "engine/Scene.h"
#include "shell/App.h"
#include "shell/Interface.h"
#include "shell/Toast.h"
#include "shell/levels/GameplayScene.h"
#include "shell/loading/SceneTransitioner.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/SelectionExtensions.h"
#include "ui/TextField.h"
#include "ui/keys/KeyListenerLayer.h"
#include "ui/panels/NotificationPanel.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <map>
#include <optional>

namespace warren {

namespace {

constexpr Key BackQuote{53};

constexpr auto SkinUsage = R"(Usage: skin <skin_name | "cycle <seconds|stop>">)";
constexpr auto CycleUsage = R"(Usage: skin cycle <seconds|"stop">)";

// Splits the line at each space. Two spaces in a row give an empty word.
std::vector<std::string> WordsOf(const std::string& line) {
    // Starts with one empty word, so the result always has a first word that callers can take.
    // "skin cycle 2" gives "skin", "cycle" and "2".
    std::vector<std::string> words(1);
    for (const char character : line) {
        if (character == ' ')
            words.emplace_back();
        else
            words.back() += character;
    }
    return words;
}

// Parses a number. The decimal separator may be a comma, as on many keyboards.
std::optional<float> SecondsOf(std::string text) {
    // from_chars knows only the point, so "1,5" becomes "1.5" in this copy of the text.
    std::ranges::replace(text, ',', '.');
    float number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The whole text has to be a number: "2s" stops at the "s" and fails, as does an empty text.
    // from_chars also accepts "inf" and "nan", which the last check rejects.
    if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(number))
        return {};
    return number;
}

bool IsWritingElsewhere(const Scene& scene) {
    return std::ranges::any_of(scene.FindAll<TextField>(), &TextField::IsSelected);
}

// Gives null unless a level is loaded and has a local player. The environment is read only once
// there is a level.
GameplayScene* SceneWithRabbit(const Scene& scene) {
    GameplayScene* play = scene.Find<GameplayScene>();
    return play && play->GetLevel() && play->Manager().Environment().localPlayer ? play : nullptr;
}

// The stored record changes first, because the outfit is derived from it. Without a rabbit in
// play, only the record changes.
void Wear(const Scene& scene, const std::string& skinName) {
    UserData::Current().equippedRabbit.skinName = skinName;
    if (const GameplayScene* play = SceneWithRabbit(scene))
        play->Play().SetOutfit(LevelPlay::OutfitOf(UserData::Current().equippedRabbit));
}

} // namespace

void ClientConsoleComponent::OnCreate() {
    // Only this child is hidden, not the component's own object, so that Update keeps running and
    // can notice the opening key.
    _display = &Child<Element>(*this, "display").Owner();
    _inputField = &Child<TextField>(*this, "field");
    _display->SetActive(false);
}

void ClientConsoleComponent::Update() {
    App& app = AppOf(*this);
    const auto& keys = app.GetInterface().Keys().Devices()->Keys();
    // While another scene loads, nothing gets keys, and the console can't be used either.
    const bool isAllowed = User::Current().IsAdminOrPrivileged(User::Privilege::ClientConsole) &&
                           !app.Transitioner().IsTransitionScreenLoaded();
    // The return keeps the key press that opens the console from also reaching the closing check
    // below in the same frame.
    if (!IsOpen()) {
        if (isAllowed && keys.WasPressed(BackQuote) && !IsWritingElsewhere(GetScene()))
            ActivateConsole();
        return;
    }
    if (keys.WasPressed(BackQuote))
        _inputField->SetText(_typed); // removes the character that this key press has typed
    // Closing has priority over running a line. By now the field holds "skin" again rather than
    // "skin`", so ClearInput remembers the line without the back quote.
    if (!isAllowed || keys.WasPressed(BackQuote) || keys.WasPressed(Key::Escape))
        DeactivateConsole();
    else if (keys.WasPressed(Key::Return))
        RunLine();
    else if (keys.WasPressed(Key::Up))
        _inputField->SetText(_lastInput);
    _typed = _inputField->Text();
}

void ClientConsoleComponent::ActivateConsole() {
    Owner().SetSiblingIndex(Owner().Parent()->Children().size() - 1); // in front of everything else
    _display->SetActive(true);
    AppOf(*this).GetInterface().Keys().SetActiveKeyListenerLayer(KeyListenerLayer::Console);
    ReadCommands();
    _inputField->Focus();
}

void ClientConsoleComponent::DeactivateConsole() {
    AppOf(*this).GetInterface().Keys().RestoreLastActiveKeyListenerLayer(KeyListenerLayer::Console);
    ClearInput();
    SceneObjectExtensions::DeselectIfSelected(_inputField->Owner(), "ClientConsoleComponent.DeactivateConsole");
    _display->SetActive(false);
}

// An empty field leaves the remembered line alone, so opening and closing the console doesn't lose
// it. Closing with Escape also remembers an unfinished line.
void ClientConsoleComponent::ClearInput() {
    if (_inputField->Text().empty())
        return;
    _lastInput = _inputField->Text();
    _inputField->SetText("");
}

// Shows the names of all commands while the text field is empty. Warns about commands that several modules have.
void ClientConsoleComponent::ReadCommands() const {
    // The map sorts the names and counts their modules. With this component, "keep" and "play",
    // the placeholder reads "keep, play, skin". A second module with "keep" raises its count to 2
    // and causes the warning.
    std::map<std::string, int> modulesByCommand;
    for (const IClientConsoleModule* module : GetScene().FindAll<IClientConsoleModule>()) {
        for (const std::string& command : module->Commands())
            ++modulesByCommand[command];
    }
    std::string known;
    std::string conflicts;
    for (const auto& [command, modules] : modulesByCommand) {
        known += (known.empty() ? "" : ", ") + command;
        if (modules > 1)
            conflicts += (conflicts.empty() ? "" : ", ") + command;
    }
    Child<Label>(*_inputField, "placeholder").SetText(known);
    NotificationPanel* toast = NotificationPanel::FindMainPanel(GetScene());
    if (!conflicts.empty() && toast)
        toast->DisplayInfoText("Warning: Conflicting command handlers: " + conflicts, Toast::Usual);
}

void ClientConsoleComponent::RunLine() {
    const std::string line = StringExtensions::ToLower(StringExtensions::Trim(_inputField->Text()));
    if (line.empty())
        return;
    const std::vector<std::string> words = WordsOf(line);
    HandleCommand(words.front(), {words.begin() + 1, words.end()});
    DeactivateConsole();
}

void ClientConsoleComponent::HandleCommand(const std::string& command, const std::vector<std::string>& arguments) {
    // Has to come before the search: this component is itself a module with "skin", so the search
    // would find it and call this method again without end.
    if (command == "skin")
        return HandleSkinCommand(arguments);
    for (IClientConsoleModule* module : GetScene().FindAll<IClientConsoleModule>()) {
        const std::vector<std::string> commands = module->Commands();
        if (std::ranges::find(commands, command) != commands.end())
            return module->HandleCommand(command, arguments);
    }
    Toast::DisplayErrorText("Unknown command: " + command);
}

void ClientConsoleComponent::HandleSkinCommand(const std::vector<std::string>& arguments) {
    if (arguments.empty())
        Toast::DisplayErrorText(SkinUsage);
    else if (arguments[0] == "cycle")
        HandleCycleCommand(arguments.size() > 1 ? arguments[1] : "");
    else if (SceneWithRabbit(GetScene()))
        Wear(GetScene(), arguments[0]);
}

// Bad input returns before Stop, so a running cycle goes on. A number replaces the running cycle,
// so that two never compete, and "stop" only ends it.
void ClientConsoleComponent::HandleCycleCommand(std::string_view seconds) {
    const std::optional<float> pause = SecondsOf(std::string(seconds));
    if (!pause && seconds != "stop")
        return Toast::DisplayErrorText(CycleUsage);
    _cycleSkinsRoutine.Stop();
    if (pause)
        _cycleSkinsRoutine = StartRoutine(CycleSkins(*pause));
}

// Shows random skins, with a pause after each. If the pause is 0, each skin is still visible for a frame.
Routine ClientConsoleComponent::CycleSkins(Seconds pause) {
    for (;;) {
        const std::vector<std::string> skins = RemoteItemManager::GetCachedSkinNames(ItemClass::Rabbit);
        if (skins.empty())
            co_return;
        Wear(GetScene(), ListExtensions::RandomObject(skins));
        co_await pause;
    }
}

} // namespace warren
