#pragma once

#include "builder/editors/LinkedObjectsEditor.h"
#include "builder/editors/PositionalMovementEditor.h"
#include "engine/Component.h"
#include "engine/Event.h"
#include "workshop/editing/EditingContext.h"

#include <optional>
#include <string>
#include <vector>

namespace warren {

class ChoiceBar;
class Element;
struct Choice;

// Edits what the player sets by pointing at the level: an object's links or its path. Activates the tool for that,
// shows an instruction, and opens cards in the level if there is more to choose.
//
// Made from the template "pointing_editor".
class PointingEditor final : public Component {
public:
    Event<> onBegin;
    Event<> onEnd;

    void Use(const EditingContext& context) { _context = context; }

    void EditLinks(const std::string& objectId);
    void EditPath(const std::string& objectId);
    bool IsEditing() const { return _links || _path; }
    void EndEditing();

    ChoiceBar& Cards() const { return *_bar; }
    Element& Guide() const { return *_guide; } // shows the instruction

    void OnCreate() override;
    void Update() override;

private:
    BuilderTool& Tool();
    void Begin(std::string_view term);
    void ShowChoices();
    void Choose(int index);

    EditingContext _context;
    std::optional<LinkedObjectsEditor> _links;
    std::optional<PositionalMovementEditor> _path;
    Element* _guide = nullptr;
    SceneObject* _choices = nullptr; // the panel with the cards, in the level
    ChoiceBar* _bar = nullptr;
};

} // namespace warren
