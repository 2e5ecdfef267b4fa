/*
 * Runs one editing session at a time in the level, for links or for a path. EditLinks() or
 * EditPath() creates the editor, and Begin() makes it the active tool and shows the instruction.
 * Update() then refreshes the cards each frame until the editor finishes, another tool is selected
 * or the player ends the session. The editors in _links and _path are the tools themselves, so
 * they must exist before Begin() and until the controls have let go of them.
 */
#include "workshop/editing/PointingEditor.h"

#include "builder/tools/MoveAndEditTool.h"
#include "simulation/ILevelEntityTracker.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "workshop/builder/BuilderControls.h"
#include "workshop/builder/BuilderHud.h"
#include "workshop/builder/KindPictures.h"
#include "workshop/editing/ChoiceBar.h"
#include "workshop/editing/EditorNavigation.h"
#include "workshop/editing/LevelHook.h"
#include "workshop/editing/SpeedChoices.h"

namespace warren {

namespace {

std::string_view TermFor(const TileObject& linking) {
    if (linking.IsGround())
        return "Builder/LINK_GROUND";
    return linking.IsObstacleType(ObstacleType::Hole) ? "Builder/LINK_HOLE" : "Builder/LINK_SWITCH";
}

} // namespace

void PointingEditor::OnCreate() {
    _guide = &Child<Element>(*this, "guide");
    _choices = &Child<Element>(*this, "choices").Owner();
    // The hook moves the whole panel, while the bar fills the cards inside it.
    _choices->AddComponent<LevelHook>();
    _bar = &Child<Element>(*this, "cards").Owner().AddComponent<ChoiceBar>();
    _bar->onChoose.AddForever([this](int index) { Choose(index); });
    Child<Button>(*this, "done").onClick.AddForever([this] { EndEditing(); });
    _guide->Owner().AddComponent<EditorNavigation>().onBackPressed.AddForever([this] { EndEditing(); });
    _guide->Owner().SetActive(false);
    _choices->SetActive(false);
}

void PointingEditor::EditLinks(const std::string& objectId) {
    const TileObjectPtr object = _context.manager->Definition().TileObjectWithId(objectId, false);
    _links.emplace(*_context.manager, objectId);
    Begin(_links->LinkableObjectIdsByCoordinate().empty() ? "Builder/NOTHING_TO_LINK" : TermFor(*object));
}

void PointingEditor::EditPath(const std::string& objectId) {
    _path.emplace(*_context.manager, objectId);
    Begin("Builder/SET_WAY");
}

// Call only while IsEditing() is true, because _path is dereferenced whenever there are no links.
BuilderTool& PointingEditor::Tool() {
    return _links ? static_cast<BuilderTool&>(*_links) : *_path;
}

void PointingEditor::Begin(std::string_view term) {
    _choices->GetComponent<LevelHook>()->Watch(*_context.stage);
    _context.hud->controls->SetTool(Tool());
    Child<Label>(*this, "text").SetTerm(term);
    _guide->Owner().SetActive(true);
    _guide->GetComponent<EditorNavigation>()->BeginSelection();
    onBegin.Raise();
}

// Further calls do nothing, so onEnd is raised once per session.
void PointingEditor::EndEditing() {
    if (!IsEditing())
        return;
    // Must come before the resets, which destroy the tool that the controls still refer to. If the
    // player has already picked another tool, that one stays active.
    if (&_context.hud->controls->Tool() == &Tool())
        _context.hud->controls->SetTool(*_context.hand);
    _links.reset();
    _path.reset();
    _guide->Owner().SetActive(false);
    _choices->SetActive(false);
    onEnd.Raise();
}

void PointingEditor::Update() {
    if (!IsEditing())
        return;
    const bool isOpen = _links ? _links->IsEditing() : _path->IsEditing();
    if (!isOpen || &_context.hud->controls->Tool() != &Tool())
        EndEditing();
    else
        ShowChoices();
}

// Shows the cards below the cell that they belong to.
void PointingEditor::ShowChoices() {
    std::vector<Choice> cards;
    Vector2 place;
    if (_links && _links->ChoiceCell()) {
        for (const LinkedObjectsEditor::Choice& choice : _links->Choices())
            cards.push_back({.picture = _context.pictures->Find(choice.entityName), .isChosen = choice.isLinked});
        place = LevelGrid::CenterForCoordinate(*_links->ChoiceCell());
    } else if (const auto end = _path ? _path->GetEnd() : std::nullopt; end && _path->IsEditingSpeed()) {
        cards = SpeedChoices(end->speed);
        place = LevelGrid::CenterForCoordinate(end->cell);
    }
    // Activated before HangAt(), because enabling clears the size that the hook remembers and so
    // makes it check the view again. Hiding the panel lets the hook move the view back.
    _choices->SetActive(!cards.empty());
    _bar->Show(cards);
    // The cards hang 0.6 below the center of the cell. For a center at y = 5 that is 4.4, and
    // LevelHook adds 1.25 to it, which puts the upper edge of the tile at 5.65.
    if (!cards.empty())
        _choices->GetComponent<LevelHook>()->HangAt(place - Vector2{0, 0.6f}, _context.hud->RoomForLevel());
}

void PointingEditor::Choose(int index) {
    if (_path)
        return _path->ChooseSpeed(SpeedOfChoice(index));
    // Reads the choices again instead of keeping those that were shown. The list is empty if the
    // session has ended, so a late click has no effect.
    const std::vector<LinkedObjectsEditor::Choice> choices =
        _links ? _links->Choices() : std::vector<LinkedObjectsEditor::Choice>();
    if (static_cast<size_t>(index) < choices.size()) // the object may have been removed, and its choices with it
        _links->ToggleLink(choices[static_cast<size_t>(index)].objectId);
}

} // namespace warren
