/*
 * Lets the player link an object to others by clicking on them. The rule of the object's kind
 * decides which objects can be linked and which operations that takes. The candidates are grouped
 * by cell, and clicks, choices and marks all use this map, which is built anew each time. A cell
 * with several candidates is remembered in `_choiceCell` until the next click, and Choices() lists
 * what is there.
 */
#include "builder/editors/LinkedObjectsEditor.h"

#include "builder/kinds/KindRule.h"
#include "builder/tools/BuilderMarks.h"
#include "simulation/ILevelEntityTracker.h"
#include "simulation/entities/EntityPool.h"
#include "simulation/entities/machines/SwitchComponent.h"

#include <algorithm>

namespace warren {

// Empty if the object is gone or its kind has no rule for links. Cells without candidates have no
// entry, so each list in the map has at least one id.
std::map<Coordinate, std::vector<std::string>> LinkedObjectsEditor::LinkableObjectIdsByCoordinate() const {
    std::map<Coordinate, std::vector<std::string>> idsByCell;
    const TileObjectPtr object = Object();
    const KindRule* rule = object ? KindRules::LinkRule(Edited(), *object) : nullptr;
    if (!rule)
        return idsByCell;
    for (const auto& [other, container] : Definition().TileObjects(false)) {
        if (other != object && rule->CanLink(Edited(), *object, *other))
            idsByCell[other->startCoordinate].push_back(other->id);
    }
    return idsByCell;
}

void LinkedObjectsEditor::Click(const BuilderPointer& pointer) {
    const auto idsByCell = LinkableObjectIdsByCoordinate();
    const auto found = idsByCell.find(pointer.cell);
    // An open choice takes precedence: any click just closes it, even one on another linkable
    // object. Otherwise, a right click or a cell without candidates ends editing, one candidate is
    // toggled at once, and two or more open the choice.
    if (_choiceCell)
        _choiceCell.reset();
    else if (pointer.button == BuilderPointer::Button::Right || found == idsByCell.end())
        EndEditing();
    else if (found->second.size() > 1)
        _choiceCell = pointer.cell;
    else
        ToggleLink(found->second.front());
}

std::vector<LinkedObjectsEditor::Choice> LinkedObjectsEditor::Choices() const {
    const TileObjectPtr object = Object();
    const auto idsByCell = LinkableObjectIdsByCoordinate();
    const auto found = _choiceCell ? idsByCell.find(*_choiceCell) : idsByCell.end();
    std::vector<Choice> choices;
    if (found == idsByCell.end())
        return choices;
    // The object exists here, because without it the map would be empty and the function would
    // have returned.
    const std::vector<std::string> linkedIds = Definition().LinkedTileObjectIds(*object);
    for (const std::string& id : found->second) {
        choices.push_back({.objectId = id,
                           .entityName = Definition().TileObjectWithId(id, false)->name,
                           .isLinked = std::ranges::find(linkedIds, id) != linkedIds.end()});
    }
    return choices;
}

void LinkedObjectsEditor::ToggleLink(std::string_view otherObjectId) {
    const TileObjectPtr object = Object();
    const TileObjectPtr other = Definition().TileObjectWithId(otherObjectId, false);
    const KindRule* rule = object ? KindRules::LinkRule(Edited(), *object) : nullptr;
    // The rule may need several operations for one link. They are grouped, so the manager gets
    // them as a single operation.
    if (rule && other)
        Manager().Do(std::make_unique<GroupedBuilderOperation>(rule->ToggleLink(Edited(), *object, *other)));
}

void LinkedObjectsEditor::Draw(BuilderMarks& marks) const {
    const TileObjectPtr object = Object();
    if (!object)
        return;
    marks.highlightedIds.insert(object->id);
    for (const auto& [cell, ids] : LinkableObjectIdsByCoordinate()) {
        marks.highlightedIds.insert(ids.begin(), ids.end());
        // Keeps a highlight that is already set, since each path is compared with every linkable
        // cell in turn.
        for (BuilderMarks::Path& path : marks.paths)
            path.isHighlighted |= path.from == LevelGrid::CenterForCoordinate(cell);
    }

    // Highlight linked objects and what these are linked to in turn, such as the other grounds of a moving block. Skip
    // the links of other switches, which have nothing to do with this object.
    marks.AddLinksOf(Definition(), *object);
    for (const std::string& id : Definition().LinkedTileObjectIds(*object)) {
        marks.linkedIds.insert(id);
        const TileObjectPtr linked = Definition().TileObjectWithId(id, false);
        if (!linked || Edited().templates.GetDefaultEntityComponent<SwitchComponent>(linked->name))
            continue;
        // Goes just one step further: the links of these objects aren't followed.
        for (const std::string& further : Definition().LinkedTileObjectIds(*linked))
            marks.linkedIds.insert(further);
    }
}

} // namespace warren
