/*
 * Holds a litehtml document, scrolls it and paints it on a PageCanvas, and is also the container
 * that litehtml asks for fonts, widths and drawing. Changes mostly just set IsChanged; the next
 * Paint() lays out and draws once for all of them, and returns false if there were none. Top is
 * the document's row at the upper edge of the canvas, and FollowsEnd keeps the view at the end
 * while content is added. Scripts and handlers are returned as text for the caller to run, not run
 * here.
 */
#include "platform/window/page/viewer/PageView.h"

#include "platform/Text.h"

#include <algorithm>
#include <utility>

namespace
{
// Of a page that says nothing else: black letters on white, and fields that one can see.
constexpr char BasicLook[] =
    "html,body,div,p,form{display:block} head,script,style,title{display:none} b{font-weight:bold} body{margin:0}"
    "input{display:inline-block;white-space:nowrap;width:150px;height:18px;padding:0 2px;border:1px solid #808080;"
    "background:#FFFFFF;color:#000000}";

const litehtml::web_color Paper(0xFF, 0xFF, 0xFF), ThumbColor(0x7F, 0xB3, 0xAA, 0xC0);

// Longer words may be broken, or they would leave the page.
constexpr size_t LongestWord = 16;

// Stands for a script tag in the tree and collects its source instead of showing it.
class Script final : public litehtml::html_tag
{
public:
    Script(const std::shared_ptr<litehtml::document>& document, std::vector<std::string>& scripts)
        : html_tag(document), Scripts(scripts)
    {
    }

private:
    bool appendChild(const litehtml::element::ptr& text) override
    {
        // The text is only read and doesn't become a child, so it is never laid out.
        text->get_text(Source);
        return true;
    }
    // Relies on litehtml coming here after the text has been added; Source is whole by then.
    void parse_attributes() override { Scripts.push_back(Source); }

    std::vector<std::string>& Scripts;
    std::string Source;
};

litehtml::element::ptr FindBelow(const litehtml::element::ptr& element, std::string_view id)
{
    // The element itself comes before its children, so of several with the same id the first in
    // the document is found.
    if (element && element->get_attr("id", "") == id)
    {
        return element;
    }
    for (size_t i = 0; element && i < element->get_children_count(); ++i)
    {
        if (auto found = FindBelow(element->get_child(int(i)), id))
        {
            return found;
        }
    }
    return nullptr;
}

// Of the element or the nearest one around it.
std::string FindHandler(litehtml::element::ptr element, const char* name)
{
    // A click on bold text inside a paragraph thus finds the paragraph's handler. Without one up
    // to the root, the result is empty.
    while (element && !element->get_attr(name))
    {
        element = element->parent();
    }
    return element ? element->get_attr(name) : "";
}
}

PageView::PageView(const char* font)
{
    FT_Init_FreeType(&FreeType);
    if (FT_New_Face(FreeType, font, 0, &Face) != 0)
    {
        exit(EXIT_FAILURE); // a page without letters helps nobody
    }
    Context.load_master_stylesheet(BasicLook);
}

std::vector<std::string> PageView::Load(const std::string& source)
{
    // Parsing calls create_element(), which lets the script tags fill Scripts. They are handed out
    // only when Document is set, so that they find its elements.
    Document = litehtml::document::createFromUTF8(source.c_str(), this, &Context);
    IsChanged = true;
    return std::exchange(Scripts, {});
}

void PageView::Resize(int width, int height)
{
    Canvas.Resize(width, height);
    if (Document)
    {
        // litehtml asks get_media_features() again in here, so the canvas must have its new size
        // before.
        Document->media_changed();
    }
    IsChanged = true;
}

PageView::Element PageView::Find(std::string_view id) const
{
    // An empty id must not be searched for: elements without an id give an empty text too, and the
    // first of them would match.
    return id.empty() || !Document ? nullptr : FindBelow(Document->root(), id);
}

std::shared_ptr<PageInput> PageView::FindInput(std::string_view id) const
{
    return std::dynamic_pointer_cast<PageInput>(Find(id));
}

void PageView::Append(litehtml::element& parent, const char* content)
{
    // The index that the parsed page will get, as it is appended behind the present children.
    const size_t place = parent.get_children_count();
    Document->append_children_from_utf8(parent, content);
    // The parser makes a whole page of everything; only what stands in its body is wanted.
    const Element page = parent.get_child(int(place));
    const Element body = page->get_child(int(page->get_children_count()) - 1);
    parent.removeChild(page);
    for (size_t i = 0; i < body->get_children_count(); ++i)
    {
        const Element child = body->get_child(int(i));
        parent.appendChild(child);
        child->parse_styles(); // of its new parent
    }
    // Script tags in content that is added later are not run.
    Scripts.clear();
    IsChanged = true;
}

void PageView::SetContent(std::string_view id, const char* content)
{
    if (const Element element = Find(id))
    {
        element->clearRecursive();
        Append(*element, content);
    }
}

void PageView::AddContent(std::string_view id, const char* content)
{
    if (const Element element = Find(id))
    {
        Append(*element, content);
    }
}

