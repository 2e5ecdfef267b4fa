// Draws the builder while somebody works in it, side by side in several languages:
//
//     workbench 1280x720 en,de sheet.png theme:snow take:ground drag:5,5:9,5 take:gold over:7,7
//
// A row of pictures is drawn at the end, and wherever a step says `picture`, once all is at rest, or `now`. The others
// are: `theme:THEME` before all others; `take:KIND` clicks a card; `put:X,Y` clicks a cell, `over:X,Y` only points at
// it, and `drag:X,Y:X,Y` goes from one to the other; `edit:X,Y` clicks with the right button; `press:CONTROL` is a
// button by its name, `press:CONTROL:2` the third of that name, and `key:KEY` one of the keyboard; `wait:FRAMES`.
//
// `open:FILE` before all others builds on at a level file, in which everything may be used. `keep:FILE` saves, as the
// button does it, and writes what was saved as such a file.
//
// To see how it moves, `film:25` runs at 25 frames a second from then on and takes a picture every 50 ms, until
// `film:0`:
//
//     workbench 480x270 en film.png film:25 finger:1 down:7,8 wait:15 glide:4,4 up wait:5 film:0
//
// `finger:N` is what presses from now on, 0 the mouse; `down:X,Y`, `glide:X,Y` and `up`, where halves are the edges
// between cells; `hold:KEY` and `let:KEY`. In one language, the pictures stand in rows.

#include "app/Game.h"
#include "backend/LevelFileManager.h"
#include "core/TransformExtensions.h"
#include "engine/DataFolder.h"
#include "engine/Files.h"
#include "engine/graphics/Image.h"
#include "level/LevelDrawing.h"
#include "level/LevelFactory.h"
#include "shell/App.h"
#include "simulation/LevelEnvironment.h"
#include "ui/Control.h"
#include "workshop/Workshop.h"
#include "workshop/builder/BuilderHud.h"
#include "workshop/builder/MainToolbox.h"
#include "workshop/builder/ZBPBuilderScene.h"

#include <SDL2/SDL.h>
#include <algorithm>
#include <cstdio>
#include <map>
#include <ranges>
#include <thread>
#include <unistd.h>

namespace {

using namespace warren;

int Fail(const std::string& why) {
    std::fprintf(stderr, "%s\n", why.c_str());
    return 1;
}

class Workbench {
public:
    Workbench(Program& program, App& app) : _program(program), _app(app) {}

    std::vector<Image> pictures;

    // A new level, unless there is one to build on.
    bool Open(Theme theme, const std::optional<Level>& known) {
        if (!Await([this] { return _program.GetScene().Find<PulloutMenuScene>() != nullptr; }))
            return false;
        ZBPSceneTransitioner::TransitionToBuilderScene(known ? *known : NewLevel(theme), _file);
        return Await([this] { return _program.GetScene().Find<ZBPBuilderScene>() != nullptr; });
    }

    // False for one that is unknown, or can't be done.
    bool Do(const std::string& step) {
        const size_t colon = std::min(step.find(':'), step.size());
        const std::string what = step.substr(0, colon);
        const std::string with = colon < step.size() ? step.substr(colon + 1) : std::string();
        Coordinate from;
        Coordinate to;
        const int cells = std::sscanf(with.c_str(), "%d,%d:%d,%d", &from.x, &from.y, &to.x, &to.y);
        Vector2 place;
        const bool isPlace = std::sscanf(with.c_str(), "%f,%f", &place.x, &place.y) == 2;
        if (what == "picture") {
            TakePicture();
        } else if (what == "now") {
            pictures.push_back(_program.TakePicture());
        } else if (what == "wait") {
            Run(std::atoi(with.c_str()));
        } else if (what == "take") {
            return Take(with);
        } else if (what == "press") {
            return Press(with);
        } else if (what == "keep") {
            return Keep(with);
        } else if (what == "key") {
            Key(with, true);
            Key(with, false);
        } else if (what == "hold" || what == "let") {
            Key(with, what == "hold");
        } else if (what == "film") {
            Film(std::atoi(with.c_str()));
        } else if (what == "finger") {
            _finger = std::atoi(with.c_str());
        } else if (what == "down" && isPlace) {
            Point(SDL_FINGERDOWN, place);
        } else if (what == "glide" && isPlace) {
            Glide(place);
        } else if (what == "up") {
            Point(SDL_FINGERUP, _places[_finger]);
        } else if (what == "edit" && cells == 2) {
            Drag(PixelOf(from), PixelOf(from), SDL_BUTTON_RIGHT);
        } else if (what == "over" && cells == 2) {
            Mouse(SDL_MOUSEMOTION, PixelOf(from));
        } else if (what == "put" && cells == 2) {
            Drag(PixelOf(from), PixelOf(from));
        } else if (what == "drag" && cells == 4) {
            Drag(PixelOf(from), PixelOf(to));
        } else {
            return false;
        }
        return true;
    }

