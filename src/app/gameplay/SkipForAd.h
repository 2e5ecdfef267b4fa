#pragma once

namespace warren {

class Modal;
class ZBPGameplayScene;

namespace SkipForAd {

// Whoever is offered a hint may skip the level instead, for watching a video. Where there is none, nothing is added.
void Offer(Modal& hintOffer, ZBPGameplayScene& scene);

} // namespace SkipForAd

} // namespace warren
