#include "practice/server/Area.h"

#include "core/message/RecordSizes.h"
#include "practice/server/Field.h"

void PracticeArea::On(uint16_t identifier, std::function<void(const NetMessage&)> answer)
{
    const size_t least = std::ranges::find(RecordSizes, identifier, &RecordSize::Identifier)->Size;
    Field.On(identifier,
             [least, answer = std::move(answer)](const NetMessage& request)
             {
                 if (request.GetData().size() >= least)
                 {
                     answer(request);
                 }
             });
}

void PracticeArea::Answer(uint16_t identifier, std::function<void(const NetMessage&)> answer)
{
    Field.On(identifier, std::move(answer));
}
