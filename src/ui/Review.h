#pragma once

#include <string>
#include <vector>

namespace warren {

class Canvas;
class SceneObject;

// For those who look at screens, and for the test that looks at all of them: a template is shown full, and what a
// player would stumble over is listed.
namespace Review {

// Slides in what waits beside the screen, and puts example words and rows where the game's own will stand.
void Fill(SceneObject& page);

// Texts that have no room, controls and texts that lie over each other or stick out of their card or the screen, and
// lists that keys can't scroll.
// One line each, empty when all is well. What lies over everything else on purpose is `isFree` in its template.
std::vector<std::string> FindFlaws(Canvas& canvas);

} // namespace Review

} // namespace warren
