/*
 * Runs the panel for editing the objects on one tile. _cell is set exactly while a tile is open,
 * and _objectId names the selected object; the objects themselves are looked up again each time,
 * so changes to the level can't leave stale ones behind. Use() has to come before Edit(). From
 * then on Update() either closes the editor or calls Show(), which brings the panel, menus and
 * popup up to date. Choices in the menus come back through ChooseOption(), and most end as an
 * operation that the manager carries out.
 */
#include "workshop/editing/TileEditor.h"

#include "builder/BuilderManager.h"
#include "builder/operations/PropertyOperations.h"
#include "builder/tools/BuilderMarks.h"
#include "builder/tools/MoveAndEditTool.h"
#include "core/Ancestors.h"
#include "core/Logger.h"
#include "shell/Toast.h"
#include "simulation/LevelEnvironment.h"
#include "ui/Button.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/Element.h"
#include "ui/panels/ModalDisplayer.h"
#include "workshop/builder/BuilderControls.h"
#include "workshop/builder/BuilderHud.h"
#include "workshop/builder/BuilderStage.h"
#include "workshop/builder/KindPictures.h"
#include "workshop/editing/EditorNavigation.h"
#include "workshop/editing/LevelHook.h"
#include "workshop/editing/OptionPopup.h"
#include "workshop/editing/PointingEditor.h"
#include "workshop/editing/PortalTargetModal.h"
#include "workshop/editing/TileObjectMenu.h"

#include <algorithm>
#include <utility>

