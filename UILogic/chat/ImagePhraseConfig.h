#pragma once

#include "gui/text/TextLayout.h"
#include "Lib_Base/Inc/Singleton.h"

#include <bitset>

// Short texts that lines of the chat and of the game show as pictures.
class ImagePhraseConfig final : public Singleton<ImagePhraseConfig>
{
public:
    ImagePhraseConfig();

    // Of the phrase that the text begins with. Where several do, the first one in the file counts.
    UI::TextPicture Find(std::u16string_view text) const;

private:
    struct Phrase
    {
        std::u16string Text;
        UI::TextPicture Picture;
    };
    std::vector<Phrase> Phrases;
    std::bitset<0x10000> Beginnings; // hardly any letter of a line is one
};
