#pragma once

#include "backend/records/UserQuest.h"

#include <string>

namespace warren {

class Component;
class Label;
struct Sprite;

// Texts and pictures of quests.
namespace QuestTexts {

void ConfigureQuest(Label& label, const UserQuest& quest);
void ConfigureReward(Label& label, const UserQuest::Reward& reward);

// The name of the picture for the reward's theme, such as "ground_forest".
std::string GetThemeIconName(const UserQuest::Reward& reward);

// The quest's picture, or null. `part` can be any component of the interface.
const Sprite* ToSprite(const Component& part, const UserQuest& quest);

float ProgressOf(const UserQuest& quest);

// The progress as text, such as "40/50". Empty for a quest about time, which is either done or not.
std::string ProgressText(const UserQuest& quest);

} // namespace QuestTexts

} // namespace warren
