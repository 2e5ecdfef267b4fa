/*
 * Gives interface tests a scene and a canvas without a player at the window. Constructing the
 * fixture loads the resources, Read can add templates, and Open creates the canvas, which the
 * input helpers and RunFrame depend on. Sounds and opened addresses end up in the fixture's own
 * members, where a test can look at them.
 */
#pragma once

#include "engine/ObjectTemplates.h"
#include "engine/Scene.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/SpriteCache.h"
#include "engine/graphics/Window.h"
#include "engine/text/Fonts.h"
#include "engine/text/Terms.h"
#include "ui/Canvas.h"
#include "ui/ColorPalette.h"
#include "ui/InterfaceTemplates.h"

#include <SDL2/SDL.h>
#include <gtest/gtest.h>

namespace warren {

// A canvas with all templates and art that ship, controlled by window events.
struct Interface : testing::Test {
    ComponentTypes types;
    ObjectTemplates templates{types, "Element"};
    ColorPalette palette;
    std::unique_ptr<SpriteCache> sprites;
    std::unique_ptr<Fonts> fonts;
    Terms terms;
    std::vector<std::string> sounds;
    // Empty until a test sets it, and calling it empty throws std::bad_function_call. It may be
    // set after Open, because the canvas reaches it through the fixture.
    std::function<void(const std::string&)> openAddress;
    // Declared after the resources, so that it is destroyed before them.
    Scene scene;
    // Null until Open has run.
    Canvas* canvas = nullptr;

    Interface();

    // Adds templates to those that ship.
    void Read(std::string_view json);

    void Open(Screen screen = {.width = 380, .height = 736}) {
        canvas = &Canvas::Create(scene,
                                 {templates, palette, *sprites, *fonts, terms,
                                  [this](std::string_view clip) { sounds.emplace_back(clip); },
                                  [this](const std::string& address) { openAddress(address); }},
                                 screen);
    }

    void RunFrame(float seconds = 1.f / 60);

    // Positions here and below are in canvas units, with y counted from the bottom.
    Vector2 MiddleOf(const Component& component) const;
    bool MoveMouse(Vector2 position);
    bool Press(Vector2 position, int button = SDL_BUTTON_LEFT) {
        return SendButton(SDL_MOUSEBUTTONDOWN, position, button);
    }
    bool Release(Vector2 position, int button = SDL_BUTTON_LEFT) {
        return SendButton(SDL_MOUSEBUTTONUP, position, button);
    }
    void Click(const Component& component);
    bool Finger(uint32_t type, Vector2 position, int64_t id = 1);

private:
    bool SendButton(uint32_t type, Vector2 position, int button);
};

} // namespace warren
