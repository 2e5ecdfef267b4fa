#pragma once

#include "builder/options/ObjectOptions.h"
#include "core/Coordinate.h"
#include "engine/Component.h"
#include "engine/Event.h"
#include "level/TileObject.h"
#include "workshop/editing/EditingContext.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

class BuilderMarks;
class ChoiceBar;
class Control;
class EditorNavigation;
class OptionPopup;
class PointingEditor;
class TileObjectMenu;

// Hangs at a tile and shows what stands there, and what can be set of the chosen object. Everything else in the level
// is dimmed meanwhile. It closes as soon as the tile is empty, or the player does something else.
//
// Made from the template "tile_editor".
class TileEditor final : public Component {
public:
    Event<> onExplain;
    Event<> onBeginEdit;
    Event<> onEndEdit;

    void Use(const EditingContext& context, PointingEditor& pointing);

    // On the tile that is edited already this chooses the next object. Without a tile there it closes.
    void Edit(Coordinate cell);
    bool IsEditing() const { return _cell.has_value(); }
    const std::optional<Coordinate>& Cell() const { return _cell; }
    const std::string& SelectedId() const { return _objectId; }
    void EndEditing();

    // What the option does that the player looks at, or has looked at last; empty before that.
    std::string_view Explanation() const { return _explanation; }

    // What opened last closes. False when nothing is open.
    bool Back();

    void Draw(BuilderMarks& marks) const;

    TileObjectMenu& ObjectMenu() const { return *_objectMenu; }
    OptionPopup& Popup() const { return *_popup; }

    // Whoever works with keys goes on where he was before something lay over it.
    void SelectAgain();

    void OnCreate() override;
    void Update() override;

private:
    std::vector<TileObjectPtr> Objects() const; // on the tile, from below
    TileObjectPtr Selected() const;
    void Select(const std::string& objectId);
    void SelectLayerAtIndex(size_t index);
    void SelectNextLayer();
    // Each option is set in its own way: at once, in the level, in a modal or in the popup.
    void ChooseOption(TileObjectOption option);
    void Change(const TileObject& object, TileObjectOption option);
    void PointInLevel(OptionEditor editor, const TileObject& object, TileObjectOption option);
    void OpenPopup(const TileObject& object, TileObjectOption option);
    void LinkPortal(OptionEditor kind, const std::string& portalId);
    void Show();
    void SelectClosedOption();
    void Explain(std::string_view term);

    EditingContext _context;
    PointingEditor* _pointing = nullptr;
    Subscription _pointingEnded;
    std::optional<Coordinate> _cell;
    std::string _objectId;
    std::string_view _explanation;                              // a term
    TileObjectOption _openOption = TileObjectOption::Undefined; // in its popup or in the level

    SceneObject* _panel = nullptr;
    EditorNavigation* _navigation = nullptr;
    Ref<Control> _lastSelected; // in the panel
    ChoiceBar* _layerMenu = nullptr;
    TileObjectMenu* _objectMenu = nullptr;
    OptionPopup* _popup = nullptr;
};

} // namespace warren
