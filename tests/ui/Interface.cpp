/*
 * Loads the shipped templates, colors, sprites, fonts and terms for a test, and turns positions on
 * the canvas into SDL events. The mouse and finger helpers build an event and hand it straight to
 * the canvas, whose answer they return, so a test needs no real input but must have opened the
 * canvas first.
 */
#include "Interface.h"

namespace warren {

Interface::Interface() {
    AddInterfaceTypes(types);
    const auto failure = ReadInterfaceTemplates(templates);
    EXPECT_FALSE(failure) << failure->message;
    auto colors = ColorPalette::Load();
    EXPECT_TRUE(colors) << colors.Error();
    palette = *colors;
    auto loaded = SpriteCache::Load();
    EXPECT_TRUE(loaded) << loaded.Error();
    sprites = std::move(*loaded);
    // The fonts are built on the sprite cache, so it has to be loaded before them.
    fonts = std::make_unique<Fonts>(*sprites);
    auto read = Terms::Load();
    EXPECT_TRUE(read) << read.Error();
    terms = std::move(*read);
}

void Interface::Read(std::string_view json) {
    const auto failure = templates.Read(json);
    ASSERT_FALSE(failure) << failure->message;
}

void Interface::RunFrame(float seconds) {
    scene.BeginFrame(seconds);
    scene.Update();
    canvas->UpdateLayout();
    scene.EndFrame();
}

Vector2 Interface::MiddleOf(const Component& component) const {
    // Without a fresh layout, the rectangle could be that of an earlier state.
    canvas->UpdateLayout();
    const Rect rect = component.GetComponent<Element>()->RectOnCanvas();
    return {rect.x + rect.width / 2, rect.y + rect.height / 2};
}

bool Interface::MoveMouse(Vector2 position) {
    SDL_Event event;
    SDL_zero(event);
    event.type = SDL_MOUSEMOTION;
    event.motion.x = static_cast<int>(position.x * canvas->PixelsPerUnit());
    // Canvas positions count upwards from the bottom, SDL's downwards from the top. On a canvas
    // 736 high with 2 pixels per unit, y = 700 becomes 72.
    event.motion.y = static_cast<int>((canvas->Root().Size().y - position.y) * canvas->PixelsPerUnit());
    return canvas->Handle(event);
}

bool Interface::SendButton(uint32_t type, Vector2 position, int button) {
    // The pointer has to arrive before the button event, as with a real mouse.
    MoveMouse(position);
    SDL_Event event;
    SDL_zero(event);
    event.type = type;
    event.button.button = static_cast<uint8_t>(button);
    event.button.x = static_cast<int>(position.x * canvas->PixelsPerUnit());
    event.button.y = static_cast<int>((canvas->Root().Size().y - position.y) * canvas->PixelsPerUnit());
    return canvas->Handle(event);
}

void Interface::Click(const Component& component) {
    const Vector2 middle = MiddleOf(component);
    EXPECT_TRUE(Press(middle));
    EXPECT_TRUE(Release(middle));
}

bool Interface::Finger(uint32_t type, Vector2 position, int64_t id) {
    const Vector2 size = canvas->Root().Size();
    SDL_Event event;
    SDL_zero(event);
    event.type = type;
    event.tfinger.fingerId = id;
    // SDL gives finger positions as fractions of the window, so pixels play no part: y = 184 of
    // 736 becomes 0.75.
    event.tfinger.x = position.x / size.x;
    event.tfinger.y = 1 - position.y / size.y;
    return canvas->Handle(event);
}

} // namespace warren
