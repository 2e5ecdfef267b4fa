#include "engine/StableMath.h"

#include <cstddef>

namespace warren::StableMath {

namespace {

constexpr double Pi = 0x1.921fb54442d18p+1;
constexpr double HalfPi = 0x1.921fb54442d18p+0;
constexpr double TwoOverPi = 0x1.45f306dc9c883p-1;

// Half of pi in two parts. The first has 33 bits, so that its product with a quadrant number is exact.
constexpr double HalfPiHigh = 0x1.921fb544p+0;
constexpr double HalfPiLow = 0x1.0b4611a626331p-34;

constexpr double LargestAngle = 1e6;

template<size_t Count> constexpr double Polynomial(const double (&coefficients)[Count], double x) {
    double sum = coefficients[Count - 1];
    for (size_t i = Count - 1; i-- > 0;)
        sum = sum * x + coefficients[i];
    return sum;
}

// Taylor series for angles up to 45 degrees on either side of 0. The first omitted term is below 1e-17.
double SinNearZero(double x) {
    constexpr double Coefficients[] = {
        -1.0 / 6,
        1.0 / 120,
        -1.0 / 5040,
        1.0 / 362880,
        -1.0 / 39916800.0,
        1.0 / 6227020800.0,
        -1.0 / 1307674368000.0,
        1.0 / 355687428096000.0,
    };
    const double square = x * x;
    return x + x * square * Polynomial(Coefficients, square);
}

double CosNearZero(double x) {
    constexpr double Coefficients[] = {
        1.0 / 24,
        -1.0 / 720,
        1.0 / 40320,
        -1.0 / 3628800,
        1.0 / 479001600.0,
        -1.0 / 87178291200.0,
        1.0 / 20922789888000.0,
    };
    const double square = x * x;
    return 1 - (square * 0.5 - square * square * Polynomial(Coefficients, square));
}

// Expects x from 0 to 0.5. The polynomial approximates (asin(x) / x - 1) / x^2 as a function of x^2, with an error
// below 2e-17.
double AsinNearZero(double x) {
    constexpr double Coefficients[] = {
        0.16666666666666669,  0.07499999999998433,   0.04464285714635543,  0.030381944138531247, 0.02237217294214989,
        0.017352392720869973, 0.013971212973552933,  0.011479177415184906, 0.01032281435018578,  0.005457506718640358,
        0.01740087944269402,  -0.014851887071247204, 0.028757851367421566,
    };
    const double square = x * x;
    return x + x * square * Polynomial(Coefficients, square);
}

// The sine of `angle` plus `quarters` times 90 degrees.
double SinFrom(double angle, int quarters) {
    if (!(std::abs(angle) <= LargestAngle))
        angle = std::fmod(angle, 2 * Pi); // fmod is exact, so it gives the same result everywhere

    const double quadrant = RoundHalfToEven(angle * TwoOverPi);
    const double rest = (angle - quadrant * HalfPiHigh) - quadrant * HalfPiLow;
    switch ((ToInt(quadrant) + quarters) & 3) {
    case 0:
        return SinNearZero(rest);
    case 1:
        return CosNearZero(rest);
    case 2:
        return -SinNearZero(rest);
    default:
        return -CosNearZero(rest);
    }
}

} // namespace

double Sin(double angle) {
    return SinFrom(angle, 0);
}

double Cos(double angle) {
    return SinFrom(angle, 1);
}

double Acos(double cosine) {
    if (std::abs(cosine) <= 0.5)
        return cosine < 0 ? HalfPi + AsinNearZero(-cosine) : HalfPi - AsinNearZero(cosine);

    // The arc cosine is steep near -1 and 1. The half-angle formula moves the argument to the flat part.
    const double angle = 2 * AsinNearZero(std::sqrt((1 - std::abs(cosine)) * 0.5));
    return cosine < 0 ? Pi - angle : angle;
}

} // namespace warren::StableMath
