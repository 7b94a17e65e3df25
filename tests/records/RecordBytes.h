#pragma once

#include "core/message/NetMessage.h"

#include <gtest/gtest.h>

// Bytes of a record behind its header, written by hand: hexadecimal, with a blank after each field. 41:40 is a text
// with one letter in a field of 40 bytes, and -3 stands for three bytes that nobody reads.
std::vector<std::byte> ParseBytes(const std::string& text, std::byte unread);

// Whether a record is written as these bytes, and read from them with each field where it belongs. Give every field a
// value of its own: then the wrong order shows.
template <typename Kind>
void ExpectBytes(const std::string& bytes, const Kind& record)
{
    SCOPED_TRACE(Kind::Identifier);
    const std::vector<std::byte> written = ParseBytes(bytes, std::byte());
    EXPECT_EQ(WriteFields(record), written);

    ByteWriter received;
    received.Write(uint16_t());
    received.Write(Kind::Identifier);
    received.WriteBytes(ParseBytes(bytes, std::byte(0xFF)));
    const NetMessage message(received.GetData());
    const Kind* read = message.As<Kind>();
    ASSERT_TRUE(read);
    EXPECT_EQ(WriteFields(*read), written);
}
