#pragma once

#include "builder/tools/BuilderMarks.h"
#include "engine/Component.h"
#include "engine/graphics/DrawList.h"
#include "presentation/ViewComponent.h"

#include <string>
#include <string_view>
#include <vector>

namespace warren {

class EntityView;
class LevelEntity;
class LevelView;

// What lies over a level only while it is built: the grid, what the tool in hand marks, and the objects that it holds.
class BuilderOverlay final : public Component, public LevelDrawable {
public:
    // Before the first level is built.
    void Watch(LevelView& view) { _view = &view; }

    // From now on, in place of what was marked before.
    void Show(BuilderMarks marks);

    // So that the player finds what an error is about.
    void Blink(std::string_view objectId);

    // Before the level goes, or gets another theme.
    void PutDown();

    void Update() override;
    void Draw(DrawList& list) override;

private:
    struct Held {
        TileObjectPtr object;
        LevelEntity* entity = nullptr;
        Vector2 center;
    };

    void Hold(size_t index, const BuilderMarks::Held& held);
    void PutDown(size_t count);
    void Lean(EntityView& view, Vector2 way) const;
    void ShowColors();
    void GrowHandles();
    Color ColorOf(const LevelEntity& entity) const;

    void DrawGrid(DrawList& list) const;
    void DrawCells(DrawList& list) const;
    void DrawShadow(DrawList& list, const BuilderMarks::Held& held) const;
    static void DrawSelection(DrawList& list, const BuilderMarks::Selection& selection);
    void DrawPath(DrawList& list, const BuilderMarks::Path& path) const;
    void DrawLink(DrawList& list, const BuilderMarks::Link& link) const;
    const Sprite& Picture(std::string_view name) const;

    LevelView* _view = nullptr;
    BuilderMarks _marks;
    std::vector<Held> _held;
    std::vector<float> _handleGrowth; // from 0 to 1, as long as the pointer is on one
    bool _isColored = false;
    std::string _blinkingId;
    float _blinkSeconds = 0; // that are left
    double _time = 0;
};

} // namespace warren
