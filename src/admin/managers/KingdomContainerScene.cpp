#include "admin/managers/KingdomContainerScene.h"

namespace warren {

void KingdomContainerScene::Reload(const std::function<void()>& then) {
    Request<Kingdom>(ClientOf(Kingdom()).Get(KingdomId), [this, then](const Kingdom& kingdom) {
        _kingdom = kingdom;
        ShowAgain();
        then();
    });
}

} // namespace warren
