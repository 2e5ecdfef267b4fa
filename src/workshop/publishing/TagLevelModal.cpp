/*
 * Builds one toggle per tag and, when the action button is pressed, raises onPublishPressed with
 * the chosen tag or shows an error if none is on.
 */
#include "workshop/publishing/TagLevelModal.h"

#include "shell/Toast.h"
#include "ui/Button.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/Toggle.h"
#include "ui/keys/FormNavigation.h"
#include "ui/panels/ModalDisplayer.h"

#include <array>

namespace warren {

namespace {

// The order matters: OnPublishPressed uses a toggle's position as an index into this array.
const std::array<Tag, 5> Tags = {{{"puzzle"}, {"action"}, {"explore"}, {"pretty"}, {"tricky"}}};

} // namespace

void TagLevelModal::OnCreate() {
    Modal::OnCreate();
    SceneObject& list = Child<Element>(*this, "tags").Owner();
    _tags = &Child<ToggleGroup>(*this, "tags");
    for (const Tag& tag : Tags) {
        auto& cell = GetComponent<Element>()->GetCanvas()->Make("tag_cell", &list);
        Child<Label>(*cell.GetComponent<Element>(), "name").SetTerm(tag.Term());
        Child<Label>(*cell.GetComponent<Element>(), "about").SetTerm(tag.DescriptionTerm());
        cell.GetComponent<Toggle>()->SetGroup(_tags);
    }
    // Needs the loop above, because front() requires at least one toggle.
    Form().defaultSelection = _tags->Toggles().front();
    onActionButtonPressed.AddForever([this] { OnPublishPressed(); });
}

void TagLevelModal::OnPublishPressed() {
    // Toggles must be in the order in which OnCreate made them: if the second is on, i is 1 and
    // the tag is "action".
    const auto& cells = _tags->Toggles();
    for (size_t i = 0; i < cells.size(); ++i) {
        if (cells[i]->IsOn())
            return onPublishPressed.Raise(Tags[i]);
    }
    Toast::DisplayError("Errors/SELECT_A_TAG");
}

} // namespace warren
