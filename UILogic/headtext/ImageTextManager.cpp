#include "UILogic/headtext/ImageTextManager.h"

#include "gui/world/TextOutFactory.h"
#include "Show/object/HVObject.h"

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
        head.Texts.Update();
        Draw(head);
    }
    std::erase_if(Heads, [](const Head& head) { return head.Texts.IsEmpty() || !head.Whose.Find(); });
}

void ImageTextManager::Draw(const Head& head)
{
    const GameObject* object = head.Whose.Find();
    const HVObject* model = object ? object->GetModel() : nullptr;
    const std::optional<glm::vec2> place = model ? model->GetScreenPosition() : std::nullopt;
    if (!place)
    {
        return;
    }
    head.Texts.ForEach(
        [&](const ImageText& text, const ImageText::State& seen)
        {
            const UI::GUIPoint foot = UI::GUIPoint{place->x, place->y} + seen.Place;
            ColorRecord color = ColorRecord::FromPacked(text.Color);
            color.Alpha *= seen.Alpha / 255;
            Output->DrawText(text.Text,
                             UI::Floor({foot.X - text.Size.X * seen.Scale / 2, foot.Y - text.Size.Y * seen.Scale}),
                             color, seen.Scale);
        });
}
