/*
 * Operates the level builder by short text steps, such as "drag:1,2:3,4", and collects pictures of
 * the window. A step is split at its first colon, its positions are converted from cells to
 * pixels, and its name selects an action, which mostly sends mouse, finger or key input. Open must
 * succeed first, because positions and the toolbox are looked up in the builder scene without a
 * check. Saving goes through the file that was handed over on opening.
 */
#include "Workbench.h"

#include "engine/Files.h"
#include "engine/RecordJson.h"
#include "level/LevelFactory.h"
#include "shell/Program.h"
#include "shell/loading/SceneTransitioner.h"
#include "workshop/builder/BuilderHud.h"
#include "workshop/builder/MainToolbox.h"
#include "workshop/builder/ZBPBuilderScene.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <iterator>

namespace warren {

namespace {

// The seed is fixed, so that a theme gives the same level in each run and pictures of it can be
// compared.
Level NewLevel(Theme theme) {
    Random random(1);
    Level level = LevelFactory::TemplateLevel(random, LevelFactory::DefaultDimension, theme);
    level.name = "The Long Way Round";
    return level;
}

} // namespace

// `_file` is where the builder saves this visit's level; Keep reads it from there.
bool Workbench::Open(Theme theme, const std::optional<Level>& known) {
    if (!_game.AwaitStart())
        return false;
    ZBPSceneTransitioner::TransitionToBuilderScene(
        *_game.app, ZBPSceneTransitioner::BeginVisit(known ? *known : NewLevel(theme), _file));
    return Await([this] { return _game.program->GetScene().Find<ZBPBuilderScene>() != nullptr; });
}

// Also waits for the transition to end, so that the next step doesn't act in the middle of it.
// Gives up after 10,000 waits; the result then only tells whether the condition holds.
bool Workbench::Await(const std::function<bool()>& isThere) {
    constexpr int Patience = 10'000;
    for (int i = 0; i < Patience && (!isThere() || _game.app->Transitioner().IsTransitioning()); ++i)
        _input.Wait(1);
    return isThere();
}

// The builder scene must be open, since the result of the lookup is dereferenced unchecked.
ZBPBuilderScene& Workbench::Builder() const {
    return *_game.program->GetScene().Find<ZBPBuilderScene>();
}

// OnScreen counts from the middle of the screen in units of half its height, on both axes. On a
// screen of 1600 x 900, (0.5, -0.2) becomes (800 + 225, 450 - 90) = (1025, 360).
Vector2 Workbench::PixelOf(Vector2 world) const {
    const Screen screen = _game.program->GetWindow().GetScreen();
    const auto height = static_cast<float>(screen.height);
    return Vector2{static_cast<float>(screen.width) / 2, height / 2} + Builder().Stage().OnScreen(world) * (height / 2);
}

// What follows the colon of a step, with its positions converted to pixels.
struct Workbench::Step {
    std::string with;
    int placeCount = 0;
    Vector2 from = {};
    Vector2 to = {};

