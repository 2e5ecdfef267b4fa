#pragma once

#include "backend/records/User.h"

namespace warren {

class Label;
class LevelEntity;
class LevelMessages;

// Shows the names of players. Those with a role have a colour and a badge, and guests are grey.
namespace UserExtensions {

// The player's name as plain text.
std::string ToText(const UserInfo& user);

// The player's name as rich text, with its colour and badge.
std::string ToRichTextUsername(const UserInfo& user);

void ShowUsername(Label& label, const UserInfo& user);

// Shows the name over the player's rabbit while it is in the level. Does nothing if the name is empty.
void ShowUsername(LevelMessages& messages, const LevelEntity& rabbit, const UserInfo& user);

// Replaces {USERNAME} in the label's term.
void SetUsernameParam(Label& label, const UserInfo& user);

} // namespace UserExtensions
} // namespace warren
