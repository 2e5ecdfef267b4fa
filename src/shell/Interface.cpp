/*
 * Owns the canvases of the game, together with the keys, the sound and the media that they use.
 * The canvases stand in one list from back to front: drawing walks it forwards, events walk it
 * backwards, and the canvas made by the constructor stays last. A canvas can vanish while the list
 * still holds its reference, so loops test for null or run after Arrange has removed the empty
 * entries. Open builds the object and then fills its templates and palette, and the destructor
 * takes everything down in the opposite direction.
 */
#include "shell/Interface.h"

#include "backend/AppConfig.h"
#include "core/InputDeviceChangeListener.h"
#include "core/Logger.h"
#include "shell/Program.h"
#include "ui/InterfaceTemplates.h"
#include "ui/keys/KeyListenerLayer.h"
#include "ui/keys/MouseListener.h"

#include <SDL2/SDL.h>

#include <algorithm>
#include <ranges>
#include <utility>

namespace warren {

namespace {

// Releases are left out. While another layer takes the keys, a release that no canvas uses is
// still reported as unused, so a key pressed earlier can be seen to go up.
bool IsKeyOrController(const SDL_Event& event) {
    return event.type == SDL_KEYDOWN || event.type == SDL_CONTROLLERBUTTONDOWN ||
           event.type == SDL_CONTROLLERAXISMOTION;
}

} // namespace

Result<std::unique_ptr<Interface>> Interface::Open(Program& program) {
    std::unique_ptr<Interface> interface(new Interface(program));
    AddInterfaceTypes(interface->_types);
    // A value here means failure, whereas the palette's result below is true on success. An early
    // return destroys the half-filled interface, whose destructor also removes it from the
    // program.
    if (auto failure = ReadInterfaceTemplates(interface->_templates))
        return std::move(*failure);
    Result<ColorPalette> palette = ColorPalette::Load();
    if (!palette)
        return Failure{palette.Error()};
    // Fills the member that MakeCanvas hands to canvases. The front canvas already exists by now,
    // because the constructor made it.
    interface->_palette = *palette;
    return interface;
}

Interface::Interface(Program& program) : _program(program) {
    SceneObject& object = program.GetScene().Create("interface");
    program.GetScene().SetPersistent(object);
    _keys = &object.AddComponent<KeyListenerManager>();
    _keys->ListenTo(program.Devices());
    // While Base is active, TakesKeys is false and unused keys are left to the caller.
    _keys->SetActiveKeyListenerLayer(KeyListenerLayer::Base);
    _audio = &object.AddComponent<AudioHelper>();
    _audio->Use(program.Sound());
    object.AddComponent<DeviceIconManager>().LoadDefaultMappings(program.GetMedia().Sprites());
    object.AddComponent<InputDeviceChangeListener>().ListenTo(program.Devices());
    object.AddComponent<MouseListener>().ListenTo(program.Devices());
    _canvases.emplace_back(&MakeCanvas());
    program.GetScene().SetPersistent(FrontCanvas().Owner());
    // Registers last, when the keys, the sound and the front canvas exist.
    program.Add(*this);
}

// Destroys the canvases first, because they use members of this object.
Interface::~Interface() {
    // Leaves the program first, so that it can't call an interface that is being taken apart.
    _program.Remove(*this);
    for (const Ref<Canvas>& canvas : _canvases) {
        if (canvas)
            _program.GetScene().DestroyImmediately(canvas->Owner());
    }
    // This owner is the object "interface", so the sound and the listeners go with it. It follows
    // the canvases because their playSound callback uses _audio.
    if (_keys)
        _program.GetScene().DestroyImmediately(_keys->Owner());
}

Canvas& Interface::OpenCanvas() {
    // Inserts before the last entry: back, front becomes back, new, front. The list must not be
    // empty here, which the persistent front canvas ensures.
    return **_canvases.insert(_canvases.end() - 1, &MakeCanvas());
}

Canvas& Interface::MakeCanvas() {
    Media& media = _program.GetMedia();
    CanvasMedia shown{_templates, _palette, media.Sprites(), media.GetFonts(), media.GetTerms()};
    // The callbacks hold this object and the program's media by reference, so a canvas must not
    // outlive either.
    shown.playSound = [this](std::string_view clip) { _audio->PlayUISoundEffect(clip); };
    shown.openAddress = [this](const std::string& address) { OpenAddress(address); };
    shown.playImpact = [this](Impact impact) { _program.Devices().Play(impact); };
    shown.findRig = [&media](std::string_view name) { return media.GetRig(name); };
    shown.findParticles = [&media](std::string_view name) { return media.Particles().Find(name); };
    return Canvas::Create(_program.GetScene(), shown, _program.GetWindow().GetScreen());
}

// Opens only web addresses and links into the game. Addresses often come from a server, and the system would also open
// others, such as files.
void Interface::OpenAddress(const std::string& address) {
    if (address.starts_with(AppConfig::Instance().url.deepLinkScheme))
        onDeepLinkPressed.Raise(address);
    else if (address.starts_with("https://") || address.starts_with("http://"))
        CanvasMedia::OpenInBrowser(address);
    else
        Logger::Warn("Interface", "this is no address that is opened: " + address);
}

void Interface::ShowAnew() {
    for (const Ref<Canvas>& canvas : _canvases) {
        if (canvas)
            canvas->InvalidateAll();
    }
}

// Whether something that has opened over the scene gets all keys.
bool Interface::TakesKeys() const {
    return !_keys->IsActive(KeyListenerLayer::Base);
}

// Passes the event to the canvases, from front to back. Returns false if none uses it.
bool Interface::TellCanvases(const SDL_Event& event) const {
    // The index is compared before it is decreased: three canvases give 2, 1, 0, and the unsigned
    // value wraps only as the loop ends.
    for (size_t i = _canvases.size(); i-- > 0;) {
        if (_canvases[i] && _canvases[i]->Handle(event))
            return true;
    }
    return false;
}

bool Interface::HandleEvent(const SDL_Event& event) {
    // SDL also reports touches as mouse motion, under SDL_TOUCH_MOUSEID. Counting those would make
    // HoverAgain hover where a finger was last.
    if (event.type == SDL_MOUSEMOTION && event.motion.which != SDL_TOUCH_MOUSEID)
        _isMouseHere = true;
    else if (event.type == SDL_FINGERDOWN)
        _isMouseHere = false;
    if (TellCanvases(event))
        return true;
    // Escape counts as used even if no canvas wants it.
    const bool isMenuKey = event.type == SDL_KEYDOWN && event.key.keysym.scancode == SDL_SCANCODE_ESCAPE;
    return isMenuKey || (IsKeyOrController(event) && TakesKeys());
}

void Interface::Arrange(float) {
    std::erase_if(_canvases, [](const Ref<Canvas>& canvas) { return !canvas; });
    const Screen screen = _program.GetWindow().GetScreen();
    for (const Ref<Canvas>& canvas : _canvases) {
        const Screen& before = canvas->GetScreen();
        if (before.width != screen.width || before.height != screen.height ||
            before.pixelsPerPoint != screen.pixelsPerPoint)
            canvas->SetScreen(screen);
    }
    // Comes after the new screen sizes, so that the mouse is compared with the current layout.
    HoverAgain();
}

// Repeats the last mouse position, because something else may be under a resting mouse now: a list has scrolled, or the
// menu has opened.
void Interface::HoverAgain() const {
    const Mouse& mouse = _program.Devices().GetMouse();
    const bool isHeld = mouse.buttons.IsDown(MouseButton::Left) || mouse.buttons.IsDown(MouseButton::Right);
    if (!_isMouseHere || isHeld || !_keys->GetComponent<MouseListener>()->IsMouseCursorEnabled())
        return;
    const Screen screen = _program.GetWindow().GetScreen();
    SDL_Event event;
    // Zeroed fields mean no movement and no pressed buttons. The event goes straight to the
    // canvases, past the mouse detection in HandleEvent.
    SDL_zero(event);
    event.type = SDL_MOUSEMOTION;
    event.motion.x = static_cast<int>(mouse.position.x / screen.pixelsPerPoint);
    // Converts pixels counted from the bottom to points counted from the top. With a height of
    // 1080, 2 pixels per point and a mouse at 400, 280, the event gets x = 200 and y = (1080 -
    // 280) / 2 = 400.
    event.motion.y = static_cast<int>((static_cast<float>(screen.height) - mouse.position.y) / screen.pixelsPerPoint);
    TellCanvases(event);
}

void Interface::Draw(Renderer& renderer, const RenderTexture*, int, int) {
    for (const Ref<Canvas>& canvas : _canvases) {
        if (!canvas)
            continue;
        // One buffer serves the canvases in turn. Without clearing it, the pictures of a canvas
        // behind would be drawn again with the view of the next.
        _pictures.Clear();
        canvas->Draw(_pictures);
        renderer.Draw(_pictures, canvas->GetView());
    }
}

} // namespace warren
