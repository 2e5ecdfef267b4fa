/*
 * Collects the settings for a new kind of entity and turns them into two JSON files, one for
 * behaviour and one for display. The constructor guesses the settings from a builder item, Fill()
 * lets the administrator change them, and Write() checks the result against the existing templates
 * before it saves anything. A variant takes its behaviour from its base, so the other settings are
 * then hidden and ignored.
 */
#include "admin/managers/EntityTemplateForm.h"

#include "admin/toolkit/Form.h"
#include "core/StringExtensions.h"
#include "engine/DataFolder.h"
#include "engine/Files.h"
#include "engine/Resources.h"
#include "engine/SceneObject.h"
#include "presentation/EntityDisplays.h"
#include "presentation/FigureComponent.h"
#include "simulation/entities/EntityComponentTypes.h"
#include "simulation/entities/EntityTemplates.h"

#include <algorithm>
#include <filesystem>
#include <nlohmann/json.hpp>

namespace warren {

// A wooden item in the middle layer starts as solid, destructible, holding something and burning.
// Stone differs only in not burning, and the bottom layer makes an item flat instead of solid.
// _holdsSomething reads _canBeDestroyed, so that field has to stay declared before it.
EntityTemplateForm::EntityTemplateForm(const BuilderItem& item)
    : _name(item.name), _isSolid(item.layer != TileLayer::Bottom), _isFlat(item.layer == TileLayer::Bottom),
      _canBeDestroyed(item.materialType == MaterialType::Wood || item.materialType == MaterialType::Stone),
      _holdsSomething(_canBeDestroyed), _burns(item.materialType == MaterialType::Wood) {
    ObjectTemplates known(EntityComponentTypes());
    if (!ReadEntityTemplates(known))
        _bases = known.Names();
}

void EntityTemplateForm::Fill(Form& form) {
    form.AddText("Entity", _name, Form::Needed);
    form.AddChoice("Is a kind of", _bases, static_cast<int>(std::ranges::find(_bases, _base) - _bases.begin()),
                   [this, &form](int index) {
                       _base = _bases[static_cast<size_t>(index)];
                       // A new base replaces the chosen way of drawing with that of the base, and
                       // the rebuild shows it.
                       _displayType = DisplayTypeOf(_base);
                       form.Rebuild();
                   });
    form.AddToggle("Only looks different", _isVariant, [this, &form](bool isOn) {
        _isVariant = isOn;
        form.Rebuild();
    });
    // The hidden settings keep their values, and are back when the toggle is switched off.
    if (!_isVariant) {
        form.AddEnum("Drawn as", _displayType);
        form.AddToggle("Themable", _isThemable);
        form.AddToggle("Atlas skin", _hasAtlasSkin);
        form.AddToggle("Stands in the way", _isSolid);
        form.AddToggle("Lies flat", _isFlat);
        form.AddToggle("Can be destroyed", _canBeDestroyed);
        form.AddToggle("Holds something", _holdsSomething);
        form.AddToggle("Burns", _burns);
    }
    form.AddNote("This writes two files to begin with. The thing is in the game once they lie in content/entities and "
                 "content/displays, and its figure in content/rigs.");
}

// A display without a FigureComponent is a sprite. Otherwise the rig files decide: for "solid", an
// existing rigs/solid_front.json means a directional skeleton. An entity without a display is
// treated like a figure.
EntityTemplateForm::DisplayType EntityTemplateForm::DisplayTypeOf(const std::string& entityName) {
    const SceneObject* display = EntityDisplays().Example(entityName);
    if (display && !display->GetComponent<FigureComponent>())
        return DisplayType::Sprite;
    const auto front = Resources::PathOf("rigs/" + entityName + "_front.json");
    return front && std::filesystem::exists(*front) ? DisplayType::DirectionalSkeleton : DisplayType::Skeleton;
}

// A figure with three rigs, one for each direction, gets the same components as a figure with one rig.
std::string EntityTemplateForm::DisplayJson() const {
    using Json = nlohmann::ordered_json;
    // A variant builds on the display of its base if there is one. Everything else starts from
    // "figure", which the sprite case below replaces completely.
    Json display = {{"is", _isVariant && EntityDisplays().Example(_base) ? _base : "figure"}};
    if (!_isVariant && _displayType == DisplayType::Sprite)
        display = {{"is", "entity"}, {"components", {{"SpriteAnimationDisplay", Json::object()}}}};
    else if (!_isVariant && !_isThemable && !_hasAtlasSkin)
        display["components"]["SkinComponent"] = nullptr;
    return Json{{_name, display}}.dump(4);
}

std::string EntityTemplateForm::Json() const {
    constexpr int BurnsForTicks = 48; // other wooden entities burn for the same time
    using Json = nlohmann::ordered_json;
    Json entity = {{"is", _base}};
    // A component that is switched off is written as null, not left out, so that the file says so
    // explicitly even if the base has it. "components" appears with the first call, so a variant
    // contains only "is".
    const auto set = [&entity](const char* component, bool isOn, const Json& settings = Json::object()) {
        entity["components"][component] = isOn ? settings : Json();
    };
    if (!_isVariant) {
        set("CollisionComponent", _isSolid, _isSolid ? Json{{"isSolid", true}} : Json());
        set("DestroyComponent", _canBeDestroyed);
        if (_isFlat)
            set("FlatnessComponent", true);
        if (_holdsSomething)
            set("ContainerComponent", true);
        if (_burns)
            set("BurnableComponent", true, {{"effectDurationInTicks", BurnsForTicks}});
    }
    return StringExtensions::ToPrettyJSON(Json{{_name, entity}}.dump());
}

bool EntityTemplateForm::IsThere() const {
    // Looks in the data folder too, because a template that was written earlier may not have been
    // moved into the game's content yet.
    const auto path = Files::PathInside(DataFolder::Path() / "entities", _name + ".json");
    return std::ranges::find(_bases, _name) != _bases.end() || (path && std::filesystem::exists(*path));
}

// Replaces existing files without asking, so callers should check IsThere() first.
std::optional<std::string> EntityTemplateForm::Write() const {
    const std::string json = Json();
    ObjectTemplates templates(EntityComponentTypes());
    const auto path = Files::PathInside(DataFolder::Path() / "entities", _name + ".json");
    const auto display = Files::PathInside(DataFolder::Path() / "displays", _name + ".json");
    // Each of these calls reports an error as true, and the first error ends the chain. The order
    // matters: the existing templates are read first, because the new one refers to its base, and
    // the files come last, so that an invalid template is never written.
    if (ReadEntityTemplates(templates) || templates.Read(json) || templates.Check() || !path ||
        Files::Write(*path, json) || Files::Write(*display, DisplayJson()))
        return {};
    return path->string();
}

} // namespace warren
