/*
 * Copies whole folders of finished content to the given place, from paths fixed at build time.
 */
#include "practice/Scenes.h"

#include "practice/Content.h"

void WriteScenes(const std::filesystem::path& folder)
{
    CopyContent(PRACTICE_ART, folder);
    CopyContent(PRACTICE_FOLDER "/content", folder);
}

void WriteServed(const std::filesystem::path& folder)
{
    CopyContent(PRACTICE_SERVED, folder);
}
