#pragma once

#include "core/message/MessageSubject.h"

// As if the server had sent the record.
template <typename Kind>
void TellGame(Kind record)
{
    MessageSubject::Instance().SetMessage(NetMessage(WriteRecord(std::move(record))));
}
