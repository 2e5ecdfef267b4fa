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

// Draws what only the builder shows over a level: the grid, the marks of the active tool, and the held objects.
class BuilderOverlay final : public Component, public LevelDrawable {
public:
    // Must be called before the first level is built.
    void Watch(LevelView& view) { _view = &view; }

    // Replaces the current marks.
    void Show(BuilderMarks marks);

    // Lets an object blink, to show the player what an error is about.
    void Blink(std::string_view objectId);

    // Removes the entities of held objects. Call before the level is destroyed, or gets another theme.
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
    std::vector<float> _handleGrowth; // from 0 to 1, increases while the pointer is on the handle
    bool _isColored = false;
    std::string _blinkingId;
    float _blinkSeconds = 0; // remaining time of the blinking
    double _time = 0;
};

} // namespace warren
