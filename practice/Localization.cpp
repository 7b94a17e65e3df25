#include "practice/Localization.h"

#include "practice/Content.h"

void WriteLocalization(const std::filesystem::path& folder)
{
    CopyContent(PRACTICE_FOLDER "/localization", folder / "Localization/zh_cn");
    CopyContent(PRACTICE_SKIN, folder);
}
