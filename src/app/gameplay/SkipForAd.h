#pragma once

namespace warren {

class Modal;
class ZBPGameplayScene;

namespace SkipForAd {

// Adds a button to the modal that skips the level after a video. Adds nothing if no video is ready.
void Offer(Modal& hintOffer, ZBPGameplayScene& scene);

} // namespace SkipForAd

} // namespace warren