void PageView::Remove(std::string_view id)
{
    const Element element = Find(id);
    // The root has no parent and can't be removed.
    if (const Element parent = element ? element->parent() : nullptr)
    {
        // The place is that of the last layout. With Top at 300, removing a line of 18 above it
        // gives 282, and the same text stays in view.
        if (element->get_placement().top() < Top)
        {
            Top = std::max(Top - element->height(), 0); // who reads older lines goes on with the same ones
        }
        parent->removeChild(element);
        IsChanged = true;
    }
}

std::string PageView::GetValue(std::string_view id) const
{
    const auto input = FindInput(id);
    return input ? input->GetValue() : "";
}

void PageView::SetValue(std::string_view id, const char* value)
{
    if (const auto input = FindInput(id))
    {
        input->SetValue(value);
        IsChanged = true;
    }
}

void PageView::SetFocus(std::string_view id)
{
    SetFocus(FindInput(id));
}

void PageView::SetFocus(const std::shared_ptr<PageInput>& input)
{
    // A click beside the fields comes here with nothing and leaves the focus where it was.
    if (!input)
    {
        return;
    }
    if (const auto before = Focus.lock())
    {
        // Before the new one is set, since both may be the same field.
        before->SetFocus(false);
    }
    input->SetFocus(true);
    Focus = input;
    IsChanged = true;
}

void PageView::MoveMouse(int x, int y)
{
    litehtml::position::vector changed;
    // litehtml wants the place in the document and then the one in the window; they differ by Top.
    // The call stands before IsChanged, or it would be skipped when something had changed already.
    IsChanged = (Document && Document->on_mouse_over(x, y + Top, x, y, changed)) || IsChanged;
}

void PageView::LeaveMouse()
{
    litehtml::position::vector changed;
    IsChanged = (Document && Document->on_mouse_leave(changed)) || IsChanged;
}

std::string PageView::Press(int x, int y)
{
    LayOut(); // what was added since has its place
    MoveMouse(x, y);
    const Element element =
        Document ? std::const_pointer_cast<litehtml::element>(Document->get_over_element()) : nullptr;
    // After MoveMouse(), which made litehtml find the element under the pointer.
    SetFocus(std::dynamic_pointer_cast<PageInput>(element));
    return FindHandler(element, "onclick");
}

std::string PageView::PressKey(int32_t key)
{
    const auto input = Focus.lock();
    if (key == SDLK_PAGEUP || key == SDLK_PAGEDOWN)
    {
        // Half the canvas at a time, with or without a field in focus.
        Scroll((key == SDLK_PAGEUP ? -1 : 1) * Canvas.GetHeight() / 2);
        return "";
    }
    if (input && (key == SDLK_RETURN || key == SDLK_KP_ENTER))
    {
        // Usually written at the form around the field, which the search upwards finds.
        return FindHandler(input, "onsubmit");
    }
    IsChanged = (input && input->Press(key)) || IsChanged;
    return "";
}

void PageView::Type(std::string_view text)
{
    if (const auto input = Focus.lock())
    {
        input->Type(text);
        IsChanged = true;
    }
}

void PageView::Scroll(int distance)
{
    Top = std::clamp(Top + distance, 0, GetLastTop());
    // Scrolling to the end turns following on, scrolling away turns it off. A document of 1000 on
    // a canvas of 400 ends at 600: from 580, a step of 48 stops at 600 and follows, and a step
    // back to 552 no longer does.
    FollowsEnd = Top == GetLastTop();
    IsChanged = true;
}

void PageView::LayOut()
{
    // IsChanged is left set, for only Paint() may clear it; otherwise a layout during Press()
    // would cost the picture.
    if (Document && IsChanged)
    {
        Document->render(Canvas.GetWidth());
        // A reader further up keeps his place unless the document has become shorter than that.
        Top = FollowsEnd ? GetLastTop() : std::min(Top, GetLastTop());
        // While everything fits, both are 0 and this is true, so a growing page starts to follow
        // as soon as it is too long.
        FollowsEnd = Top == GetLastTop();
    }
}

int PageView::GetLastTop() const
{
    return Document ? std::max(Document->height() - Canvas.GetHeight(), 0) : 0;
}

bool PageView::Paint()
{
    LayOut();
    // IsChanged is cleared only if there is a document; before that it waits.
    if (!Document || !std::exchange(IsChanged, false))
    {
        return false;
    }
    const litehtml::position all(0, 0, Canvas.GetWidth(), Canvas.GetHeight());
    // The canvas still holds the last picture, which would shine through where the page paints
    // nothing.
    Canvas.Fill(all, Paper);
    Document->draw(0, 0, -Top, &all);
    if (GetLastTop() > 0)
    {
        PaintThumb();
    }
    return true;
}

