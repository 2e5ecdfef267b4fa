#pragma once

#include "engine/Component.h"
#include "engine/Event.h"

#include <string_view>

namespace warren {

class Button;
class FormNavigation;
class Label;
class ModalDisplayer;

// A dialog that must be closed before the player can do anything else. Its template is derived from "modal", and
// disables the parts that it doesn't need.
class Modal : public Component {
public:
    Event<> onCloseButtonPressed;  // the modal closes by itself afterwards
    Event<> onActionButtonPressed; // the modal stays open, so that it can wait for a response or show an error

    bool forceAllowDimmerDismiss = false; // whether a touch beside the modal closes it even without a close button

    static const Record<Modal>& Settings();

    Label& HeaderText() const { return *_headerText; }
    Label& DescriptionText() const { return *_descriptionText; }
    Button& ActionButton() const { return *_actionButton; }
    FormNavigation& Form() const { return *_form; }
    ModalDisplayer* Displayer() const { return _displayer.Get(); } // null until it is displayed

    // Without a close button, neither keys nor touches beside the modal close it.
    void SetCloseButtonEnabled(bool isEnabled);
    bool IsCloseButtonEnabled() const;

    // Replaces the content area. An empty term leaves the text unchanged.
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
