/*
 * Sets up the celebration and records the presses of both buttons under the name of the modal's
 * object. Creating a level is left to the listeners of onCreateLevelPressed.
 */
#include "app/modals/win/KingdomCompleteModal.h"

#include "app/modals/win/WinnersStage.h"
#include "backend/records/UserAppSession.h"
#include "shell/App.h"
#include "shell/BuilderNavigator.h"
#include "ui/Button.h"
#include "ui/Child.h"

namespace warren {

void KingdomCompleteModal::OnCreate() {
    Modal::OnCreate();
    WinnersStage::ShowRabbit(*this);
    const auto record = [this](std::string_view event) {
        UserAppSession::AddButtonPressEvent(event, {{"location", Owner().name}});
    };
    onActionButtonPressed.AddForever([record] { record("PLAY_COMMUNITY"); });
    auto& create = Child<Button>(*this, "create");
    // The button is offered only if the app has a builder.
    create.Owner().SetActive(AppOf(*this).Builder() != nullptr);
    create.onClick.AddForever([this, record] {
        record("CREATE_LEVEL");
        onCreateLevelPressed.Raise();
    });
}

} // namespace warren
