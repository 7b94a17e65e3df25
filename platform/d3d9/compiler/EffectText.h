#pragma once

#include <optional>
#include <string>
#include <string_view>

// Shader files for Direct3D 9 are mostly effect files. This gives such a text, without macros, as the compiler reads
// it: without techniques, textures and sampler states, which are nothing to a shader, and with what the compiler does
// not know written in other words. Lines keep their numbers. EffectPreamble has to stand in front of all of them.
std::string TranslateEffects(std::string_view text);
extern const std::string EffectPreamble;

// The text with one of its functions of that name, counted from 0; the others get another name. Nothing when it has not
// so many, but a text without any is left as it is.
std::optional<std::string> ChooseFunction(std::string_view text, std::string_view name, size_t number);
