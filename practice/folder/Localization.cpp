/*
 * Copies the language folder and the skin, and returns the paths of both together.
 */
#include "practice/folder/Localization.h"

ContentPaths WriteLocalization(const std::filesystem::path& folder)
{
    ContentPaths content = CopyContent(PRACTICE_FOLDER "/localization", folder / "Localization/zh_cn");
    content.merge(CopyContent(PRACTICE_SKIN, folder));
    return content;
}