    void TakePicture() {
        Run(30);
        pictures.push_back(_program.TakePicture());
    }

private:
    static Level NewLevel(Theme theme) {
        Random random(1);
        Level level = LevelFactory::TemplateLevel(random, LevelFactory::DefaultDimension, theme);
        level.name = "The Long Way Round";
        return level;
    }

    ZBPBuilderScene& Builder() { return *_program.GetScene().Find<ZBPBuilderScene>(); }

    void Run(int frames) {
        for (int i = 0; i < frames; ++i) {
            _program.RunFrame(_frameSeconds);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            constexpr float SecondsBetweenPictures = 0.05f;
            _filmSeconds += _isFilming ? _frameSeconds : 0;
            if (_filmSeconds < SecondsBetweenPictures)
                continue;
            _filmSeconds -= SecondsBetweenPictures;
            pictures.push_back(_program.TakePicture());
        }
    }

    void Film(int framesPerSecond) {
        _isFilming = framesPerSecond > 0;
        _frameSeconds = _isFilming ? 1 / static_cast<float>(framesPerSecond) : MainLoop::FixedDelta;
        _filmSeconds = 0;
    }

    // With a finger or the mouse, in the middle of a cell.
    void Point(Uint32 type, Vector2 cell) {
        const Vector2 pixel = PixelAt(cell + Vector2{0.5f, 0.5f});
        _places[_finger] = cell;
        if (_finger == 0) {
            if (type == SDL_FINGERDOWN)
                Mouse(SDL_MOUSEMOTION, pixel);
            return Mouse(type == SDL_FINGERDOWN ? SDL_MOUSEBUTTONDOWN
                         : type == SDL_FINGERUP ? SDL_MOUSEBUTTONUP
                                                : SDL_MOUSEMOTION,
                         pixel);
        }
        const Screen screen = _program.GetWindow().GetScreen();
        SDL_Event event;
        SDL_zero(event);
        event.type = type;
        event.tfinger.fingerId = _finger;
        event.tfinger.x = pixel.x / static_cast<float>(screen.width);
        event.tfinger.y = 1 - pixel.y / static_cast<float>(screen.height);
        SDL_PushEvent(&event);
        Run(1);
    }

    void Glide(Vector2 to) {
        constexpr float Seconds = 0.4f;
        const Vector2 from = _places[_finger];
        const int steps = std::max(1, static_cast<int>(Seconds / _frameSeconds));
        for (int step = 1; step <= steps; ++step)
            Point(SDL_FINGERMOTION, from + (to - from) * (static_cast<float>(step) / static_cast<float>(steps)));
    }

    bool Await(const std::function<bool()>& isThere) {
        constexpr int Patience = 10'000;
        for (int i = 0; i < Patience && (!isThere() || _app.Transitioner().IsTransitioning()); ++i)
            Run(1);
        return isThere();
    }

