/*
 * Shows a level as a cell of a list, passes button presses on to the delegate, and lets the player
 * edit the name in place. The cell has to be made from the template that TemplateFor() names for
 * its display; OnCreate() connects the buttons, and Configure() fills in the level. A rename runs
 * from BeginNameEdit() through the field's onEndEdit to EndNameEdit(), which reports the new name
 * but leaves _level as it is.
 */
#include "workshop/publishing/LevelCell.h"

#include "core/IntExtensions.h"
#include "core/StringExtensions.h"
#include "shell/links/Invitation.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/SelectionExtensions.h"
#include "ui/TextField.h"

#include <utility>

namespace warren {

std::string_view LevelCell::TemplateFor(Display display) {
    switch (display) {
    case Display::Closed:
        return "level_cell";
    case Display::Options:
        return "open_level_cell";
    default:
        return "level_cell_with_stats";
    }
}

void LevelCell::OnCreate() {
    _nameField = &Child<TextField>(*this, "field");
    _nameField->onEndEdit.AddForever([this](const std::string& text) { EndNameEdit(text); });
    ListenTo("ToggleButton", &ILevelCellDelegate::CellDidToggle);
    // A cell without "options" has only the toggle button to connect.
    if (!TransformExtensions::FindRecursive(Owner(), "options"))
        return;
    ListenTo("PlayButton", &ILevelCellDelegate::CellDidPressPlay);
    ListenTo("EditButton", &ILevelCellDelegate::CellDidPressEdit);
    ListenTo("LinkButton", &ILevelCellDelegate::CellDidPressLink);
    ListenTo("StatsButton", &ILevelCellDelegate::CellDidPressStats);
    ListenTo("ReplaysButton", &ILevelCellDelegate::CellDidPressReplays);
    ListenTo("DeleteButton", &ILevelCellDelegate::CellDidPressDelete);
    Child<Button>(*this, "RenameButton").onClick.AddForever([this] { BeginNameEdit(_level.name); });
    _nameField->onCancel.AddForever([this] { CancelNameEdit(); });
}

// The delegate is read at the time of the click, so it can be set after OnCreate(). Without one,
// the click is ignored.
void LevelCell::ListenTo(std::string_view button, void (ILevelCellDelegate::*pressed)(LevelCell&)) {
    Child<Button>(*this, button).onClick.AddForever([this, pressed] {
        if (delegate)
            (delegate->*pressed)(*this);
    });
}

void LevelCell::Configure(const Level& level, Display display, bool isLost) {
    // The copy is what later edits of the name are compared with. ShowName() reads it, so it has
    // to be set first.
    _level = level;
    ShowName(false);
    Child<Element>(*this, "draft").Owner().SetActive(!level.IsPublished());
    // The buttons below are looked up only for the other displays. The display therefore has to
    // match the template of the cell.
    if (display == Display::Closed)
        return;
    Child<Button>(*this, "LinkButton").Owner().SetActive(level.IsPublished() && Invitation::IsPossibleTo(level));
    for (const char* button : {"StatsButton", "ReplaysButton"})
        Child<Button>(*this, button).Owner().SetActive(level.IsPublished());
    Child<Button>(*this, "RenameButton").Owner().SetActive(!isLost);
}

// The field and the toggle button take turns, so the cell can't be toggled while its name is being
// edited.
void LevelCell::ShowName(bool isEditing) {
    Child<Label>(*this, "Text").SetText(_level.name);
    Child<Button>(*this, "ToggleButton").Owner().SetActive(!isEditing);
    _nameField->Owner().SetActive(isEditing);
}

// The text to start with can differ from the level's name, which still decides in EndNameEdit()
// whether anything changed.
void LevelCell::BeginNameEdit(std::string_view name) {
    ShowName(true);
    _nameField->SetText(name);
    _nameField->Focus();
}

// Restores the old name and leaves the field, so that EndNameEdit() finds no change.
void LevelCell::CancelNameEdit() {
    _nameField->SetText(_level.name);
    LoggingSelector::SelectAnywhere(*GetComponent<Element>()->GetCanvas(),
                                    &Child<Button>(*this, "RenameButton").Owner(), "LevelCell.CancelNameEdit");
}

void LevelCell::EndNameEdit(std::string_view text) {
    // Spaces around the name don't count: for a level called "Maze", the input " Maze " is no
    // change. A name of nothing but spaces is dropped, and the old one stays.
    const std::string name(StringExtensions::Trim(text));
    const bool isNew = !name.empty() && name != _level.name;
    // Done before the delegate is told, so that it doesn't undo what the delegate may display in
    // this cell. The label shows the old name until Configure() gets the renamed level.
    ShowName(false);
    if (isNew && delegate)
        delegate->CellDidEndRenaming(*this, name);
}

void LevelCell::ShowStats(const LevelStats* stats) {
    // Without stats every number becomes "-", which also replaces the numbers of a level shown
    // before. A winnerPct of 42 appears as "42%".
    const std::pair<const char*, std::string> entries[] = {
        {"players", stats ? IntExtensions::ToLocaleString(stats->players) : "-"},
        {"wins", stats ? std::to_string(stats->winnerPct) + "%" : "-"},
        {"up_votes", stats ? IntExtensions::ToLocaleString(stats->upVotes) : "-"},
        {"down_votes", stats ? IntExtensions::ToLocaleString(stats->downVotes) : "-"},
        {"time", stats ? stats->timePlayedString : "-"},
        {"gold", stats ? IntExtensions::ToLocaleString(stats->builderGoldTips) : "-"},
        {"gems", stats ? IntExtensions::ToLocaleString(stats->builderGemTips) : "-"},
    };
    for (const auto& [name, text] : entries)
        Child<Label>(Child<Element>(*this, name), "number").SetText(text);
}

} // namespace warren
