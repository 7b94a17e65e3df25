/*
 * Keeps a list of heads with the texts that float over them and draws these anew in each Update.
 * OnFloatText measures a text once and files it under its head; Update then moves the texts on,
 * drops heads that are done and hands the rest to Draw. SetUp has to come first, since both
 * measuring and drawing go through Output.
 */
#include "UILogic/headtext/ImageTextManager.h"

#include "gui/world/TextOutFactory.h"

void ImageTextManager::SetUp()
{
    Output = &TextOutFactory::Instance().GetImageTextOut({"CharImageMap.xml"});
    FloatTextList::Instance().Add(this);
}

void ImageTextManager::OnFloatText(const GameObject& object, std::u16string_view text, FloatTextLane lane,
                                   uint32_t color)
{
    if (!object.GetModel())
    {
        return;
    }
    const ObjectRef whose(&object);
    auto head = std::ranges::find(Heads, whose, &Head::Whose);
    if (head == Heads.end())
    {
        head = Heads.insert(head, {whose, {}});
    }
    head->Texts.Add({std::u16string(text), color, Output->MeasureText(text)}, lane);
}

void ImageTextManager::Update()
{
    for (Head& head : Heads)
    {
        const GameObject* object = head.Whose.Find();
        head.Place = object ? FindHeadPlace(*object) : std::nullopt;
        head.Texts.Update();
    }
    std::erase_if(Heads, [](const Head& head) { return head.Texts.IsEmpty() || !head.Whose.Find(); });
    // The farthest head is drawn first, so that texts of nearer ones lie over it. A head without a
    // place counts as 0, and Draw skips it.
    std::ranges::sort(Heads, std::greater(), [](const Head& head) { return head.Place ? head.Place->Distance : 0; });
    std::ranges::for_each(Heads, [this](const Head& head) { Draw(head); });
}

void ImageTextManager::Draw(const Head& head)
{
    if (!head.Place)
    {
        return;
    }
    head.Texts.ForEach(
        [&](const ImageText& text, const ImageText::State& seen)
        {
            const UI::GUIPoint foot = head.Place->Point + seen.Place;
            ColorRecord color = ColorRecord::FromPacked(text.Color);
            color.Alpha *= head.Place->Opacity * seen.Alpha / 255;
            // The foot is the middle of the text's lower edge: with foot {100, 80}, size {40, 20}
            // and scale 2 the text starts at {60, 40}.
            Output->DrawText(text.Text,
                             UI::Floor({foot.X - text.Size.X * seen.Scale / 2, foot.Y - text.Size.Y * seen.Scale}),
                             color, seen.Scale);
        });
}
