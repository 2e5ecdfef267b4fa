#pragma once

#include <functional>

namespace warren {

class ModalDisplayer;
class PulloutMenu;

// Guests are asked whether they want an account.
namespace CreateAccountOffer {

// Whether he is a guest who was never asked.
bool IsDue();

// Once, so whoever asks waits for a moment in which the player is after nothing else. `onCreate` opens the page where
// accounts are made.
void Display(ModalDisplayer& displayer, std::function<void()> onCreate, std::function<void()> onCancel = [] {});

// Before the form for reports: nobody could answer a guest.
void DisplayForBugReport(PulloutMenu& menu);

} // namespace CreateAccountOffer

} // namespace warren
