#include "practice/Shaders.h"

void WriteShaders(const std::filesystem::path& folder)
{
    using std::filesystem::copy_options;
    std::filesystem::copy(PRACTICE_FOLDER "/shaders", folder,
                          copy_options::recursive | copy_options::overwrite_existing);
}
