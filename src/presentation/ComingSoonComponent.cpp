#include "presentation/ComingSoonComponent.h"

#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/messages/LevelMessages.h"
#include "simulation/entities/LevelEntity.h"

namespace warren {

// "Coming Soon!" is a term, so the message is translated.
void ComingSoonComponent::Animate(float) {
    auto* messages = view->level->GetComponent<LevelMessages>();
    if (messages && Entity().environment && !messages->FindPermanentMessageDisplay(Entity()))
        messages->DisplayPermanentMessage(Entity(), "Coming Soon!", true);
}

} // namespace warren
