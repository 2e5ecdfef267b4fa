#pragma once

#include <functional>
#include <string>
#include <vector>

namespace warren {

class Canvas;

// Asks to which of the places something shall go, over everything else. A touch beside the question leaves it where it
// is.
void AskForPosition(Canvas& canvas, const std::string& question, std::vector<std::string> places, size_t now,
                    std::function<void(size_t)> onChoose);

} // namespace warren
