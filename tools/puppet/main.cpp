// Runs the whole game without a window, controlled by steps from standard input:
//
//     puppet WIDTHxHEIGHT [--data DIR] [--phone] [--server URL | --admin EMAIL] [LINK | LEVEL.json]
//
// Each line is one step. The game only runs while it carries out a step. Pixels count from the upper left, as in
// pictures.
//
//     picture FILE.png     takes a picture of the window
//     read                 prints all visible texts, each after the pixel at its center, and then "done"
//     record FILE.wav      records the sound, until `record` without a file
//     wait SECONDS
//     key KEY              presses and releases a key; `hold KEY` and `let KEY` only press or release it
//     key Ctrl+Shift+KEY   presses it while the other keys are held
//     click X,Y            `right X,Y` uses the right button, `point X,Y` only moves the mouse; `drag X,Y X,Y`
//     finger N             what `down X,Y`, `glide X,Y` and `up` use: a finger by its number, or 0 for the mouse
//     pad BUTTON SECONDS   presses a button of a controller: A, B, X, Y, Up, Right, Down, Left, LB, RB, LT, RT, Start,
//                          Select, or moves the left stick: StickUp, StickRight, StickDown, StickLeft
//     turn                 rotates the device between upright and wide
//     type TEXT            types into the selected text field
//     link LINK            opens a link, as a browser does
//     close                closes the window; if the input ends without it, the game is killed
//
// To play step by step and look at the result in between:
//
//     touch steps && tail -f steps | puppet 1280x720 --data /tmp/somebody &
//     echo 'key Right' >> steps && echo 'picture /tmp/now.png' >> steps

#include "core/CommandLine.h"
#include "core/Device.h"
#include "engine/DataFolder.h"
#include "engine/sound/AudioWriter.h"
#include "offscreen/InputSimulator.h"
#include "offscreen/OffscreenGame.h"
#include "offscreen/PictureOrder.h"
#include "shell/levels/LevelFilePlay.h"
#include "shell/links/SingleInstance.h"
#include "ui/Canvas.h"
#include "ui/Label.h"

#include <algorithm>
#include <cstdio>
#include <iostream>
#include <sstream>
#include <stdexcept>
#include <string_view>
#include <utility>

namespace {

using namespace warren;

constexpr const char* Usage =
    "usage: puppet WIDTHxHEIGHT [--data DIR] [--phone] [--server URL | --admin EMAIL] [LINK | LEVEL.json]";

constexpr std::pair<std::string_view, ControllerControl> Buttons[] = {
    {"A", ControllerControl::Action1},
    {"B", ControllerControl::Action2},
    {"X", ControllerControl::Action3},
    {"Y", ControllerControl::Action4},
    {"Up", ControllerControl::DPadUp},
    {"Right", ControllerControl::DPadRight},
    {"Down", ControllerControl::DPadDown},
    {"Left", ControllerControl::DPadLeft},
    {"LB", ControllerControl::LeftBumper},
    {"RB", ControllerControl::RightBumper},
    {"LT", ControllerControl::LeftTrigger},
    {"RT", ControllerControl::RightTrigger},
    {"Start", ControllerControl::Start},
    {"Select", ControllerControl::Select},
    {"StickUp", ControllerControl::LeftStickUp},
    {"StickRight", ControllerControl::LeftStickRight},
    {"StickDown", ControllerControl::LeftStickDown},
    {"StickLeft", ControllerControl::LeftStickLeft},
};

int FramesIn(const std::string& seconds) {
    return std::max(1, static_cast<int>(std::stof(seconds) / MainLoop::FixedDelta));
}

class Puppet {
public:
    explicit Puppet(Program& program) : _program(program), _input(program) {}

    // Returns false if the step is unknown, or can't be carried out.
    bool Do(const std::string& line) {
        std::istringstream words(line);
        std::string verb;
        words >> verb;
        if (verb == "type") {
            _input.Type(line.substr(std::min(line.size(), verb.size() + 1)));
            return true;
        }
        std::string what;
        words >> what;
        if (verb == "picture")
            return !WritePng(what, _program.TakePicture());
        if (verb == "read")
            return Read();
        if (verb == "record")
            return Record(what);
        if (verb == "key" || verb == "hold" || verb == "let")
            return DoKey(verb, what);
        if (verb == "pad")
            return DoPad(what, words);
        if (verb == "wait")
            _input.Wait(FramesIn(what));
        else if (verb == "finger")
            _input.UseFinger(std::stoi(what));
        else if (verb == "link")
            SingleInstance().HandOver(what);
        else if (verb == "up")
            _input.Lift();
        else if (verb == "turn")
            Turn();
        else if (verb == "close")
            _program.Close();
        else
            return DoAt(verb, Pixel(what), words);
        return true;
    }

private:
    void Turn() {
        const Screen screen = _program.GetWindow().GetScreen();
        SDL_SetWindowSize(SDL_GetWindowFromID(1), screen.height, screen.width);
        _input.Wait(2);
    }

