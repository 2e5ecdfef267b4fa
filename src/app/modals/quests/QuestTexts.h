#pragma once

#include "backend/records/UserQuest.h"

#include <string>

namespace warren {

class Component;
class Label;
struct Sprite;

// How a quest is told.
namespace QuestTexts {

void ConfigureQuest(Label& label, const UserQuest& quest);
void ConfigureReward(Label& label, const UserQuest::Reward& reward);

// The card that shows a theme: "ground_forest".
std::string GetThemeIconName(const UserQuest::Reward& reward);

// The quest's picture, for a component of the interface. Null when there is none.
const Sprite* ToSprite(const Component& part, const UserQuest& quest);

float ProgressOf(const UserQuest& quest);

// "40/50". Empty for what is done at once or not at all.
std::string ProgressText(const UserQuest& quest);

} // namespace QuestTexts

} // namespace warren