    void Mouse(Uint32 type, Vector2 pixel, Uint8 button = SDL_BUTTON_LEFT) {
        SDL_Event event;
        SDL_zero(event);
        event.type = type;
        const int x = static_cast<int>(pixel.x);
        const int y = _program.GetWindow().GetScreen().height - static_cast<int>(pixel.y);
        if (type == SDL_MOUSEMOTION) {
            event.motion.x = x;
            event.motion.y = y;
        } else {
            event.button.button = button;
            event.button.x = x;
            event.button.y = y;
        }
        SDL_PushEvent(&event);
        Run(_isFilming ? 1 : 2);
    }

    void Drag(Vector2 from, Vector2 to, Uint8 button = SDL_BUTTON_LEFT) {
        Mouse(SDL_MOUSEMOTION, from);
        Mouse(SDL_MOUSEBUTTONDOWN, from, button);
        if (from != to)
            Mouse(SDL_MOUSEMOTION, to);
        Mouse(SDL_MOUSEBUTTONUP, to, button);
    }

    void Key(const std::string& name, bool isDown) {
        SDL_Event event;
        SDL_zero(event);
        event.type = isDown ? SDL_KEYDOWN : SDL_KEYUP;
        event.key.state = isDown ? SDL_PRESSED : SDL_RELEASED;
        event.key.keysym.scancode = SDL_GetScancodeFromName(name.c_str());
        SDL_PushEvent(&event);
        Run(2);
    }

    Vector2 PixelOf(Coordinate cell) { return PixelAt(LevelEnvironment::CenterForCoordinate(cell)); }
    Vector2 PixelAt(Vector2 world) {
        const Screen screen = _program.GetWindow().GetScreen();
        const Vector2 onScreen = Builder().Stage().OnScreen(world);
        const auto height = static_cast<float>(screen.height);
        return Vector2{static_cast<float>(screen.width) / 2, height / 2} + onScreen * (height / 2);
    }

    bool Take(const std::string& kind) {
        const MainToolbox& toolbox = *Builder().Hud().toolbox;
        const EntityToolboxItem* card = toolbox.Toolbox().GetToolboxItem(kind);
        const bool isOnAPage = std::ranges::find(toolbox.Toolbox().Names(), kind) != toolbox.Toolbox().Names().end();
        for (int page = toolbox.Toolbox().MaxPageIndex(); isOnAPage && !card && page > 0; --page) {
            toolbox.Toolbox().PageRight();
            Run(2);
            card = toolbox.Toolbox().GetToolboxItem(kind);
        }
        if (!card && toolbox.FamilyPopup())
            card = toolbox.FamilyPopup()->Toolbox().GetToolboxItem(kind);
        if (!card)
            return false;
        const Element& element = *card->GetComponent<Element>();
        const Vector2 pixel = element.MiddleOnCanvas() * element.GetCanvas()->PixelsPerUnit();
        Drag(pixel, pixel);
        return true;
    }

    // Without a number the topmost one; otherwise they are counted from below.
    bool Press(const std::string& named) {
        const size_t colon = std::min(named.find(':'), named.size());
        std::vector<Control*> controls;
        for (SceneObject* object : TransformExtensions::Descendants(Builder().GetCanvas().Owner())) {
            auto* control = object->name == named.substr(0, colon) && object->IsActiveInHierarchy()
                                ? object->GetComponent<Control>()
                                : nullptr;
            if (control && control->IsInteractable())
                controls.push_back(control);
        }
        const size_t index =
            colon < named.size() ? static_cast<size_t>(std::atoi(named.c_str() + colon + 1)) : controls.size() - 1;
        if (index >= controls.size())
            return false;
        controls[index]->OnSubmit();
        Run(20);
        return true;
    }

    // False while the builder finds something missing.
    bool Keep(const std::filesystem::path& file) {
        std::error_code none;
        std::filesystem::remove(_file, none);
        std::optional<Level> saved = Press("save") ? LevelFileManager::Load(_file) : std::nullopt;
        if (!saved)
            return false;
        saved->isKingdom = false;
        return !Files::Write(file, ToJson(*saved));
    }

    Program& _program;
    App& _app;
    const std::filesystem::path _file = *LevelFileManager::LevelFileName("workbench");

