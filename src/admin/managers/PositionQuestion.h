#pragma once

#include <functional>
#include <string>
#include <vector>

namespace warren {

class Canvas;

// Lets the user choose one of `places`, over everything else. `now` is the current one. A touch beside the question
// cancels it.
void AskForPosition(Canvas& canvas, const std::string& question, std::vector<std::string> places, size_t now,
                    std::function<void(size_t)> onChoose);

} // namespace warren