    static bool IsSeen(const Element* element) {
        return !element || (element->tint.a > 0 && IsSeen(element->Parent()));
    }

    bool Read() const {
        const Screen screen = _program.GetWindow().GetScreen();
        for (const Label* label : _program.GetScene().FindAll<Label>()) {
            const Element& element = *label->GetComponent<Element>();
            const Vector2 middle = element.MiddleOnCanvas() * element.GetCanvas()->PixelsPerUnit();
            const auto x = static_cast<int>(middle.x);
            const int y = screen.height - static_cast<int>(middle.y);
            const bool isOnScreen = x >= 0 && x < screen.width && y >= 0 && y < screen.height;
            if (isOnScreen && IsSeen(&element) && !label->Shown().empty())
                std::printf("%d,%d %s\n", x, y, label->Shown().c_str());
        }
        std::printf("done\n");
        return true;
    }

    bool Record(const std::string& file) {
        AudioWriter*& recorder = _program.Sound().recorder;
        const bool isKept = !recorder || !_recorder.EndWriting();
        recorder = file.empty() ? nullptr : &_recorder;
        if (recorder)
            _recorder.StartWriting(file);
        return isKept;
    }

    bool DoKey(const std::string& verb, const std::string& keys) {
        const size_t plus = keys.find('+', 1);
        const std::string key = keys.substr(0, plus);
        const std::string name = key == "Ctrl" || key == "Shift" || key == "Alt" ? "Left " + key : key;
        if (verb != "let")
            _input.Key(name, true);
        if (plus != std::string::npos)
            DoKey(verb, keys.substr(plus + 1));
        if (verb != "hold")
            _input.Key(name, false);
        return true;
    }

    bool DoPad(const std::string& name, std::istringstream& words) {
        const auto* button = std::ranges::find(Buttons, name, &std::pair<std::string_view, ControllerControl>::first);
        if (button == std::end(Buttons))
            return false;
        std::string seconds = "0.1";
        words >> seconds;
        _input.Press(button->second, FramesIn(seconds));
        return true;
    }

    bool DoAt(const std::string& verb, Vector2 pixel, std::istringstream& words) {
        std::string end;
        if (verb == "click")
            _input.Drag(pixel, pixel);
        else if (verb == "right")
            _input.Drag(pixel, pixel, SDL_BUTTON_RIGHT);
        else if (verb == "point")
            _input.MoveMouse(pixel);
        else if (verb == "down")
            _input.PutDown(pixel);
        else if (verb == "glide")
            _input.Glide(pixel);
        else if (verb == "drag" && words >> end)
            _input.Drag(pixel, Pixel(end));
        else
            return false;
        return true;
    }

    Vector2 Pixel(const std::string& place) const {
        const size_t comma = place.find(',');
        if (comma == std::string::npos)
            throw std::invalid_argument("no place");
        const auto height = static_cast<float>(_program.GetWindow().GetScreen().height);
        return {std::stof(place), height - std::stof(place.substr(comma + 1))};
    }

    Program& _program;
    InputSimulator _input;
    AudioWriter _recorder;
};

int DoSteps(Program& program) {
    program.framesPerPicture = 16; // draws only every 16th frame, because `picture` draws one itself
    Puppet puppet(program);
    for (std::string step; program.RunFrame(0) && std::getline(std::cin, step);) {
        try {
            if (!step.empty() && !puppet.Do(step))
                std::printf("can't do %s\n", step.c_str());
        } catch (const std::logic_error&) {
            std::printf("can't read %s\n", step.c_str());
        }
        std::fflush(stdout);
    }
    return 0;
}

int PlayFile(int width, int height, const std::string& file) {
    const auto program = Program::Open({.title = "Warren", .width = width, .height = height, .isOffscreen = true});
    if (!program)
        return FailWith(program.Error());
    const auto play = LevelFilePlay::Open(**program, {file});
    return play ? DoSteps(**program) : FailWith(play.Error());
}

int Run(CommandLine line) {
    if (const std::string folder = line.Take("--data"); !folder.empty())
        DataFolder::Override(folder);
    if (line.TakeFlag("--phone"))
        Device::PlayPhone();
    App::Options options{.serverUrl = line.Take("--server"), .admins = line.TakeAll("--admin")};
    const std::vector<std::string> words = line.TakeRest(2);
    int width = 0;
    int height = 0;
    if (words.empty() || std::sscanf(words[0].c_str(), "%dx%d", &width, &height) != 2)
        throw std::invalid_argument("something is missing, or too much");
    const std::string opened = words.size() > 1 ? words[1] : "";
    if (opened.ends_with(".json"))
        return PlayFile(width, height, opened);

    options.deepLink = opened;
    const SingleInstance running;
    options.singleInstance = &running;
    const auto game = OffscreenGame::Open(width, height, options);
    return game ? DoSteps(*game->program) : FailWith(game.Error());
}

} // namespace

int main(int count, char** words) {
    return RunProgram(Usage, count, words, Run);
}
