/*
 * Renders pages of the user interface and arranges them on one sheet. DrawInterface reads the
 * templates and the palette, settles which names to show and draws an island once, which serves as
 * the background of every page. DrawPage then builds a page on a canvas in a scene of its own,
 * lets it run for some frames and renders it into a texture. DrawTogether puts these textures into
 * a grid, so they have to stay alive until the sheet is drawn.
 */
#include "Interfaces.h"

#include "Exhibits.h"
#include "Levels.h"

#include "engine/ObjectTemplates.h"
#include "engine/Resources.h"
#include "engine/Scene.h"
#include "ui/Canvas.h"
#include "ui/ColorPalette.h"
#include "ui/Graphic.h"
#include "ui/InterfaceTemplates.h"
#include "ui/Review.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <iterator>
#include <nlohmann/json.hpp>

namespace warren {

namespace {

constexpr float WidestSheet = 3200;

// The names of the templates, in the order of the file.
Result<std::vector<std::string>> NamesIn(const std::string& file) {
    std::string json;
    if (const auto error = Resources::Read(file, json))
        return Failure{file + ": " + error.message()};
    std::vector<std::string> names;
    // ordered_json keeps the keys as they stand in the file, while plain nlohmann::json would sort
    // them by name.
    const auto templates = nlohmann::ordered_json::parse(json);
    for (const auto& [name, _] : templates.items())
        names.push_back(name);
    return names;
}

// False for templates that are only a background or an overlay of others.
bool ShowsSomething(const ObjectTemplates& templates, const std::string& name) {
    const SceneObject* page = templates.Example(name);
    return page && page->GetComponentsInChildren<Graphic>(true).size() > 1;
}

// Starts with the exhibits and appends the templates from the files in ui that pass
// ShowsSomething. One file that can't be read makes the whole list fail.
Result<std::vector<std::string>> AllPages(const ObjectTemplates& templates) {
    std::vector<std::string> pages(Exhibits::All.begin(), Exhibits::All.end());
    for (const std::string& file : Resources::List("ui", ".json")) {
        if (file == "ui/palette.json" || file == "ui/styles.json" || file == "ui/controls.json" ||
            file == "ui/rows.json")
            continue;
        const auto names = NamesIn(file);
        if (!names)
            return names;
        std::ranges::copy_if(*names, std::back_inserter(pages),
                             [&](const std::string& name) { return ShowsSomething(templates, name); });
    }
    return pages;
}

// Scales the level so that it covers the whole screen.
void DrawBehind(DrawList& list, const Sprite& level, Vector2 size) {
    // The larger ratio wins, so no strip stays bare and the other dimension runs over. For 380 x
    // 736 and a level of 2112 x 1344, the ratios are 0.18 and 0.55; 0.55 fills the height and
    // makes the level 1157 wide.
    const float scale = std::max(size.x / level.bounds.width, size.y / level.bounds.height);
    list.Add(level, Transform2D::Of(size * 0.5f, 0, {scale, scale}), {});
}

Rect Centered(float width, float height) {
    return {-width / 2, -height / 2, width, height};
}

std::unique_ptr<RenderTexture> DrawPage(Renderer& renderer, const CanvasMedia& media, const Screen& screen,
                                        const Sprite& level, const std::string& name) {
    Scene scene;
    Canvas& canvas = Canvas::Create(scene, media, screen);
    Exhibits::Make(canvas, name);
    constexpr int Frames = 30; // enough to end all animations
    // The steps add up to half a second. The review and the drawing below see the layout of the
    // last one.
    for (int frame = 0; frame < Frames; ++frame) {
        scene.BeginFrame(1.f / 60);
        scene.Update();
        canvas.UpdateLayout();
        scene.EndFrame();
    }
    for (const std::string& flaw : Review::FindFlaws(canvas))
        std::fprintf(stderr, "%s\n", flaw.c_str());

    auto page = std::make_unique<RenderTexture>(screen.width, screen.height);
    DrawList list;
    DrawBehind(list, level, canvas.Root().Size());
    canvas.Draw(list);
    renderer.SetTarget(page.get());
    renderer.Clear({0, 0, 0, 1});
    renderer.Draw(list, canvas.GetView());
    return page;
}

Image DrawTogether(Renderer& renderer, const std::vector<std::unique_ptr<RenderTexture>>& pages, const Screen& screen) {
    constexpr float Gap = 12;
    const float width = static_cast<float>(screen.width);
    const float height = static_cast<float>(screen.height);
    // Aims at a sheet about 1.6 times as wide as high. Ten pages of 380 x 736 give sqrt(10 * 1.6 *
    // 736 / 380) = 5.6, so 6 columns and 2 rows. There must be at least one page, as the number of
    // columns is a divisor.
    const float wished = std::ceil(std::sqrt(float(pages.size()) * 1.6f * height / width));
    const size_t columns = std::min(pages.size(), static_cast<size_t>(wished));
    const size_t rows = (pages.size() + columns - 1) / columns;
    const Vector2 size = {float(columns) * (width + Gap) - Gap, float(rows) * (height + Gap) - Gap};
    // Shrinks wide sheets but never enlarges: 30 pages of 380 x 736 in 10 columns would be 3908
    // wide, which gives a scale of 0.82.
    const float scale = std::min(1.f, WidestSheet / size.x);

    DrawList list;
    std::vector<Sprite> sprites;
    // With the room reserved, emplace_back doesn't move the sprites added before, so references to
    // them stay valid until the list is drawn.
    sprites.reserve(pages.size());
    for (size_t i = 0; i < pages.size(); ++i) {
        const size_t row = i / columns;
        const Vector2 middle = {float(i % columns) * (width + Gap) + width / 2,
                                size.y - float(row) * (height + Gap) - height / 2};
        list.Add(sprites.emplace_back(pages[i]->AsSprite(Centered(width, height))), Transform2D::Of(middle), {});
    }
    const RenderTexture sheet(static_cast<int>(size.x * scale), static_cast<int>(size.y * scale));
    renderer.SetTarget(&sheet);
    renderer.Clear(White);
    // The view is measured in unscaled pixels of the pages. The scale affects only the size of the
    // texture.
    renderer.Draw(list, {size * 0.5f, size.y / 2, size.x / size.y});
    return sheet.Read();
}

} // namespace

Result<Image> DrawInterface(GameWindow& window, Theme theme, const std::string& language, const std::string& size,
                            const std::vector<std::string>& names) {
    Screen screen;
    // Reads at most four digits for each side, so neither can exceed 9999. Zero and negative sizes
    // are refused because textures are made from them.
    if (std::sscanf(size.c_str(), "%4dx%4d", &screen.width, &screen.height) != 2 || screen.width < 1 ||
        screen.height < 1)
        return Failure{size + " is no size of a screen"};
    ComponentTypes types;
    AddInterfaceTypes(types);
    ObjectTemplates templates(types, "Element");
    if (auto failure = ReadInterfaceTemplates(templates))
        return std::move(*failure);
    if (auto failure = Exhibits::ReadTemplates(templates))
        return std::move(*failure);
    const Result<ColorPalette> palette = ColorPalette::Load();
    if (!palette)
        return Failure{palette.Error()};
    const Result<std::vector<std::string>> chosen = names.empty() ? AllPages(templates) : names;
    if (!chosen)
        return Failure{chosen.Error()};

    Media& media = *window.media;
    media.GetTerms().language = language;
    const auto level = DrawIsland(*window.renderer, media, theme, 96);
    if (!level)
        return Failure{level.Error()};
    const Sprite background =
        (*level)->AsSprite(Centered(static_cast<float>((*level)->Width()), static_cast<float>((*level)->Height())));
    const CanvasMedia canvasMedia = {
        .templates = templates,
        .palette = *palette,
        .sprites = media.Sprites(),
        .fonts = media.GetFonts(),
        .terms = media.GetTerms(),
        .findRig = [&](std::string_view name) { return media.GetRig(name); },
        .findParticles = [&](std::string_view name) { return media.Particles().Find(name); }};
    std::vector<std::unique_ptr<RenderTexture>> pages;
    for (const std::string& name : *chosen)
        pages.push_back(DrawPage(*window.renderer, canvasMedia, screen, background, name));
    return DrawTogether(*window.renderer, pages, screen);
}

} // namespace warren
