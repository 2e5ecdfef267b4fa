/*
 * Measures the CPU's work for a frame of the user interface, both with 200 controls that stay the
 * same and with a long list that scrolls. Interface loads the resources and puts a canvas into a
 * scene. Its RunFrame updates the scene, then lets the canvas draw into a list of pictures and
 * sorts them before the frame ends.
 */
#include "engine/Scene.h"
#include "engine/graphics/SpriteCache.h"
#include "engine/text/Fonts.h"
#include "engine/text/Terms.h"
#include "ui/Canvas.h"
#include "ui/ColorPalette.h"
#include "ui/InterfaceTemplates.h"
#include "ui/Label.h"
#include "ui/ScrollList.h"

#include <benchmark/benchmark.h>

namespace warren {
namespace {

// Members are created from top to bottom: the templates need the types, and the fonts need the
// sprites. The scene with the canvas comes after them, so it is destroyed before the resources
// that the canvas was given.
struct Interface {
    ComponentTypes types;
    ObjectTemplates templates{types, "Element"};
    ColorPalette palette = *ColorPalette::Load();
    std::unique_ptr<SpriteCache> sprites = std::move(*SpriteCache::Load());
    Fonts fonts{*sprites};
    Terms terms = *Terms::Load();
    Scene scene;
    Canvas* canvas = nullptr;
    DrawList pictures;

    Interface() {
        // Comes before reading the templates, because these refer to component types by name.
        AddInterfaceTypes(types);
        if (ReadInterfaceTemplates(templates))
            std::abort();
        canvas = &Canvas::Create(scene, {templates, palette, *sprites, fonts, terms}, {.width = 2560, .height = 1080});
    }

    void RunFrame() {
        scene.BeginFrame(1.f / 60);
        scene.Update();
        pictures.Clear();
        canvas->Draw(pictures);
        pictures.Sort();
        scene.EndFrame();
    }
};

// A frame in which nothing changes, without the graphics driver. It should take less than 0.5 ms.
void FrameOf200Controls(benchmark::State& state) {
    Interface interface;
    // With 10 columns, the 200 controls fill 20 rows, which take 20 * 40 + 19 * 4 = 876 of the
    // canvas's height of 1080.
    if (interface.templates.Read(R"({"many": {"Grid": {"columns": 10, "cellHeight": 40, "gap": {"x": 4, "y": 4}}}})"))
        std::abort();
    SceneObject& many = interface.canvas->Make("many");
    constexpr const char* Kinds[] = {"button", "toggle", "slider", "text_field", "row"};
    for (int i = 0; i < 200; ++i) {
        SceneObject& control = interface.canvas->Make(Kinds[i % 5], &many);
        control.ForEachComponent<Label>([](Label& label) { label.SetText("Settings"); });
    }
    // The first frames may do work that later ones don't repeat, so they run before the
    // measurement.
    for (int i = 0; i < 10; ++i)
        interface.RunFrame();
    for (auto _ : state)
        interface.RunFrame();
    state.counters["pictures"] = static_cast<double>(interface.pictures.Entries().size());
}
BENCHMARK(FrameOf200Controls)->Unit(benchmark::kMicrosecond);

// Measures scrolling: new rows with new texts appear at one end of the list, and others disappear at the other end.
void ScrollingThroughTenThousandRows(benchmark::State& state) {
    Interface interface;
    auto& list = interface.canvas->Make<ScrollList>("list");
    list.Show<CellView>("row", 10'000, [](CellView& row, int index) {
        row.Owner().ForEachComponent<Label>([&](Label& label) { label.SetText("Row " + std::to_string(index)); });
    });
    interface.RunFrame();
    for (auto _ : state) {
        // Moves on by 20 per frame and jumps back to the start after 20,000 frames, so the list
        // can't run out however many iterations are made.
        list.SetScrollPosition(list.ScrollPosition() < 400'000 ? list.ScrollPosition() + 20 : 0);
        interface.RunFrame();
    }
}
BENCHMARK(ScrollingThroughTenThousandRows)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace warren
