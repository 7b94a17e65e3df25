/*
 * Checks that FindFaults refuses a text without its closing zero, and one that is longer than its
 * limit.
 */
#include "practice/server/RequestKinds.h"
#include "records/ConsortiaRecords.h"
#include "records/PetRecords.h"
#include "records/StallRecords.h"
#include "records/ThingUseRecords.h"

#include <gtest/gtest.h>

// The request, but for its last byte.
static bool IsRefused(std::vector<std::byte> request, char last = 0)
{
    // These records end with their text, so this byte belongs to its closing zero: 0 leaves it
    // whole, and 'x' spoils it.
    request.back() = std::byte(last);
    return !FindFaults(NetMessage(request), {}).empty();
}

TEST(RequestInspection, WantsTextsThatEnd)
{
    for (const std::vector<std::byte>& request :
         {WriteRecord(RenamePetRequest{1, u"Fox"}), WriteRecord(RenameStallRequest{u"Herbs"}),
          WriteRecord(BoxText{"Open"})})
    {
        SCOPED_TRACE(NetMessage(request).GetIdentifier());
        EXPECT_FALSE(IsRefused(request));
        EXPECT_TRUE(IsRefused(request, 'x'));
    }
    const auto write = [](size_t units)
    { return WriteRecord(WriteWordsRequest{{.Text = std::u16string(units, u'x')}}); };
    // The limit itself is still allowed.
    EXPECT_FALSE(IsRefused(write(ConsortiaWords::MostText)));
    EXPECT_TRUE(IsRefused(write(ConsortiaWords::MostText + 1)));
}
