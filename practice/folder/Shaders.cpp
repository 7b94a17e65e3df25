/*
 * Copies the shaders as they lie and returns their paths.
 */
#include "practice/folder/Shaders.h"

ContentPaths WriteShaders(const std::filesystem::path& folder)
{
    return CopyContent(PRACTICE_FOLDER "/shaders", folder);
}
