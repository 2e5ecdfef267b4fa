#pragma once

namespace warren {

// Where the game is seen and touched.
struct Screen {
    int width = 1280; // in pixels
    int height = 720;
    float pixelsPerPoint = 1; // a dense screen has several to a point, in which a mouse is measured
    float dotsPerInch = 96;
};

} // namespace warren
