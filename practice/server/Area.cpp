/*
 * Passes the answers of an area on to PracticeField, which its header only declares.
 */
#include "practice/server/Area.h"

#include "practice/server/Field.h"

void PracticeArea::Answer(uint16_t identifier, std::function<void(const NetMessage&)> answer)
{
    Field.On(identifier, std::move(answer));
}
