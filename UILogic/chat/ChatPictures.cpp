/*
 * Looks for a face first; a phrase picture is sought only when the face found has a length of
 * zero.
 */
#include "UILogic/chat/ChatPictures.h"

#include "UILogic/chat/CEmotionManager.h"
#include "UILogic/chat/ImagePhraseConfig.h"

UI::TextPicture FindChatPicture(std::u16string_view text)
{
    if (!CEmotionManager::Exists())
    {
        return {};
    }
    const UI::TextPicture face = CEmotionManager::Instance().FindFace(text);
    return face.Length != 0 ? face : ImagePhraseConfig::Instance().Find(text);
}
