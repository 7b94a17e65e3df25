#include "core/message/MessageRecord.h"

#include "core/message/RecordSizes.h"
#include "Lib_Base/Inc/Log.h"

MessageRecord::MessageRecord(uint16_t identifier) : Identifier(identifier)
{
    Write<uint16_t>(0); // the size, known at the end
    Write(identifier);
}

std::span<const std::byte> MessageRecord::Finish()
{
    auto known = std::ranges::find(RecordSizes, Identifier, &RecordSize::Identifier);
    ASSERT(known != std::end(RecordSizes));
    if (known != std::end(RecordSizes))
    {
        ASSERT(known->Grows || GetSize() <= known->Size);
        WriteZeros(known->Size - std::min<size_t>(GetSize(), known->Size));
    }
    Overwrite(0, uint16_t(GetSize()));
    return GetData();
}
