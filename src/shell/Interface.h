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

// All menus, buttons and messages in front of the game, and the decision which of them gets the keys.
//
// A scene opens a canvas of its own, which is destroyed with the scene.
class Interface final : public Layer {
public:
    static Result<std::unique_ptr<Interface>> Open(Program& program);
    ~Interface() override;

    // Opens a canvas in front of those of other scenes.
    Canvas& OpenCanvas();
    // The frontmost canvas, for everything that must survive a change of scenes.
    Canvas& FrontCanvas() { return *_canvases.back(); }

    // Updates all texts after the language has changed.
    void ShowAnew();

    KeyListenerManager& Keys() { return *_keys; }
    AudioHelper& Audio() { return *_audio; }

    // Raised for a link that leads into the game. All others open in the browser.
    Event<const std::string&> onDeepLinkPressed;

    // Register classes here that templates name.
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
    std::vector<Ref<Canvas>> _canvases; // from back to front
    bool _isMouseHere = false;          // false while the player uses fingers instead
    DrawList _pictures;
};

} // namespace warren
