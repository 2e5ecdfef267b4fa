#pragma once

#include "backend/records/User.h"

namespace warren {

class Label;
class LevelEntity;
class LevelMessages;

// Players with a role of their own have a colour, and a badge beside their names. Those without an account are grey.
namespace UserExtensions {

// The name alone.
std::string ToText(const UserInfo& user);

// The name as it is written in rich texts.
std::string ToRichTextUsername(const UserInfo& user);

void ShowUsername(Label& label, const UserInfo& user);

// Over his rabbit, for as long as that is in the level. Nothing for somebody without a name.
void ShowUsername(LevelMessages& messages, const LevelEntity& rabbit, const UserInfo& user);

// For {USERNAME} in the label's term.
void SetUsernameParam(Label& label, const UserInfo& user);

} // namespace UserExtensions
} // namespace warren
