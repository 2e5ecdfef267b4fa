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

// Shows the objects on a tile, and what can be set for the selected one. The rest of the level is dimmed. Closes when
// the tile is empty, or the player does something else.
//
// Made from the template "tile_editor".
class TileEditor final : public Component {
public:
    Event<> onExplain;
    Event<> onBeginEdit;
    Event<> onEndEdit;

    void Use(const EditingContext& context, PointingEditor& pointing);

    // Opens the editor on a tile, or closes it if the tile is empty. If the tile is open already, selects
    // its next object.
    void Edit(Coordinate cell);
    bool IsEditing() const { return _cell.has_value(); }
    const std::optional<Coordinate>& Cell() const { return _cell; }
    const std::string& SelectedId() const { return _objectId; }
    void EndEditing();

    // Term that explains the option at which the player last pointed. Empty if there is none.
    std::string_view Explanation() const { return _explanation; }

    // Closes the editor or popup of an option, or else the tile editor. Returns false if nothing is open.
    bool Back();

    void Draw(BuilderMarks& marks) const;

    TileObjectMenu& ObjectMenu() const { return *_objectMenu; }
    OptionPopup& Popup() const { return *_popup; }

    // Selects the last selected control again, after something has covered the panel. Needed for keyboard players.
    void SelectAgain();

    void OnCreate() override;
    void Update() override;

private:
    std::vector<TileObjectPtr> Objects() const; // the objects on the tile, from bottom to top
    TileObjectPtr Selected() const;
    void Select(const std::string& objectId);
    void SelectLayerAtIndex(size_t index);
    void SelectNextLayer();
    // Depending on the option, changes the object immediately, or opens the popup, a modal, or an editor in the level.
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
    std::string_view _explanation;                              // term that explains an option, see `Explanation`
    TileObjectOption _openOption = TileObjectOption::Undefined; // the option whose popup or editor is open

    SceneObject* _panel = nullptr;
    EditorNavigation* _navigation = nullptr;
    Ref<Control> _lastSelected; // last selected control in the panel
    ChoiceBar* _layerMenu = nullptr;
    TileObjectMenu* _objectMenu = nullptr;
    OptionPopup* _popup = nullptr;
};

} // namespace warren
