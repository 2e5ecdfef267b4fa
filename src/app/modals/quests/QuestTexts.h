#pragma once

#include "backend/records/UserQuest.h"

#include <string>

namespace warren {

class Label;

// How a quest is told.
namespace QuestTexts {

void ConfigureQuest(Label& label, const UserQuest& quest);
void ConfigureReward(Label& label, const UserQuest::Reward& reward);

// The backend's choice when it has one.
std::string PictureName(const UserQuest& quest);

float ProgressOf(const UserQuest& quest);

// "40/50". Empty for what is done at once or not at all.
std::string ProgressText(const UserQuest& quest);

} // namespace QuestTexts

} // namespace warren
