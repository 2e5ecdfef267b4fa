#pragma once

#include "engine/Object.h"
#include "engine/ObjectTemplates.h"
#include "engine/Result.h"
#include "engine/graphics/DrawList.h"
#include "shell/Layer.h"
#include "shell/audio/AudioHelper.h"
#include "ui/Canvas.h"
#include "ui/ColorPalette.h"
#include "ui/keys/KeyListenerManager.h"

#include <memory>
#include <vector>

namespace warren {

class Program;

// The menus, buttons and messages over whatever else the program shows, and who hears the keys.
//
// A scene opens a canvas of its own, which goes with it.
class Interface final : public Layer {
public:
    static Result<std::unique_ptr<Interface>> Open(Program& program);
    ~Interface() override;

    // Over those that other scenes have opened.
    Canvas& OpenCanvas();
    // Over all others, for what outlives scenes.
    Canvas& FrontCanvas() { return *_canvases.back(); }

    // In another language.
    void ShowAnew();

    KeyListenerManager& Keys() { return *_keys; }
    AudioHelper& Audio() { return *_audio; }

    // Of a link that leads into the game; the browser opens all others.
    Event<const std::string&> onDeepLinkPressed;

    // For the classes of screens that templates name.
    ComponentTypes& Types() { return _types; }

    bool HandleEvent(const SDL_Event& event) override;
    void Arrange(float seconds) override;
    void Draw(Renderer& renderer, const RenderTexture* target, int width, int height) override;

private:
    explicit Interface(Program& program);

    Canvas& MakeCanvas();
    void OpenAddress(const std::string& address);
    bool TakesKeys() const;
    bool TellCanvases(const SDL_Event& event) const;
    void HoverAgain() const;

    Program& _program;
    ComponentTypes _types;
    ObjectTemplates _templates{_types, "Element"};
    ColorPalette _palette;
    Ref<KeyListenerManager> _keys;
    Ref<AudioHelper> _audio;
    std::vector<Ref<Canvas>> _canvases; // from the back to the front
    bool _isMouseHere = false;          // and no finger is used instead
    DrawList _pictures;
};

} // namespace warren
