#pragma once

namespace warren {

class Modal;

// The place on top of a modal, where whoever has won dances.
namespace WinnersStage {

// In the look of the player's own rabbit.
void ShowRabbit(const Modal& modal);

} // namespace WinnersStage

} // namespace warren
