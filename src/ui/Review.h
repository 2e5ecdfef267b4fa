#pragma once

#include <string>
#include <vector>

namespace warren {

class Canvas;
class SceneObject;

// Fills templates with example content, and finds flaws in their layout. Used by the gallery tool and by ReviewTest.
namespace Review {

// Shows panels that start outside the screen, and fills in example texts and rows, which the game would only set while
// it runs.
void Fill(SceneObject& page);

// Returns one line for each flaw: texts that don't fit, controls and texts that overlap or leave their card or the
// screen, and lists that keys can't scroll. Elements that are `isFree` may leave their card.
std::vector<std::string> FindFlaws(Canvas& canvas);

} // namespace Review

} // namespace warren
