#include "practice/Localization.h"

#include "practice/Content.h"

void WriteLocalization(const std::filesystem::path& folder)
{
    std::filesystem::remove_all(folder / "Localization/zh_cn/UI/XML"); // a layout left there would hide a built-in one
    CopyContent(PRACTICE_FOLDER "/localization", folder / "Localization/zh_cn");
    CopyContent(PRACTICE_SKIN, folder);
}
