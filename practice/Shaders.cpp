/*
 * Copies the shaders as they are, without compiling or changing them.
 */
#include "practice/Shaders.h"

#include "practice/Content.h"

void WriteShaders(const std::filesystem::path& folder)
{
    CopyContent(PRACTICE_FOLDER "/shaders", folder);
}
