/*
 * Reads the table of phrases once, on construction, and finds the picture whose phrase a text
 * begins with. A set of first letters turns most texts away before the phrases are compared.
 */
#include "UILogic/chat/ImagePhraseConfig.h"

#include "gui/draw/GUIRenderManager.h"
#include "gui/layout/UILoader.h"
#include "Lib_Base/Inc/XMLBase.h"

#include <algorithm>

ImagePhraseConfig::ImagePhraseConfig()
{
    XMLBase table;
    table.Load("./UI/Base/ImagePhrase.xml");
    for (XMLRow row : table.GetRows("Image"))
    {
        std::u16string text;
        std::string name;
        row.Read("string", text);
        row.Read("template", name);
        const UITemplate* look = UILoader::Instance().FindTemplate(name);
        // An empty phrase has no first letter and would match whatever text is asked for.
        if (look && !text.empty())
        {
            Beginnings.set(text.front());
            Phrases.push_back({text,
                               {.Length = text.size(),
                                .Texture = &UI::GUIRenderManager::Instance().LoadTexture(look->Texture),
                                .Source = look->GetSource()}});
        }
    }
}

UI::TextPicture ImagePhraseConfig::Find(std::u16string_view text) const
{
    // The set has a bit for each of the 65536 values of a char16_t, so no letter lies outside it.
    if (text.empty() || !Beginnings[text.front()])
    {
        return {};
    }
    const auto found = std::ranges::find_if(Phrases, [=](const Phrase& each) { return text.starts_with(each.Text); });
    return found == Phrases.end() ? UI::TextPicture() : found->Picture;
}
