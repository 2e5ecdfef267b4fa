#include "presentation/ComingSoonComponent.h"

#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/messages/LevelMessages.h"
#include "simulation/entities/LevelEntity.h"

namespace warren {

// Shows the message in the player's language: "Coming Soon!" is a key in the translations.
void ComingSoonComponent::Animate(float) {
    auto* messages = view->level->GetComponent<LevelMessages>();
    if (messages && Entity().environment && !messages->FindPermanentMessageDisplay(Entity()))
        messages->DisplayPermanentMessage(Entity(), "Coming Soon!", true);
}

} // namespace warren
