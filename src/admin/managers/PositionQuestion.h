#pragma once

#include <functional>
#include <string>
#include <vector>

namespace warren {

class Canvas;

// Asks the user to choose one of `places`. The question lies over everything else, and a touch beside it cancels. `now`
// is the index of the current place.
void AskForPosition(Canvas& canvas, const std::string& question, std::vector<std::string> places, size_t now,
                    std::function<void(size_t)> onChoose);

} // namespace warren