// The body's padding has room for what is fixed at the edges, and for this beside the text.
void PageView::PaintThumb()
{
    const Element body = Document->root()->select_one("body");
    const int top = body->padding_top(), track = std::max(Canvas.GetHeight() - top - body->padding_bottom(), 0);
    const int hidden = GetLastTop();
    // The thumb is to the track as the visible part is to the whole. With a track of 400 and 600
    // hidden it is 160 high, and at a Top of 300 it stands 120 below the track's start. It is at
    // least 24 high, or as high as a shorter track. Paint() comes here only if something is
    // hidden, so nothing divides by 0.
    const int height = std::max(int(int64_t(track) * track / (track + hidden)), std::min(track, 24));
    const int place = top + int(int64_t(track - height) * Top / hidden);
    Canvas.Fill({Canvas.GetWidth() - body->padding_right() + 4, place, 4, height}, ThumbColor, 2);
}

litehtml::uint_ptr PageView::create_font(const char*, int size, int weight, litehtml::font_style, unsigned,
                                         litehtml::font_metrics* metrics)
{
    const bool isBold = weight >= 600;
    // There is one font for each size and weight; family, style and decoration are not looked at.
    // Its address is what litehtml gets as a handle, so an entry must stay where it is as long as
    // the document is in use.
    PageFont& font = Fonts.try_emplace({size, isBold}, Face, size, isBold).first->second;
    metrics->ascent = font.GetAscent();
    metrics->descent = font.GetDescent();
    metrics->height = font.GetAscent() + font.GetDescent();
    metrics->x_height = size / 2;
    metrics->draw_spaces = false;
    return reinterpret_cast<litehtml::uint_ptr>(&font);
}

int PageView::text_width(const char* text, litehtml::uint_ptr font)
{
    return reinterpret_cast<PageFont*>(font)->GetWidth(text);
}

void PageView::draw_text(litehtml::uint_ptr, const char* text, litehtml::uint_ptr font, litehtml::web_color color,
                         const litehtml::position& place)
{
    // Saves the work for lines that are scrolled out of view; the canvas would clip them anyway.
    if (place.bottom() > 0 && place.top() < Canvas.GetHeight())
    {
        reinterpret_cast<PageFont*>(font)->Draw(Canvas, text, place.left(), place.top(), color);
    }
}

void PageView::draw_background(litehtml::uint_ptr, const litehtml::background_paint& paint)
{
    litehtml::position place = paint.clip_box;
    if (paint.is_root)
    {
        // The root's background covers the whole canvas, even if the document is shorter.
        get_client_rect(place);
    }
    // The upper left radius is used for all four corners.
    Canvas.Fill(place, paint.color, paint.border_radius.top_left_x);
}

void PageView::draw_borders(litehtml::uint_ptr, const litehtml::borders& borders, const litehtml::position& place, bool)
{
    const litehtml::border &left = borders.left, &top = borders.top, &right = borders.right, &bottom = borders.bottom;
    // The sides are painted last and so own the corners. An edge without width fills nothing.
    Canvas.Fill({place.left(), place.top(), place.width, top.width}, top.color);
    Canvas.Fill({place.left(), place.bottom() - bottom.width, place.width, bottom.width}, bottom.color);
    Canvas.Fill({place.left(), place.top(), left.width, place.height}, left.color);
    Canvas.Fill({place.right() - right.width, place.top(), right.width, place.height}, right.color);
}

void PageView::set_clip(const litehtml::position& place, const litehtml::border_radiuses&, bool, bool)
{
    // The clip is a plain rectangle; rounded corners don't narrow it.
    Canvas.PushClip(place);
}

void PageView::get_client_rect(litehtml::position& place) const
{
    place = {0, 0, Canvas.GetWidth(), Canvas.GetHeight()};
}

PageView::Element PageView::create_element(const char* tag, const litehtml::string_map&,
                                           const std::shared_ptr<litehtml::document>& document)
{
    const std::string_view name = tag;
    // For an empty result litehtml makes its own element.
    return name == "input"    ? std::make_shared<PageInput>(document, Canvas)
           : name == "script" ? std::make_shared<Script>(document, Scripts)
                              : Element();
}

void PageView::get_media_features(litehtml::media_features& features) const
{
    features.type = litehtml::media_type_screen;
    features.width = features.device_width = Canvas.GetWidth();
    features.height = features.device_height = Canvas.GetHeight();
    features.color = 8;
    features.resolution = 96;
}

void PageView::split_text(const char* text, const std::function<void(const char*)>& onWord,
                          const std::function<void(const char*)>& onSpace)
{
    auto split = [&](std::string_view word)
    {
        // Cuts after 16 characters, not bytes, so none is torn apart: a word of 40 letters comes
        // as 16, 16 and 8, between which a line may break.
        while (!word.empty())
        {
            std::string_view rest = word;
            for (size_t i = 0; i < LongestWord && !rest.empty(); ++i)
            {
                TakeUtf8(rest);
            }
            // A copy, because a piece from the middle of a word has no zero at its end.
            onWord(std::string(word.substr(0, word.size() - rest.size())).c_str());
            word = rest;
        }
    };
    // litehtml still finds the words and the spaces; only the words take the way through `split`.
    document_container::split_text(text, split, onSpace);
}
