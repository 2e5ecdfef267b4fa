#pragma once

namespace warren {

class Modal;

// The stage on top of a modal, where the winner's rabbit dances.
namespace WinnersStage {

// Shows the player's own rabbit.
void ShowRabbit(const Modal& modal);

} // namespace WinnersStage

} // namespace warren