namespace warren {

namespace {

// Lets the portal lead to `targetId`. Portals to realms and packs start closed, because the game opens them when the
// player has unlocked the target.
std::unique_ptr<BuilderOperation> LinkPortalTo(const TileObject& portal, const std::string& targetId,
                                               OptionEditor kind) {
    // The Off bit is cleared first and then set again for realms and packs. So a portal that led
    // to a realm and now gets a community filter loses the bit, while its other start features
    // survive.
    constexpr auto Off = static_cast<uint32_t>(StartFeature::OffState);
    const uint32_t others = portal.StartFeatureMask() & ~Off;
    GroupedBuilderOperation::Operations steps;
    steps.push_back(std::make_unique<SetStartFeatureMaskOperation>(
        portal, kind == OptionEditor::CommunityFilters ? others : others | Off));
    // A portal's id is the id of its target, so linking it means renaming the object.
    steps.push_back(std::make_unique<SetIdOperation>(portal, targetId));
    return std::make_unique<GroupedBuilderOperation>(std::move(steps));
}

} // namespace

// Connects the children of the template. "done" closes the whole editor at once, while the
// navigation's back action closes one thing at a time through Back(). The panel stays hidden until
// Show() is called for a tile.
void TileEditor::OnCreate() {
    _panel = &Child<Element>(*this, "panel").Owner();
    _panel->AddComponent<LevelHook>();
    _navigation = &_panel->AddComponent<EditorNavigation>();
    _navigation->onBackPressed.AddForever([this] { Back(); });
    _layerMenu = &Child<Element>(*this, "layers").Owner().AddComponent<ChoiceBar>();
    _objectMenu = &Child<Element>(*this, "options").Owner().AddComponent<TileObjectMenu>();
    _popup = &Child<Element>(*this, "popup").Owner().AddComponent<OptionPopup>();
    _layerMenu->onChoose.AddForever([this](int index) { SelectLayerAtIndex(static_cast<size_t>(index)); });
    _objectMenu->onChoose.AddForever([this](TileObjectOption option) { ChooseOption(option); });
    Child<Button>(*this, "done").onClick.AddForever([this] { EndEditing(); });
    _panel->SetActive(false);
}

// Editing ends first, while _context and _pointing are still the old ones that EndEditing() has to
// tidy up. On the first call no tile is open, so EndEditing() returns before it touches the null
// _pointing.
void TileEditor::Use(const EditingContext& context, PointingEditor& pointing) {
    EndEditing();
    _context = context;
    _pointing = &pointing;
    // Brings back the stretcher that PointInLevel() removed. The check matters when EndEditing()
    // itself stops the pointing editor: _cell is empty by then, so no stretcher appears for a
    // closed tile.
    _pointingEnded = pointing.onEnd.Add([this] {
        if (IsEditing())
            _context.hand->DisplayTileStretcher(_objectId);
    });
    _pointing->Use(context);
    _panel->GetComponent<LevelHook>()->Watch(*context.stage);
}

// Sorts a copy of the list, so the order in the level's definition stays as it is. Objects on the
// same layer keep their relative order, which gives the cards of the layer menu a steady order.
// The result is empty if no tile is open.
std::vector<TileObjectPtr> TileEditor::Objects() const {
    const std::shared_ptr<Tile> tile = _cell ? _context.manager->Definition().TileAtCoordinate(*_cell) : nullptr;
    if (!tile)
        return {};
    std::vector<TileObjectPtr> objects = tile->objects;
    std::ranges::stable_sort(objects, {}, &TileObject::layer);
    return objects;
}

// The selected object. If it's gone, the topmost one.
TileObjectPtr TileEditor::Selected() const {
    const std::vector<TileObjectPtr> objects = Objects();
    if (objects.empty())
        return nullptr;
    const auto selected = std::ranges::find(objects, _objectId, &TileObject::id);
    return selected == objects.end() ? objects.back() : *selected;
}

void TileEditor::Edit(Coordinate cell) {
    if (_cell == cell)
        return SelectNextLayer();
    EndEditing();
    // Set before the check, because Objects() reads _cell. For an empty tile it is reset again,
    // without raising onBeginEdit.
    _cell = cell;
    if (Objects().empty()) {
        _cell.reset();
        return;
    }
    // Forces Show() to call Select(), which displays the stretcher. With the old id kept,
    // reopening a tile on the same object would look like no change, and the stretcher would be
    // missing.
    _objectId.clear();
    _context.hand->isEditingTile = true;
    Show();
    onBeginEdit.Raise();
}

void TileEditor::EndEditing() {
    if (!_cell)
        return;
    // Reset before anything else is closed, so that IsEditing() is already false for the handlers
    // that run below. It also makes a nested call return at once, and onEndEdit is raised once for
    // each opened tile.
    _cell.reset();
    _pointing->EndEditing();
    _popup->Close();
    _panel->SetActive(false);
    _context.hand->isEditingTile = false;
    _context.hand->RemoveTileStretcher();
    Explain({});
    onEndEdit.Raise();
}

// Closes the innermost thing that is open: first the pointing editor, then the popup, and only
// then the tile. Leaving a popup and the editor therefore takes two calls.
bool TileEditor::Back() {
    if (!IsEditing())
        return false;
    if (_pointing->IsEditing())
        _pointing->EndEditing();
    else if (_popup->IsOpen())
        _popup->Close();
    else
        EndEditing();
    return true;
}

void TileEditor::Select(const std::string& objectId) {
    _objectId = objectId;
    _popup->Close();
    Explain({});
    _context.hand->DisplayTileStretcher(objectId);
}

// The index counts in the order of Objects(), in which Show() lists the cards.
void TileEditor::SelectLayerAtIndex(size_t index) {
    const std::vector<TileObjectPtr> objects = Objects();
    if (index < objects.size()) // the object may have been removed
        Select(objects[index]->id);
}

// Goes upwards and wraps around: with three objects, the selection moves from index 1 to 2, and
// from 2 to 0. On an empty tile Selected() is null and isn't found, so nothing happens.
void TileEditor::SelectNextLayer() {
    const std::vector<TileObjectPtr> objects = Objects();
    const auto selected = std::ranges::find(objects, Selected());
    if (selected != objects.end())
        Select((selected + 1 == objects.end() ? objects.front() : *(selected + 1))->id);
}

void TileEditor::ChooseOption(TileObjectOption option) {
    const TileObjectPtr object = Selected();
    // Has to be read before the popup closes. Choosing the option whose popup is open only closes
    // that popup.
    const bool wasOpen = _popup->Option() == option;
    _popup->Close();
    if (!object || wasOpen)
        return;
    const OptionEditor editor = ObjectOptions::EditorOf(option);
    switch (editor) {
    case OptionEditor::None:
        return Change(*object, option);
    case OptionEditor::Links:
    case OptionEditor::Path:
        return PointInLevel(editor, *object, option);
    case OptionEditor::Realms:
    case OptionEditor::LevelPacks:
    case OptionEditor::CommunityFilters:
        // Passes the id instead of the object, because the player answers the modal later.
        return LinkPortal(editor, object->id);
    default:
        return OpenPopup(*object, option);
    }
}

// Choose() can return null, and then there is nothing to do.
void TileEditor::Change(const TileObject& object, TileObjectOption option) {
    if (auto operation = ObjectOptions::Choose(_context.manager->GetEditedLevel(), object, option))
        _context.manager->Do(std::move(operation));
}

void TileEditor::PointInLevel(OptionEditor editor, const TileObject& object, TileObjectOption option) {
    _context.hand->RemoveTileStretcher();
    if (editor == OptionEditor::Links)
        _pointing->EditLinks(object.id);
    else
        _pointing->EditPath(object.id);
    // Recorded here because Show() returns early while the pointing editor is at work and doesn't
    // reach SelectClosedOption(). When the level editor has ended, the next Show() finds this
    // option and selects its button.
    _openOption = option;
}

void TileEditor::OpenPopup(const TileObject& object, TileObjectOption option) {
    // Unlike Select(), this leaves the popup open. As _objectId is already up to date, the next
    // Show() sees no change for an object on this tile and doesn't call Select() either.
    const auto select = [this](const std::string& id) {
        _objectId = id;
        _context.hand->DisplayTileStretcher(id);
    };
    _popup->Open(
        {.manager = *_context.manager, .pictures = *_context.pictures, .objectId = object.id, .select = select},
        option);
}

void TileEditor::LinkPortal(OptionEditor kind, const std::string& portalId) {
    ModalDisplayer& modals = *ModalDisplayer::TopMostDisplayer(GetScene());
    auto& modal = modals.Create<PortalTargetModal>("PortalTargetModal");
    modal.kind = kind;
    modal.lobbyId = _context.manager->Context().level->id;
    modal.currentId = portalId;
    modal.onSelect.AddForever([this, &modals, kind, portalId](const std::string& targetId) {
        modals.DismissModal();
        const LevelDefinition& definition = _context.manager->Definition();
        // Looks the portal up again, since it may have been removed while the modal was open.
        // Choosing the present target changes nothing.
        const TileObjectPtr portal = definition.TileObjectWithId(portalId, false);
        if (!portal || targetId == portalId)
            return;
        if (definition.TileObjectWithId(targetId, true))
            return Toast::DisplayErrorText("Another portal leads there already.");
        _context.manager->Do(LinkPortalTo(*portal, targetId, kind));
        // The operation has changed the portal's id. Without this, Selected() wouldn't find the
        // old id and would fall back to the topmost object.
        _objectId = targetId;
    });
    modals.DisplayModal(modal);
}

void TileEditor::Update() {
    if (!IsEditing())
        return;
    // While the pointing editor is at work, another tool than the hand is accepted. Otherwise,
    // picking another tool closes the editor.
    const bool hasOtherTool = !_pointing->IsEditing() && &_context.hud->controls->Tool() != _context.hand;
    const bool isHandFull = _context.hand->IsMoving() || _context.hand->HasSelectedTiles();
    // The check for an empty tile also protects Show(), which uses the selected object without
    // testing it for null.
    if (Objects().empty() || isHandFull || hasOtherTool)
        EndEditing();
    else
        Show();
    // Remembered for SelectAgain(). A selection outside the panel doesn't replace it.
    const SceneObject* selected = GetComponent<Element>()->GetCanvas()->Selected();
    if (Ancestors::Contain(selected, *_panel))
        _lastSelected = selected->GetComponent<Control>();
}

// Needs a tile with at least one object, which Edit() and Update() check beforehand.
void TileEditor::Show() {
    _panel->SetActive(!_pointing->IsEditing());
    if (_pointing->IsEditing())
        return;
    const TileObjectPtr selected = Selected();
    // The ids differ when the tile has just been opened, or when the selected object is gone and
    // Selected() fell back to the topmost one.
    if (selected->id != _objectId) {
        Select(selected->id);
        if (!_context.stage->Game().Environment().EntityWithObjectId(selected->id))
            LogError(*this, "Missing entity for tileObject: " + selected->ToString());
    }

    std::vector<Choice> layers;
    for (const TileObjectPtr& object : Objects())
        layers.push_back({.picture = _context.pictures->Find(object->name), .isChosen = object == selected});
    _layerMenu->Show(layers);
    _objectMenu->Show(ObjectOptions::Of(_context.manager->GetEditedLevel(), *selected), *_context.pictures);
    _popup->Show(*_context.pictures);
    // Comes after the object menu has been shown, because that may replace the buttons among which
    // the closed option is looked up.
    SelectClosedOption();
    // When no option is pointed at, the last term stays. Select() and EndEditing() clear it.
    if (const std::string_view term = _objectMenu->PointedTerm(); !term.empty())
        Explain(term);

    // Hide the panel while the player stretches the object, so that it doesn't cover the copies.
    _panel->GetComponent<Element>()->tint.a = _context.hand->IsCarrying() ? 0 : 1;

    // Show the panel below the object and all its copies.
    constexpr Vector2 BelowMiddle = {0, -0.75f};
    // For a cell at (4, 5) with two rows below, the lowest one is (4, 3), and the panel hangs 0.75
    // under its center.
    const Coordinate lowest = *_cell - Coordinate(0, _context.hand->RowsBelow());
    _panel->GetComponent<LevelHook>()->HangAt(LevelGrid::CenterForCoordinate(lowest) + BelowMiddle,
                                              _context.hud->RoomForLevel());
}

// After a popup or an editor has closed, selects the button that had opened it, for keyboard players.
void TileEditor::SelectClosedOption() {
    // When one popup directly follows another, the old option is returned here, but the open popup
    // keeps the selection from moving to its button.
    const TileObjectOption closed = std::exchange(_openOption, _popup->Option());
    if (closed == TileObjectOption::Undefined || _popup->IsOpen())
        return;
    _navigation->BeginSelectionAt(_objectMenu->ButtonOf(closed));
}

void TileEditor::SelectAgain() {
    if (IsEditing() && !_pointing->IsEditing())
        _navigation->BeginSelectionAt(_lastSelected.Get());
}

// Raises the event only if the term differs, so Show() can call this over and over. Only a view is
// kept, so the text has to outlive the call; the terms from TileObjectMenu are constants.
void TileEditor::Explain(std::string_view term) {
    if (std::exchange(_explanation, term) != term)
        onExplain.Raise();
}

// Adds to the marks without removing any. Every object on the tile is highlighted, but links are
// added just for the selected one.
void TileEditor::Draw(BuilderMarks& marks) const {
    if (!IsEditing() || _pointing->IsEditing())
        return;
    for (const TileObjectPtr& object : Objects())
        marks.highlightedIds.insert(object->id);
    if (const TileObjectPtr selected = Selected())
        marks.AddLinksOf(_context.manager->Definition(), *selected);
    const Vector2 center = LevelGrid::CenterForCoordinate(*_cell);
    // A path belongs to the tile if it starts exactly at the tile's center. Using |= preserves
    // highlights that were set before.
    for (BuilderMarks::Path& path : marks.paths)
        path.isHighlighted |= path.from == center;
}

} // namespace warren
