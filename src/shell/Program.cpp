/*
 * Runs the frames of the game and passes input and drawing through the layers. RunFrame() first
 * collects the window's events, which arrive in OnEvent(), then lets the layers read the devices,
 * and then runs the main loop, which calls back into Show() for sound, arrangement and picture.
 * Input goes through `_layers` from front to back until one takes it, while drawing goes from back
 * to front. Closing the window can be held up by `keepOpen`, but `_wantsToLeave` ends the loop
 * regardless.
 */
#include "shell/Program.h"

#include "backend/Env.h"
#include "backend/Worker.h"
#include "shell/FramePace.h"
#include "shell/Layer.h"

#include <SDL2/SDL.h>

#include <cstdlib>
#include <utility>

namespace warren {

namespace {

// Whether an event starts an input, such as pressing a key. If a layer has handled such an event, `_remainingDevices`
// don't get it. They always get the end of an input, so that no key stays pressed.
bool StartsInput(const SDL_Event& event) {
    constexpr int StickAtRest = 0x2000;
    switch (event.type) {
    case SDL_KEYDOWN:
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEWHEEL:
    case SDL_FINGERDOWN:
    case SDL_CONTROLLERBUTTONDOWN:
        return true;
    case SDL_CONTROLLERAXISMOTION:
        // Axis values reach from -32768 to 32767, so a stick must leave about a quarter of its
        // way: 9000 starts an input, 8000 doesn't. A stick that returns to rest thus still reaches
        // `_remainingDevices`.
        return std::abs(event.caxis.value) > StickAtRest;
    default:
        return false;
    }
}

bool IsWindowEvent(const SDL_Event& event, SDL_WindowEventID change) {
    return event.type == SDL_WINDOWEVENT && event.window.event == change;
}

bool IsPause(const SDL_Event& event) {
    if (Env::FromDefines() == Env::Type::Test)
        return false; // tests continue while their window is in the background
    return event.type == SDL_APP_WILLENTERBACKGROUND || IsWindowEvent(event, SDL_WINDOWEVENT_MINIMIZED) ||
           IsWindowEvent(event, SDL_WINDOWEVENT_FOCUS_LOST);
}

bool IsResume(const SDL_Event& event) {
    return event.type == SDL_APP_DIDENTERFOREGROUND || IsWindowEvent(event, SDL_WINDOWEVENT_RESTORED) ||
           IsWindowEvent(event, SDL_WINDOWEVENT_FOCUS_GAINED);
}

bool IsKeyPress(const SDL_Event& event, SDL_Scancode key) {
    // Ignores the repeated events of a held key, which would otherwise switch full screen back and
    // forth.
    return event.type == SDL_KEYDOWN && !event.key.repeat && event.key.keysym.scancode == key;
}

float SecondsOfFrame(const Window& window) {
    constexpr float Unseen = 0.1f; // seconds per frame of a minimised window, which must still receive responses
    return window.IsMinimized() ? Unseen : window.RefreshSeconds();
}

} // namespace

Result<std::unique_ptr<Program>> Program::Open(const Window::Options& options) {
    Result<GameWindow> window = GameWindow::Open(options);
    if (!window)
        return Failure{window.Error()};
    return std::unique_ptr<Program>(new Program(std::move(*window)));
}

// An invisible window plays no sound.
Program::Program(GameWindow window)
    : _shown(std::move(window)),
      _sound(std::make_unique<SoundOutput>(_shown.window->IsOffscreen() ? SoundOutput::Target::Nowhere
                                                                        : SoundOutput::Target::SoundCard)) {
    // Both callbacks keep `this`, so the program must stay at its address; Open() therefore
    // returns it by pointer.
    _shown.window->onEvent = [this](const SDL_Event& event) { OnEvent(event); };
    _loop.draw = [this] { Show(); };
}

Program::~Program() {
    Worker::Instance().Finish();
}

void Program::Run() {
    FramePace pace;
    float seconds = 0;
    // The first frame gets 0 seconds, each later one what the pace returns. A window with 60
    // pictures per second asks for 1/60 s, or 1/30 s when saving battery.
    while (RunFrame(seconds))
        seconds = pace.AwaitNextFrame(SecondsOfFrame(*_shown.window) * (_savesBattery ? 2.f : 1.f));
}

bool Program::RunFrame(float seconds) {
    // Must come before HandleEvents(), whose events fill both sets of devices for the new frame.
    for (InputDevices* devices : {&_devices, &_remainingDevices}) {
        devices->screen = _shown.window->GetScreen();
        devices->BeginFrame();
    }
    const bool isClosed = !_shown.window->HandleEvents();
    // `keepOpen` is asked only if the window was closed in this frame. Its answer doesn't matter
    // once Leave() has been called.
    if ((isClosed && !(keepOpen && keepOpen())) || _wantsToLeave)
        return false;
    for (size_t i = _layers.size(); i-- > 0;)
        _layers[i]->ReadDevices(_remainingDevices);

    _loop.RunFrame(seconds);
    // Checked again, because a layer or the scene may have called Leave() during the frame.
    return !_wantsToLeave;
}

void Program::Close() {
    if (!(keepOpen && keepOpen()))
        Leave();
}

void Program::OnEvent(const SDL_Event& event) {
    // Disables the system's screen saver except during a pause, because desktops don't notice the use of a controller.
    if (IsPause(event) && !std::exchange(_isPaused, true)) {
        _sound->SetMuted(true);
        SDL_EnableScreenSaver();
        _onPause.Raise();
    }
    if (IsResume(event) && std::exchange(_isPaused, false)) {
        _sound->SetMuted(false);
        SDL_DisableScreenSaver();
        _onResume.Raise();
    }
    _devices.Handle(event);
    bool isTaken = HandleWindowKey(event);
    for (size_t i = _layers.size(); i-- > 0 && !isTaken;)
        isTaken = _layers[i]->HandleEvent(event);
    if (!isTaken && IsKeyPress(event, SDL_SCANCODE_ESCAPE))
        Leave();
    // For example, if a layer takes both the press and the release of a key, only the release gets
    // through here.
    if (!isTaken || !StartsInput(event))
        _remainingDevices.Handle(event);
}

bool Program::HandleWindowKey(const SDL_Event& event) {
    if (!IsKeyPress(event, SDL_SCANCODE_F11))
        return false;
    _shown.window->SetFullScreen(!_shown.window->IsFullScreen());
    _onFullScreenToggled.Raise();
    return true;
}

void Program::Show() {
    const float seconds = _scene.clock.unscaledDelta;
    _sound->Update(seconds);
    for (size_t i = 0; i < _layers.size(); ++i)
        _layers[i]->Arrange(seconds);
    // Sound and layers are updated above even for a minimised window; only the drawing is left
    // out.
    if (_shown.window->IsMinimized())
        return;
    // With 3 frames per picture, frames 0, 3 and 6 are presented. In the others the layers' Draw()
    // still runs, with an idle renderer. The value must not be 0, as it is a divisor. The flag is
    // cleared after drawing, so that it doesn't affect TakePicture().
    _shown.renderer->isIdle = _scene.clock.frame % framesPerPicture != 0;
    Draw(nullptr);
    if (!std::exchange(_shown.renderer->isIdle, false))
        _shown.window->Present();
}

void Program::Draw(const RenderTexture* target) {
    const int width = _shown.window->Width();
    const int height = _shown.window->Height();
    _shown.renderer->SetTarget(target, width, height);
    _shown.renderer->Clear({0, 0, 0, 1});
    for (Layer* layer : _layers) {
        // Set again for each layer, because the one before may have drawn into another texture.
        _shown.renderer->SetTarget(target, width, height);
        layer->Draw(*_shown.renderer, target, width, height);
    }
}

Image Program::TakePicture() {
    const RenderTexture picture(_shown.window->Width(), _shown.window->Height());
    Draw(&picture);
    return picture.Read();
}

} // namespace warren
