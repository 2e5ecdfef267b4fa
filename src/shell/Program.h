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

// The running program: one window, one scene and one main loop, as long as the process exists. Levels and menus are
// objects in its scene, and layers of its picture.
class Program {
public:
    static Result<std::unique_ptr<Program>> Open(const Window::Options& options);
    Program(const Program&) = delete;
    Program& operator=(const Program&) = delete;
    ~Program();

    // 1 draws each frame, 2 every second frame, and so on. Above 1 in tests, where drawing would take most of the time.
    int framesPerPicture = 1;

    // Returns when the player quits.
    void Run();
    // Returns false if the player wants to quit.
    bool RunFrame(float seconds);
    // Call this when the player closes the window or presses the quit button.
    void Close();
    // Asks the player before unsaved work gets lost. If it returns true, the program stays open, until the player's
    // answer calls `Leave`.
    std::function<bool()> keepOpen;
    // Quits without asking. Safe to call from a signal handler.
    void Leave() { _wantsToLeave = true; }
    // Raised when the player switches to another window or minimises this one. The system may end the program
    // afterwards.
    Event<>& OnPause() { return _onPause; }
    Event<>& OnResume() { return _onResume; }
    // True between OnPause and OnResume.
    bool IsPaused() const { return _isPaused; }
    // Raised when the player switches between full screen and window with a key.
    Event<>& OnFullScreenToggled() { return _onFullScreenToggled; }

    // If true, halves the frame rate.
    void SetSavesBattery(bool savesBattery) { _savesBattery = savesBattery; }

    Scene& GetScene() { return _scene; }
    Window& GetWindow() { return *_shown.window; }
    Media& GetMedia() { return *_shown.media; }
    Renderer& GetRenderer() { return *_shown.renderer; }
    SoundOutput& Sound() { return *_sound; }

    // The state of all input devices, including input that a layer has handled.
    InputDevices& Devices() { return _devices; }

    // Adds a layer in front of all others, or behind one of them. Remove the layer before you destroy it.
    void Add(Layer& layer) { _layers.push_back(&layer); }
    void AddBehind(Layer& layer, const Layer& front) { _layers.insert(std::ranges::find(_layers, &front), &layer); }
    void Remove(const Layer& layer) { std::erase(_layers, &layer); }

    // Returns a picture of what the window shows.
    Image TakePicture();

private:
    explicit Program(GameWindow window);

    void OnEvent(const SDL_Event& event);
    bool HandleWindowKey(const SDL_Event& event);
    void Show();
    void Draw(const RenderTexture* target);

    GameWindow _shown; // first member, so that it is destroyed last
    std::unique_ptr<SoundOutput> _sound;
    InputDevices _devices;
    InputDevices _remainingDevices; // without input that a layer has handled
    Scene _scene;
    MainLoop _loop{_scene};
    std::vector<Layer*> _layers; // from back to front
    Event<> _onPause;
    Event<> _onResume;
    bool _isPaused = false;
    Event<> _onFullScreenToggled;
    bool _savesBattery = false;
    std::atomic<bool> _wantsToLeave = false;
};

} // namespace warren
