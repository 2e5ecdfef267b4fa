#pragma once

#include "backend/records/User.h"

namespace warren {

class Label;

// Players with a role of their own have a colour, and a badge beside their names. Those without an account are grey.
namespace UserExtensions {

// The name as it is written in rich texts.
std::string ToRichText(const UserInfo& user);

void ShowUsername(Label& label, const UserInfo& user);

// For {USERNAME} in the label's term.
void SetUsernameParam(Label& label, const UserInfo& user);

} // namespace UserExtensions
} // namespace warren
