/*
 * Reads and changes single options of an object for the editors in the popup. The editors look the
 * object up again in each call, because it may have been removed or replaced since the last one;
 * without it, they report defaults and change nothing. Changes aren't made directly but passed to
 * the manager as operations. The choices come from the rules of the kind, the families of builder
 * items or, for notes, a fixed table.
 */
#include "builder/editors/ChoiceEditors.h"

#include "builder/EntityPlacer.h"
#include "builder/kinds/KindRule.h"
#include "builder/operations/PropertyOperations.h"
#include "builder/options/ChangeKindOperation.h"
#include "builder/options/Speeds.h"
#include "level/LocalBuilderItemManager.h"

#include <algorithm>
#include <array>

namespace warren {

namespace {

// The position in this table is the index stored in the object, e.g. 3 for D#.
constexpr std::array<std::string_view, 12> NoteNames = {"C",  "C#", "D",  "D#", "E",  "F",
                                                        "F#", "G",  "G#", "A",  "A#", "B"};
constexpr int32_t NoteCount = NoteNames.size();

std::vector<std::string> NamesOfFamily(std::string_view entityName) {
    const auto family = LocalBuilderItemManager::GetFamilyBuilderGroup(entityName);
    return family ? family->GetBuilderItemNames() : std::vector<std::string>();
}

} // namespace

// -- Speed

int32_t SpeedEditor::Selected() const {
    const TileObjectPtr object = Object();
    return object ? Speeds::Of(Edited(), *object, _type) : 0;
}

void SpeedEditor::Choose(int32_t speed) {
    if (const TileObjectPtr object = Object()) {
        // There may be no operation to do, so the pointer is checked first.
        if (auto operation = Speeds::Set(Edited(), *object, _type, speed))
            Manager().Do(std::move(operation));
    }
}

// -- Contents

std::string ContentsEditor::Selected() const {
    const TileObjectPtr object = Object();
    const ContainedTileObject* contained = object ? object->GetContainedObject() : nullptr;
    return contained ? contained->name : "";
}

std::vector<std::string> ContentsEditor::Names() const {
    const TileObjectPtr object = Object();
    if (!object)
        return {};
    std::vector<std::string> names = KindRules::Containables(Edited(), *object);
    const std::vector<std::string> family = FamilyNames();
    // Shows the contained kind in place of its family's default. If the names are A, B, C and the
    // container holds B2 of the family B, B2, the result is A, B2, C. The position stays the same,
    // so the cards don't jump.
    const auto member = std::ranges::find_first_of(names, family);
    if (member != names.end())
        *member = Selected();
    return names;
}

std::vector<std::string> ContentsEditor::FamilyNames() const {
    return NamesOfFamily(Selected());
}

void ContentsEditor::Choose(std::string_view name) {
    const TileObjectPtr object = Object();
    // Choosing the same kind again must not replace the contained object, which would lose its id
    // and start features.
    if (!object || name == Selected())
        return;
    ContainedTileObject contained;
    contained.name = name;
    contained.id = EntityPlacer::FreeId(Edited());
    Manager().Do(std::make_unique<SetContainedObjectOperation>(*object, std::move(contained)));
}

void ContentsEditor::Remove() {
    if (const TileObjectPtr object = Object())
        Manager().Do(std::make_unique<SetContainedObjectOperation>(*object, std::nullopt));
}

// The contained object is turned into a tile object, so that the usual rules for options apply to
// it. Only the two options that ToggleFeature() can handle are left.
std::vector<ObjectOption> ContentsEditor::Features() const {
    const TileObjectPtr object = Object();
    const TileObjectPtr contained = object ? object->ContainedObjectAsTileObject() : nullptr;
    if (!contained)
        return {};
    std::vector<ObjectOption> options = ObjectOptions::Of(Edited(), *contained);
    std::erase_if(options, [](const ObjectOption& option) {
        return option.type != TileObjectOption::FreezeToggle && option.type != TileObjectOption::CharmToggle;
    });
    return options;
}

// Pass only options from Features(): everything except FreezeToggle is treated as charm.
void ContentsEditor::ToggleFeature(TileObjectOption option) {
    const TileObjectPtr object = Object();
    if (!object || !object->containedObject)
        return;
    const StartFeature feature =
        option == TileObjectOption::FreezeToggle ? StartFeature::Frozen : StartFeature::Charmed;
    ContainedTileObject contained = *object->containedObject;
    // Flips one bit and leaves the others, so frozen and charmed can be set independently.
    // Toggling twice restores the mask. This is done on a copy, so that the level changes only
    // through the operation.
    contained.startFeatureMask = contained.StartFeatureMask() ^ static_cast<uint32_t>(feature);
    Manager().Do(std::make_unique<SetContainedObjectOperation>(*object, std::move(contained)));
}

// -- Family

std::string FamilyEditor::Selected() const {
    const TileObjectPtr object = Object();
    return object ? object->name : "";
}

std::vector<std::string> FamilyEditor::Names() const {
    return NamesOfFamily(Selected());
}

std::string FamilyEditor::Choose(std::string_view name) {
    const TileObjectPtr object = Object();
    if (!object)
        return ObjectId();
    // Remembered before the operation, which may take the object out of the level.
    const Coordinate cell = object->startCoordinate;
    Manager().Do(std::make_unique<ChangeKindOperation>(*object, std::string(name)));
    const std::shared_ptr<Tile>& tile = Definition().TileAtCoordinate(cell);
    if (!tile)
        return ObjectId(); // the cell is empty, because the chosen kind couldn't be placed there
    // Searches by kind, not by id, because the chosen kind may now be a new object. If it isn't on
    // the tile, the editor keeps its current id.
    const auto chosen = std::ranges::find(tile->objects, name, &TileObject::name);
    return chosen == tile->objects.end() ? ObjectId() : (*chosen)->id;
}

// -- Notes

std::vector<NoteEditor::Note> NoteEditor::Notes() const {
    const TileObjectPtr object = Object();
    std::vector<Note> notes;
    // Pages start at 0, 4 or 8, so the last index is 11 and stays inside the table. This relies on
    // the number of notes being a multiple of the page size.
    for (int32_t index = _firstNoteInPage; index < _firstNoteInPage + NotesPerPage; ++index)
        notes.push_back({index, NoteNames[static_cast<size_t>(index)], object && object->musicNote == index});
    return notes;
}

bool NoteEditor::HasNote() const {
    const TileObjectPtr object = Object();
    return object && object->musicNote;
}

void NoteEditor::PageRight() {
    // Wraps around after the last page: (8 + 4) % 12 = 0.
    _firstNoteInPage = (_firstNoteInPage + NotesPerPage) % NoteCount;
}

void NoteEditor::PageLeft() {
    // Adding the number of notes first avoids a negative remainder: from page 0, (0 + 12 - 4) % 12
    // = 8.
    _firstNoteInPage = (_firstNoteInPage + NoteCount - NotesPerPage) % NoteCount;
}

void NoteEditor::Toggle(int32_t index) {
    const TileObjectPtr object = Object();
    // Choosing the current note passes an empty value, which removes the note.
    Set(object && object->musicNote == index ? std::nullopt : std::optional(index));
}

void NoteEditor::Set(std::optional<int32_t> index) {
    if (const TileObjectPtr object = Object())
        Manager().Do(std::make_unique<SetMusicNoteOperation>(*object, index));
}

} // namespace warren
