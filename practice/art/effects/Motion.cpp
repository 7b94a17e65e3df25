/*
 * Reads numbers from a row and turns them into values and places over time. A Curve keeps pairs of
 * time and value in one flat list and blends between neighbours; a Path joins three curves to a
 * fixed middle and makes a matrix of them.
 */
#include "practice/art/effects/Motion.h"

#include <algorithm>
#include <iterator>
#include <sstream>
#include <stdexcept>

std::vector<float> ReadNumbers(const XMLRow& row, const char* name, std::vector<float> otherwise)
{
    std::string text;
    if (!row.Read(name, text))
    {
        return otherwise;
    }
    std::replace(text.begin(), text.end(), ',', ' ');
    std::istringstream stream(text);
    std::vector<float> numbers{std::istream_iterator<float>(stream), {}};
    // Reading stops at the first thing that is no number. Only if that is the end of the text were
    // all of them read.
    if (!stream.eof() || numbers.empty())
    {
        throw std::runtime_error(row.GetPath() + "/" + name + ": " + text);
    }
    return numbers;
}

Curve::Curve(const XMLRow& row, const char* name, float otherwise) : Numbers(ReadNumbers(row, name, {otherwise}))
{
    if (Numbers.size() == 1)
    {
        // A lone 5 becomes the pair 0, 5, which At then gives for all times.
        Numbers.insert(Numbers.begin(), 0);
    }
}

float Curve::At(float seconds) const
{
    size_t next = 0;
    while (next < Numbers.size() && Numbers[next] <= seconds)
    {
        next += 2;
    }
    if (next == 0 || next >= Numbers.size())
    {
        return next == 0 ? Numbers[1] : Numbers.back();
    }
    const float from = Numbers[next - 2], to = Numbers[next];
    // With 0, 1, 2, 5 the value at 0.5 seconds is a quarter of the way from 1 to 5, so 2. The loop
    // leaves from <= seconds < to, so the divisor is above 0 even where two pairs share a time.
    return glm::mix(Numbers[next - 1], Numbers[next + 1], (seconds - from) / (to - from));
}

Path::Path(const XMLRow& row)
    : Middle(ReadNumbers(row, "At", {0, 0, 0})), Rise(row, "Rise", 0), Radius(row, "Radius", 0), Turn(row, "Turn", 0)
{
}

glm::mat4 Path::At(float seconds, float turn, float delay) const
{
    const glm::vec3 middle(Middle.at(0), Middle.at(1) + Rise.At(seconds - delay), Middle.at(2));
    const glm::mat4 place = glm::translate(glm::mat4(1), middle);
    return glm::translate(glm::rotate(place, glm::radians(Turn.At(seconds) + turn), AxisY),
                          AxisZ * Radius.At(seconds - delay));
}