    // Gives 0 if the text doesn't begin with a number, as in "wait" without a colon.
    int Number() const { return std::atoi(with.c_str()); }
};

// The count of numbers read decides: "3,4" has one place, "3,4:5,6" has two, and "20" or a name
// has none and is only kept as text. Returning early then also avoids the need for a builder
// scene. Cell 3,4 is aimed at in its middle, 3.5,4.5.
Workbench::Step Workbench::Read(const std::string& with) const {
    Vector2 from;
    Vector2 to;
    const int numbers = std::sscanf(with.c_str(), "%f,%f:%f,%f", &from.x, &from.y, &to.x, &to.y);
    if (numbers < 2)
        return {.with = with};
    const Vector2 middleOfCell = {0.5f, 0.5f};
    return {with, numbers / 2, PixelOf(from + middleOfCell), PixelOf(to + middleOfCell)};
}

// Returns false if the name is unknown, if the step has too few positions, or if the action itself
// fails.
bool Workbench::Do(const std::string& step) {
    struct Way {
        std::string_view name;
        int placeCount;
        std::function<bool(const Step&)> go;
    };
    // Adapts actions that return nothing to the table, where each must report success.
    const auto always = [](auto act) {
        return [act](const Step& told) {
            act(told);
            return true;
        };
    };
    const Way ways[] = {
        {"picture", 0, always([this](const Step&) { TakePicture(); })},
        {"now", 0, always([this](const Step&) { _input.pictures.push_back(_game.program->TakePicture()); })},
        {"wait", 0, always([this](const Step& told) { _input.Wait(told.Number()); })},
        {"film", 0, always([this](const Step& told) { _input.Film(told.Number()); })},
        {"take", 0, [this](const Step& told) { return Take(told.with); }},
        {"press", 0, [this](const Step& told) { return Press(told.with); }},
        {"keep", 0, [this](const Step& told) { return Keep(told.with); }},
        {"hold", 0, always([this](const Step& told) { _input.Key(told.with, true); })},
        {"let", 0, always([this](const Step& told) { _input.Key(told.with, false); })},
        {"key", 0, always([this](const Step& told) {
             _input.Key(told.with, true);
             _input.Key(told.with, false);
         })},
        {"finger", 0, always([this](const Step& told) { _input.UseFinger(told.Number()); })},
        {"down", 1, always([this](const Step& told) { _input.PutDown(told.from); })},
        {"glide", 1, always([this](const Step& told) { _input.Glide(told.from); })},
        {"up", 0, always([this](const Step&) { _input.Lift(); })},
        {"over", 1, always([this](const Step& told) { _input.MoveMouse(told.from); })},
        {"put", 1, always([this](const Step& told) { _input.Drag(told.from, told.from); })},
        {"edit", 1, always([this](const Step& told) { _input.Drag(told.from, told.from, SDL_BUTTON_RIGHT); })},
        {"drag", 2, always([this](const Step& told) { _input.Drag(told.from, told.to); })},
    };
    // Without a colon, the whole step is the name and the rest is empty. Both limits keep substr
    // within the string: for "picture", they give 7 and 7.
    const size_t colon = std::min(step.find(':'), step.size());
    const std::string name = step.substr(0, colon);
    const Step told = Read(step.substr(std::min(colon + 1, step.size())));
    const Way* way = std::ranges::find(ways, name, &Way::name);
    // The order matters: `way` may only be read once it is known not to be the end of the table.
    return way != std::end(ways) && told.placeCount >= way->placeCount && way->go(told);
}

void Workbench::TakePicture() {
    _input.Wait(30);
    _input.pictures.push_back(_game.program->TakePicture());
}

// GetToolboxItem may not find a card whose page isn't shown, so the pages are turned until it
// does, at most twice if the highest index is 2. Kinds on no page are looked up in the open family
// popup, without turning pages.
bool Workbench::Take(const std::string& kind) {
    const MainToolbox& toolbox = *Builder().Hud().toolbox;
    const EntityToolboxItem* card = toolbox.Toolbox().GetToolboxItem(kind);
    const bool isOnAPage = std::ranges::find(toolbox.Toolbox().Names(), kind) != toolbox.Toolbox().Names().end();
    for (int page = toolbox.Toolbox().MaxPageIndex(); isOnAPage && !card && page > 0; --page) {
        toolbox.Toolbox().PageRight();
        _input.Wait(2);
        card = toolbox.Toolbox().GetToolboxItem(kind);
    }
    if (!card && toolbox.FamilyPopup())
        card = toolbox.FamilyPopup()->Toolbox().GetToolboxItem(kind);
    if (!card)
        return false;
    const Element& element = *card->GetComponent<Element>();
    // The card's position is in canvas units, but the mouse needs pixels.
    const Vector2 pixel = element.MiddleOnCanvas() * element.GetCanvas()->PixelsPerUnit();
    _input.Drag(pixel, pixel);
    return true;
}

bool Workbench::Press(const std::string& named) {
    const bool isThere = _game.Press(named);
    if (isThere)
        _input.Wait(20);
    return isThere;
}

// Saves the level and writes it to a file. Returns false if the level is incomplete.
bool Workbench::Keep(const std::filesystem::path& file) {
    // Removes the previous save, so that Load can't mistake it for a new one if the builder
    // refuses to save. There may be no such file yet, hence the ignored error.
    std::error_code ignored;
    std::filesystem::remove(_file, ignored);
    std::optional<Level> saved = Press("save") ? LevelFileManager::Load(_file) : std::nullopt;
    if (!saved)
        return false;
    saved->isKingdom = false;
    // Write returns an error code, so no error means true.
    return !Files::Write(file, ToJson(*saved));
}

} // namespace warren
