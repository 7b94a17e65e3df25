#include "practice/art/effects/Drawing.h"

vec4 Fill(float depth, std::initializer_list<Layer> layers)
{
    vec4 seen(layers.begin()->Colour, 0);
    for (const Layer& layer : layers)
    {
        if (depth > layer.Depth)
        {
            seen = vec4(layer.Colour, layer.Alpha);
        }
    }
    return seen;
}

// A line of light on a soft ground of its own, so that it shows on bright stone and on grass.
vec4 Draw(float distance, float width)
{
    if (distance < width)
    {
        return vec4(glm::mix(Ivory, Gold, glm::smoothstep(0.4f, 1.0f, distance / width)), 1);
    }
    float near = std::max(1 - (distance - width) / (width * 3.2f), 0.0f);
    return vec4(Amber, 0.62f * near * near);
}

float ToLine(const vec2& place, const vec2& from, const vec2& to)
{
    vec2 way = to - from;
    return glm::distance(place, from + way * glm::clamp(glm::dot(place - from, way) / glm::dot(way, way), 0.0f, 1.0f));
}
