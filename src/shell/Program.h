#pragma once

#include "engine/MainLoop.h"
#include "engine/input/InputDevices.h"
#include "engine/sound/SoundOutput.h"
#include "presentation/GameWindow.h"

#include <algorithm>
#include <atomic>
#include <functional>
#include <memory>
#include <vector>

namespace warren {

class Layer;

// The program as its player has it: one window, one scene and one main loop, for as long as the process lives. Levels
// and menus are guests in its scene, and layers of its picture.
class Program {
public:
    static Result<std::unique_ptr<Program>> Open(const Window::Options& options);
    Program(const Program&) = delete;
    Program& operator=(const Program&) = delete;
    ~Program();

    // More than one where nobody looks at most of them, as in tests: they take longer than all the rest.
    int framesPerPicture = 1;

    // Until the player leaves.
    void Run();
    // False once the player wants to leave.
    bool RunFrame(float seconds);
    // The player closes the window, or presses the button that quits.
    void Close();
    // Whoever has something that would get lost may say true and ask him first; his answer calls `Leave`.
    std::function<bool()> keepOpen;
    // At once, whatever is open. Also from a signal's handler.
    void Leave() { _wantsToLeave = true; }
    // When the player turns to another window or puts this one away, from where he may not come back.
    Event<>& OnPause() { return _onPause; }
    Event<>& OnResume() { return _onResume; }
    // From the one to the other.
    bool IsPaused() const { return _isPaused; }
    // When the player has filled the screen with the game, or gone back to a window, by a key.
    Event<>& OnFullScreenToggled() { return _onFullScreenToggled; }

    // Half as many frames.
    void SetSavesBattery(bool savesBattery) { _savesBattery = savesBattery; }

    Scene& GetScene() { return _scene; }
    Window& GetWindow() { return *_shown.window; }
    Media& GetMedia() { return *_shown.media; }
    Renderer& GetRenderer() { return *_shown.renderer; }
    SoundOutput& Sound() { return *_sound; }

    // All that the player holds, whoever it is meant for.
    InputDevices& Devices() { return _devices; }

    // Over all others, or under one of them. It must be removed before it goes.
    void Add(Layer& layer) { _layers.push_back(&layer); }
    void AddBehind(Layer& layer, const Layer& front) { _layers.insert(std::ranges::find(_layers, &front), &layer); }
    void Remove(const Layer& layer) { std::erase(_layers, &layer); }

    // What the window shows.
    Image TakePicture();

private:
    explicit Program(GameWindow window);

    void OnEvent(const SDL_Event& event);
    bool HandleWindowKey(const SDL_Event& event);
    void Show();
    void Draw(const RenderTexture* target);

    GameWindow _shown; // first, so that it is gone last
    std::unique_ptr<SoundOutput> _sound;
    InputDevices _devices;
    InputDevices _remainingDevices; // without what a layer has taken
    Scene _scene;
    MainLoop _loop{_scene};
    std::vector<Layer*> _layers; // from the back to the front
    Event<> _onPause;
    Event<> _onResume;
    bool _isPaused = false;
    Event<> _onFullScreenToggled;
    bool _savesBattery = false;
    std::atomic<bool> _wantsToLeave = false;
};

} // namespace warren
