/*
 * Keeps the stream in blocks that the popped messages share. GetRoom() changes or rewinds the
 * block, and Pop() only moves Start along it.
 */
#include "core/message/RecordFramer.h"

namespace
{
constexpr size_t LargestRecord = 0xFFFF;
constexpr size_t BlockSize = 2 * (LargestRecord + 1);
}

std::span<std::byte> RecordFramer::GetRoom()
{
    // Messages still point into a shared block, so its bytes must not be overwritten.
    bool reusable = Block && !Block->IsShared();
    // Start may reach 65537: with a rest of 65534 bytes, one of the 131072 is still free.
    bool nextMayNotFit = !Block || Start + LargestRecord > BlockSize;
    if (nextMayNotFit || (reusable && GetRest() == 0))
    {
        Ref<NetBlock> next = reusable ? Block : Ref(new NetBlock(BlockSize));
        if (GetRest() != 0)
        {
            std::memmove(next->GetBytes().data(), &Block->GetBytes()[Start], GetRest());
        }
        // Before Start is reset, because GetRest() counts from it.
        End = GetRest();
        Start = 0;
        Block = std::move(next);
    }
    return Block->GetBytes().subspan(End);
}

std::optional<NetMessage> RecordFramer::Pop()
{
    if (GetRest() < NetMessage::HeaderSize)
    {
        return {};
    }
    size_t size = NextSize();
    if (size < NetMessage::HeaderSize || size > GetRest())
    {
        return {};
    }
    std::span<const std::byte> record = Block->GetBytes().subspan(Start, size);
    Start += size;
    return std::optional<NetMessage>(std::in_place, Block, record);
}

uint16_t RecordFramer::NextSize() const
{
    return ByteReader(Block->GetBytes(), Start).Read<uint16_t>();
}
