#pragma once

#include "backend/records/UserQuest.h"

namespace warren {

class Label;
struct Sprite;
class SpriteCache;

// How a quest is told.
namespace QuestTexts {

void ConfigureQuest(Label& label, const UserQuest& quest);
void ConfigureReward(Label& label, const UserQuest::Reward& reward);

// The backend's choice when it has one. Null for what has no picture.
const Sprite* FindIcon(const SpriteCache& sprites, const UserQuest& quest);

float ProgressOf(const UserQuest& quest);

} // namespace QuestTexts

} // namespace warren
