#pragma once

#include <functional>

namespace warren {

class PulloutMenuScene;

// Guests are asked once whether they want an account.
namespace CreateAccountOffer {

bool IsDue();

// Remembers that the player was asked. With the first button he comes to the page where accounts are made; `onCreate`
// runs before, `onCancel` when he would rather go on.
void Display(PulloutMenuScene& scene, std::function<void()> onCreate, std::function<void()> onCancel);

} // namespace CreateAccountOffer

} // namespace warren
