#include "Show/asset/FileBufferCache.h"
#include "tests/GameFolder.h"

#include <gtest/gtest.h>
#include <thread>

TEST(FileBufferCacheTest, ReadsEachFileOnceForAllThreads)
{
    GameFolder folder;
    FileBufferCache& cache = FileBufferCache::Instance();
    EXPECT_FALSE(cache.Preload("Mesh/A.msh"));
    EXPECT_FALSE(cache.Preload("Mesh/"));
    folder.Write("Mesh/A.msh", std::string(100000, 'a'));

    FileBuffer seen[4];
    {
        std::vector<std::jthread> threads;
        for (FileBuffer& buffer : seen)
        {
            threads.emplace_back([&] { buffer = cache.Preload("Mesh/A.msh"); });
        }
    }
    ASSERT_TRUE(seen[0]);
    EXPECT_EQ(seen[0]->size(), 100000u);
    EXPECT_EQ(seen[0]->back(), std::byte('a'));
    folder.Write("Mesh/A.msh", "");
    for (const FileBuffer& buffer : seen)
    {
        EXPECT_EQ(buffer, cache.Preload("Mesh/A.msh"));
    }
}
