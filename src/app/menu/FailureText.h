#pragma once

namespace warren {

class PulloutPage;
struct RequestFailureInfo;

// What went wrong, for a moment, on the page whose request it was.
namespace FailureText {

void Display(const PulloutPage& page, const RequestFailureInfo& failure);

} // namespace FailureText

} // namespace warren
