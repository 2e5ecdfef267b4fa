/*
 * Lists the option buttons of an object and turns a click into an operation. A constant table ties
 * each option type to a function that fills in the button, a function that creates the operation,
 * and an editor. Of gets the types from KindRules and runs the first function for each, while
 * Choose and EditorOf use the same table for a click. The level is only read here; a change
 * happens when the caller applies the returned operation.
 */
#include "builder/options/ObjectOptions.h"

#include "builder/kinds/KindRule.h"
#include "builder/operations/MovementOperations.h"
#include "builder/operations/PlaceOperation.h"
#include "builder/operations/PropertyOperations.h"
#include "builder/options/ChangeKindOperation.h"
#include "builder/options/Speeds.h"

#include <algorithm>
#include <iterator>

namespace warren::ObjectOptions {

namespace {

using Operation = std::unique_ptr<BuilderOperation>;

// Describes one type of option. In the table below, a row has either `choose` or an editor, not
// both.
struct Row {
    TileObjectOption type;
    // Fills in what the button shows. Null if the button only shows its icon.
    void (*show)(const EditedLevel& level, const TileObject& object, ObjectOption& option);
    // Returns the operation for a click. Null if a click opens an editor.
    Operation (*choose)(const EditedLevel& level, const TileObject& object);
    OptionEditor editor = OptionEditor::None;
};

// -- Rotation and movement

void ShowRotation(const EditedLevel& level, const TileObject& object, ObjectOption& option) {
    // Rotate asks the same rule, so the button is disabled exactly when a click would give no
    // operation.
    option.isEnabled = KindRules::NextPossibleRotationDirection(level, object).has_value();
}

Operation Rotate(const EditedLevel& level, const TileObject& object) {
    const std::optional<Direction> next = KindRules::NextPossibleRotationDirection(level, object);
    return next ? std::make_unique<RotateOperation>(object, DirectionExtensions::ToDegrees(*next)) : nullptr;
}

void ShowRotationDirection(const EditedLevel&, const TileObject& object, ObjectOption& option) {
    // The icon is drawn for clockwise rotation and mirrored for the other direction.
    option.isMirrored = !Speeds::RotationOf(object).IsClockwise();
}

Operation ReverseRotation(const EditedLevel&, const TileObject& object) {
    RotationalMovement movement = Speeds::RotationOf(object);
    // Only the direction changes. The other values of the current rotation are written back as
    // they are.
    movement.isClockwise = !movement.IsClockwise();
    return std::make_unique<SetRotationalMovementOperation>(object, movement);
}

void ShowSpeed(const EditedLevel& level, const TileObject& object, ObjectOption& option) {
    // Two rows share this function, so the type says whether the speed of rotation or the other
    // speed is meant.
    option.number = Speeds::Of(level, object, option.type);
}

void ShowMovement(const EditedLevel& level, const TileObject& object, ObjectOption& option) {
    const PositionalMovement* movement = level.definition.GetPositionalMovement(object);
    // An object without a path shows as off, and ToggleMovement returns null for it.
    option.isOn = movement && !movement->StartsOff();
}

Operation ToggleMovement(const EditedLevel& level, const TileObject& object) {
    if (!level.definition.HasPositionalMovement(object))
        return nullptr;
    PositionalMovement movement = *level.definition.GetPositionalMovement(object);
    // Starting on is stored as a missing flag, not as false. So a movement that starts off gets an
    // empty flag, and one that starts on gets true.
    movement.startsOff = movement.StartsOff() ? std::nullopt : std::optional(true);
    return MovementOperations::SetMovement(object, movement);
}

// -- State at the start of a round

template<StartFeature Feature, bool IsOnWithoutIt>
void ShowFeature(const EditedLevel& level, const TileObject& object, ObjectOption& option) {
    option.isEnabled = KindRules::MayToggle(level, object, Feature);
    // The features for an off state are inverted with `IsOnWithoutIt` = true: if the feature is
    // set, true != true shows off, and if not, false != true shows on. For Frozen and Charmed it
    // is false, so the button is on when the feature is set.
    option.isOn = object.HasStartFeature(Feature) != IsOnWithoutIt;
}

template<StartFeature Feature> Operation ToggleFeature(const EditedLevel& level, const TileObject& object) {
    // Check again, because Choose doesn't look at whether the button was enabled.
    if (!KindRules::MayToggle(level, object, Feature))
        return nullptr;
    // Flips this feature and leaves the others alone. For example, a mask of 0b101 and a feature
    // of 0b100 give 0b001, and the next click gives 0b101 again.
    const uint32_t mask = object.StartFeatureMask() ^ static_cast<uint32_t>(Feature);
    return std::make_unique<SetStartFeatureMaskOperation>(object, mask);
}

// -- Ice

TileObjectPtr IceOn(const EditedLevel& level, const TileObject& ground) {
    // The cell may have no tile, which counts as no ice.
    const auto& tile = level.definition.TileAtCoordinate(ground.startCoordinate);
    return tile ? tile->ObjectForObstacleType(ObstacleType::GroundIce) : nullptr;
}

void ShowIceOnGround(const EditedLevel& level, const TileObject& ground, ObjectOption& option) {
    option.isOn = IceOn(level, ground) != nullptr;
}

Operation ToggleIceOnGround(const EditedLevel& level, const TileObject& ground) {
    // This ice is an object of its own on top of the ground. Erasing it leaves the ground in
    // place, while adding it goes through ChangeKindOperation, which first makes the ground plain.
    if (const TileObjectPtr ice = IceOn(level, ground))
        return std::make_unique<EraseOperation>(*ice);
    return std::make_unique<ChangeKindOperation>(ground, "ground_ice");
}

void ShowGroundOfIce(const EditedLevel&, const TileObject& ground, ObjectOption& option) {
    option.isOn = ground.IsGroundType(GroundType::BreakableIce);
}

Operation ToggleGroundOfIce(const EditedLevel&, const TileObject& ground) {
    // Here the ice is a type of ground, not an object on top, so both directions are a change of
    // kind.
    const bool isIce = ground.IsGroundType(GroundType::BreakableIce);
    return std::make_unique<ChangeKindOperation>(ground, isIce ? "ground_breakable" : "ground_breakable_ice");
}

// -- Contents and kind

void ShowContents(const EditedLevel&, const TileObject& object, ObjectOption& option) {
    // An empty container leaves the card name unset.
    if (const ContainedTileObject* contained = object.GetContainedObject())
        option.cardName = contained->name;
}

void ShowKind(const EditedLevel&, const TileObject& object, ObjectOption& option) {
    option.cardName = object.name;
}

Operation Delete(const EditedLevel&, const TileObject& object) {
    return std::make_unique<EraseOperation>(object);
}

// The order of the rows doesn't matter for the buttons, which follow the order from
// KindRules::Options. A new option type needs a row here, or its button shows no state and a click
// does nothing.
constexpr Row Rows[] = {
    {TileObjectOption::Rotate, ShowRotation, Rotate},
    {TileObjectOption::RotationDirection, ShowRotationDirection, ReverseRotation},
    {TileObjectOption::RotationSpeed, ShowSpeed, nullptr, OptionEditor::Speed},
    {TileObjectOption::Speed, ShowSpeed, nullptr, OptionEditor::Speed},
    {TileObjectOption::PositionalMovement, nullptr, nullptr, OptionEditor::Path},
    {TileObjectOption::ToggleMovement, ShowMovement, ToggleMovement},
    {TileObjectOption::ToggleEngine, ShowFeature<StartFeature::EngineOffState, true>,
     ToggleFeature<StartFeature::EngineOffState>},
    {TileObjectOption::Toggle, ShowFeature<StartFeature::OffState, true>, ToggleFeature<StartFeature::OffState>},
    {TileObjectOption::Link, nullptr, nullptr, OptionEditor::Links},
    {TileObjectOption::LinkRealm, nullptr, nullptr, OptionEditor::Realms},
    {TileObjectOption::LinkLevelPack, nullptr, nullptr, OptionEditor::LevelPacks},
    {TileObjectOption::LinkCommunityFilter, nullptr, nullptr, OptionEditor::CommunityFilters},
    {TileObjectOption::FreezeToggle, ShowFeature<StartFeature::Frozen, false>, ToggleFeature<StartFeature::Frozen>},
    {TileObjectOption::FreezeGroundToggle, ShowIceOnGround, ToggleIceOnGround},
    {TileObjectOption::FreezeGroundBreakableToggle, ShowGroundOfIce, ToggleGroundOfIce},
    {TileObjectOption::CharmToggle, ShowFeature<StartFeature::Charmed, false>, ToggleFeature<StartFeature::Charmed>},
    {TileObjectOption::Container, ShowContents, nullptr, OptionEditor::Contents},
    {TileObjectOption::Variant, ShowKind, nullptr, OptionEditor::Family},
    {TileObjectOption::Music, nullptr, nullptr, OptionEditor::Notes},
    {TileObjectOption::Delete, nullptr, Delete},
};

// Returns null for a type without a row, so callers must check.
const Row* RowOf(TileObjectOption type) {
    const auto* row = std::ranges::find(Rows, type, &Row::type);
    return row == std::end(Rows) ? nullptr : row;
}

} // namespace

std::vector<ObjectOption> Of(const EditedLevel& level, const TileObject& object) {
    std::vector<TileObjectOption> types = KindRules::Options(level, object);
    // Each object can be deleted, whatever its kind, so this button is added here and comes last.
    types.push_back(TileObjectOption::Delete);

    std::vector<ObjectOption> options;
    for (const TileObjectOption type : types) {
        // The reference is valid only until the next emplace_back, which may move the elements. So
        // use it only within this pass.
        ObjectOption& option = options.emplace_back(ObjectOption{.type = type});
        if (const Row* row = RowOf(type); row && row->show)
            row->show(level, object, option);
    }
    return options;
}

OptionEditor EditorOf(TileObjectOption type) {
    const Row* row = RowOf(type);
    return row ? row->editor : OptionEditor::None;
}

std::unique_ptr<BuilderOperation> Choose(const EditedLevel& level, const TileObject& object, TileObjectOption type) {
    const Row* row = RowOf(type);
    // Null can mean that the type has no row, that a click opens an editor, or that `choose` found
    // nothing to do, such as no other direction to rotate to. Callers can tell the editor case
    // apart with EditorOf.
    return row && row->choose ? row->choose(level, object) : nullptr;
}

} // namespace warren::ObjectOptions
