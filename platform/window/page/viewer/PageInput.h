#pragma once

#include "platform/window/page/viewer/PageFont.h"

// The line that the player writes in a page.
class PageInput final : public litehtml::html_tag
{
public:
    PageInput(const std::shared_ptr<litehtml::document>& document, PageCanvas& canvas)
        : html_tag(document), Canvas(canvas)
    {
    }

    const std::string& GetValue() const { return Value; }
    void SetValue(std::string value);
    void SetFocus(bool hasFocus) { HasFocus = hasFocus; }
    const litehtml::position& GetPlace() const { return Place; } // where it was drawn

    void Type(std::string_view text);
    // SDL's code. False for a key that writes nothing.
    bool Press(int32_t key);

private:
    void parse_attributes() override;
    void draw(litehtml::uint_ptr canvas, int x, int y, const litehtml::position* clip) override;

    size_t GetNext(size_t place) const;
    size_t GetPrevious(size_t place) const;

    PageCanvas& Canvas;
    std::string Value;
    size_t Caret = 0; // in bytes
    size_t MostLetters = 1000;
    bool HasFocus = false;
    litehtml::position Place;
};
