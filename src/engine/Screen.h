#pragma once

namespace warren {

// The size and resolution of the display area.
struct Screen {
    int width = 1280; // in pixels
    int height = 720;
    float pixelsPerPoint = 1; // mouse positions are in points; high-density displays have several pixels per point
    float dotsPerInch = 96;
};

} // namespace warren
