#pragma once

#include "builder/editors/ObjectEditor.h"
#include "builder/tools/BuilderTool.h"

#include <map>
#include <optional>

namespace warren {

// Sets what an object is linked to. A click on a cell links the object there, or unlinks it. If there are several
// objects, the player chooses from `Choices`.
class LinkedObjectsEditor final : public BuilderTool, public ObjectEditor {
public:
    using ObjectEditor::ObjectEditor;

    bool IsEditing() const { return _isEditing && Object(); }
    void EndEditing() { _isEditing = false; }

    std::map<Coordinate, std::vector<std::string>> LinkableObjectIdsByCoordinate() const;

    // One of several objects on the clicked cell.
    struct Choice {
        std::string objectId;
        std::string entityName;
        bool isLinked = false;
    };
    std::optional<Coordinate> ChoiceCell() const { return _choiceCell; }
    std::vector<Choice> Choices() const;

    void ToggleLink(std::string_view otherObjectId);

    bool WantsDrag(const BuilderPointer&) const override { return false; }
    void Click(const BuilderPointer& pointer) override;
    void Cancel() override { _choiceCell.reset(); }
    void Draw(BuilderMarks& marks) const override;

private:
    bool _isEditing = true;
    std::optional<Coordinate> _choiceCell;
};

} // namespace warren
