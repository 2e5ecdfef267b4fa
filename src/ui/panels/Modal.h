#pragma once

#include "engine/Component.h"
#include "engine/Event.h"

#include <string_view>

namespace warren {

class Button;
class FormNavigation;
class Label;
class ModalDisplayer;

// A card that wants an answer before anything else goes on. Its template is a "modal", with what it doesn't need
// switched off.
class Modal : public Component {
public:
    Event<> onCloseButtonPressed;  // it leaves by itself then
    Event<> onActionButtonPressed; // it stays, so that it can wait for an answer or show an error

    bool forceAllowDimmerDismiss = false; // a touch beside it closes it even without a close button

    static const Record<Modal>& Settings();

    Label& HeaderText() const { return *_headerText; }
    Label& DescriptionText() const { return *_descriptionText; }
    Button& ActionButton() const { return *_actionButton; }
    FormNavigation& Form() const { return *_form; }
    ModalDisplayer* Displayer() const { return _displayer.Get(); } // null until it is shown

    // Without one, neither a key nor a touch beside it closes the modal.
    void SetCloseButtonEnabled(bool isEnabled);
    bool IsCloseButtonEnabled() const;

    // Replaces what the content area holds. A term that is empty leaves the text as it is.
    SceneObject& LoadContent(std::string_view templateName, std::string_view headerTerm = {},
                             std::string_view actionButtonTerm = {});

    void Close();

    void OnCreate() override;
    void OnStart() override;

private:
    friend class ModalDisplayer;

    Label* _headerText = nullptr;
    Label* _descriptionText = nullptr;
    Button* _closeButton = nullptr;
    Button* _actionButton = nullptr;
    FormNavigation* _form = nullptr;
    Ref<ModalDisplayer> _displayer;
};

} // namespace warren
