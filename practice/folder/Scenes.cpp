/*
 * Copies the scenes' sources, the later over the earlier where paths meet, and separately the
 * served Mod folder.
 */
#include "practice/folder/Scenes.h"

ContentPaths WriteScenes(const std::filesystem::path& folder)
{
    ContentPaths content = CopyContent(PRACTICE_ART, folder);
    content.merge(CopyContent(PRACTICE_FOLDER "/content", folder));
    return content;
}

void WriteServed(const std::filesystem::path& folder)
{
    CopyContent(PRACTICE_SERVED "/Mod", folder / "Mod");
}