    float _frameSeconds = MainLoop::FixedDelta;
    bool _isFilming = false;
    float _filmSeconds = 0; // since the last picture
    int _finger = 0;
    std::map<int, Vector2> _places; // of the fingers
};

Result<std::vector<Image>> Draw(int width, int height, const std::string& language, std::vector<std::string> steps) {
    const auto program = Program::Open({.title = "Workbench", .width = width, .height = height, .isOffscreen = true});
    if (!program)
        return Failure{program.Error()};
    const auto interface = Interface::Open(**program);
    if (!interface)
        return Failure{interface.Error()};
    App app(**program, **interface, {});
    AddGame(app);
    AddWorkshop(app);
    app.Begin();
    Theme theme = Theme::Forest;
    std::optional<Level> known;
    if (!steps.empty() && steps.front().starts_with("theme:")) {
        theme = ThemeExtensions::ToTheme(steps.front().substr(6));
        steps.erase(steps.begin());
    } else if (!steps.empty() && steps.front().starts_with("open:")) {
        auto level = ReadLevelFile(steps.front().substr(5));
        if (!level)
            return Failure{level.Error()};
        known = std::move(*level);
        known->isKingdom = true;
        steps.erase(steps.begin());
    }
    Workbench workbench(**program, app);
    if (!workbench.Open(theme, known))
        return Failure{"the builder doesn't open"};
    app.SetLanguageCode(language);
    for (const std::string& step : steps) {
        if (!workbench.Do(step))
            return Failure{"can't do " + step};
    }
    workbench.TakePicture();
    return std::move(workbench.pictures);
}

// To be read line by line.
std::vector<std::vector<Image>> InRows(std::vector<Image> pictures) {
    constexpr size_t PicturesInRow = 5;
    std::vector<std::vector<Image>> columns(std::min(pictures.size(), PicturesInRow));
    for (size_t i = 0; i < pictures.size(); ++i)
        columns[i % PicturesInRow].push_back(std::move(pictures[i]));
    return columns;
}

// A column for each language.
Image Together(const std::vector<std::vector<Image>>& columns) {
    constexpr int Gap = 12;
    const Image& first = columns.front().front();
    const int width = first.width + Gap;
    const int height = first.height + Gap;
    Image sheet(static_cast<int>(columns.size()) * width - Gap,
                static_cast<int>(columns.front().size()) * height - Gap);
    std::ranges::fill(sheet.pixels, Pixel{255, 255, 255, 255});
    for (size_t column = 0; column < columns.size(); ++column) {
        for (size_t row = 0; row < columns[column].size(); ++row) {
            const Image& picture = columns[column][row];
            for (int y = 0; y < picture.height; ++y)
                std::copy_n(&picture.At(0, y), picture.width,
                            &sheet.At(static_cast<int>(column) * width, static_cast<int>(row) * height + y));
        }
    }
    return sheet;
}

} // namespace

int main(int count, char** words) {
    int width = 0;
    int height = 0;
    if (count < 4 || std::sscanf(words[1], "%4dx%4d", &width, &height) != 2)
        return Fail("usage: workbench WIDTHxHEIGHT LANGUAGE,LANGUAGE... FILE.png STEP...");
    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("warren_workbench_" + std::to_string(getpid()));
    DataFolder::Override(folder);
    std::vector<std::vector<Image>> columns;
    std::optional<Failure> failure;
    for (const auto language : std::views::split(std::string_view(words[2]), ',')) {
        auto pictures = Draw(width, height, std::string(language.begin(), language.end()), {words + 4, words + count});
        if (!pictures) {
            failure = Failure{pictures.Error()};
            break;
        }
        columns.push_back(std::move(*pictures));
    }
    std::filesystem::remove_all(folder);
    if (columns.size() == 1)
        columns = InRows(std::move(columns.front()));
    if (!failure)
        failure = WritePng(words[3], Together(columns));
    return failure ? Fail(failure->message) : 0;
}
