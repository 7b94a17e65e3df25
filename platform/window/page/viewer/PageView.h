#pragma once

#include "platform/window/page/viewer/PageInput.h"

#include <SDL_keycode.h>

// A page as the player sees it. It shows what stands in its own file and what its script adds; it loads nothing else.
class PageView final : private litehtml::document_container
{
public:
    explicit PageView(const char* font);

    // Returns the page's scripts.
    std::vector<std::string> Load(const std::string& source);
    void Resize(int width, int height);

    // What scripts do, by the ids of elements. Content is HTML; unknown ids do nothing.
    void SetContent(std::string_view id, const char* content);
    void AddContent(std::string_view id, const char* content); // behind what is there
    void Remove(std::string_view id);
    bool Has(std::string_view id) const { return Find(id) != nullptr; }
    std::string GetValue(std::string_view id) const;
    void SetValue(std::string_view id, const char* value);
    void SetFocus(std::string_view id);

    // What the player does. The answer is the script that the page has for it, or an empty text.
    std::string Press(int x, int y);
    std::string PressKey(int32_t key);
    void Type(std::string_view text);
    void MoveMouse(int x, int y);
    void LeaveMouse();
    void Scroll(int distance);

    // False when all is as before.
    bool Paint();
    const PageCanvas& GetCanvas() const { return Canvas; }
    const PageInput* GetFocus() const { return Focus.lock().get(); }

private:
    using Element = litehtml::element::ptr;

    Element Find(std::string_view id) const;
    std::shared_ptr<PageInput> FindInput(std::string_view id) const;
    void Append(litehtml::element& parent, const char* content);
    void SetFocus(const std::shared_ptr<PageInput>& input);
    void LayOut();
    void PaintThumb();
    int GetLastTop() const; // where the end of the page is seen

    litehtml::uint_ptr create_font(const char*, int size, int weight, litehtml::font_style, unsigned,
                                   litehtml::font_metrics* metrics) override;
    void delete_font(litehtml::uint_ptr) override {}
    int text_width(const char* text, litehtml::uint_ptr font) override;
    void draw_text(litehtml::uint_ptr, const char* text, litehtml::uint_ptr font, litehtml::web_color color,
                   const litehtml::position& place) override;
    int pt_to_px(int points) const override { return points * 4 / 3; }
    int get_default_font_size() const override { return 13; }
    const char* get_default_font_name() const override { return ""; }
    void draw_list_marker(litehtml::uint_ptr, const litehtml::list_marker&) override {}
    void load_image(const char*, const char*, bool) override {}
    void get_image_size(const char*, const char*, litehtml::size& size) override { size = {}; }
    void draw_background(litehtml::uint_ptr, const litehtml::background_paint& paint) override;
    void draw_borders(litehtml::uint_ptr, const litehtml::borders& borders, const litehtml::position& place,
                      bool) override;
    void set_caption(const char*) override {}
    void set_base_url(const char*) override {}
    void link(const std::shared_ptr<litehtml::document>&, const Element&) override {}
    void on_anchor_click(const char*, const Element&) override {}
    void set_cursor(const char*) override {}
    void transform_text(std::string&, litehtml::text_transform) override {}
    void import_css(std::string&, const std::string&, std::string&) override {}
    void set_clip(const litehtml::position& place, const litehtml::border_radiuses&, bool, bool) override;
    void del_clip() override { Canvas.PopClip(); }
    void get_client_rect(litehtml::position& place) const override;
    Element create_element(const char* tag, const litehtml::string_map&,
                           const std::shared_ptr<litehtml::document>& document) override;
    void get_media_features(litehtml::media_features& features) const override;
    void get_language(std::string&, std::string&) const override {}
    void split_text(const char* text, const std::function<void(const char*)>& onWord,
                    const std::function<void(const char*)>& onSpace) override;

    PageCanvas Canvas;
    FT_Library FreeType = nullptr;
    FT_Face Face = nullptr;
    std::map<std::pair<int, bool>, PageFont> Fonts; // by size and weight
    std::vector<std::string> Scripts;
    litehtml::context Context;
    litehtml::document::ptr Document;
    std::weak_ptr<PageInput> Focus;
    int Top = 0;            // the row of the page at the upper edge
    bool FollowsEnd = true; // the player sees the newest and wants to go on with it
    bool IsChanged = true;
};
