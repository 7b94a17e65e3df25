#include "UILogic/chat/ChatPictures.h"

UI::TextPicture FindChatPicture(std::u16string_view)
{
    return {};
}
