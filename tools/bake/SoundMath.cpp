/*
 * Converts times into sample positions, and computes powers, logarithms and sines with series and
 * a table.
 */
#include "SoundMath.h"

#include "engine/StableMath.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <vector>

namespace warren {

size_t SampleAt(double seconds) {
    return static_cast<size_t>(std::lround(std::max(0., seconds) * SampleRate));
}

// Splits the power into a whole part, which ldexp applies as an exponent, and a rest from 0 to 1
// for the series of e^x. For -0.25 these are -1 and 0.75, hence 2^0.75 / 2.
double Exp2(double power) {
    const double whole = std::floor(power);
    const double rest = (power - whole) * std::numbers::ln2;
    double term = 1;
    double sum = 1;
    for (int i = 1; i < 14; ++i)
        sum += term *= rest / i;
    return std::ldexp(sum, static_cast<int>(whole));
}

// frexp leaves a fraction from 0.5 to 1, so x stays between -1/3 and 0 and the series converges
// quickly. 8 is 0.5 * 2^4, which gives 4 - 1 = 3. The value must be positive.
double Log2(double value) {
    int exponent = 0;
    const double fraction = std::frexp(value, &exponent);
    const double x = (fraction - 1) / (fraction + 1);
    double power = x;
    double sum = 0;
    for (int i = 1; i < 40; i += 2, power *= x * x)
        sum += power / i;
    return exponent + 2 * sum / std::numbers::ln2;
}

double Sine(double phase) {
    constexpr size_t Size = 4096;
    static const std::vector<double> Table = [] {
        // The additional entry is the right neighbour for phases in the last interval.
        std::vector<double> table(Size + 1);
        for (size_t i = 0; i <= Size; ++i)
            table[i] = StableMath::Sin(2 * std::numbers::pi * static_cast<double>(i) / Size);
        return table;
    }();
    const double place = phase * Size;
    const auto index = static_cast<size_t>(place);
    return Table[index] + (Table[index + 1] - Table[index]) * (place - static_cast<double>(index));
}

} // namespace warren
