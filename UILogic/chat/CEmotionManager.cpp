/*
 * Reads a table of small pictures with their codes, finds the picture for the code that a text
 * begins with, and offers them all as buttons in a window. The table must be loaded before the
 * buttons are made, since their number and size come from it. A button has its code as its name,
 * and so the hint and the click find their way back from the widget to the face. TogglePicker sets
 * the line that a click writes into, so it has to come before the first click.
 */
#include "UILogic/chat/CEmotionManager.h"

#include "core/config/ClientConfig.h"
#include "gui/draw/GUIRenderManager.h"
#include "gui/input/PreUIMessage.h"
#include "gui/layout/MakeWidget.h"
#include "gui/layout/UILoader.h"
#include "gui/widget/GUIManager.h"
#include "gui/widget/GUIText.h"
#include "gui/widget/GUIWindow.h"
#include "Lib_Base/Inc/XMLBase.h"
#include "UILogic/chat/ChatPictures.h"
#include "UILogic/chat/ImagePhraseConfig.h"

#include <algorithm>
#include <cmath>

using UI::GUIPoint;
using UI::GUIRect;

namespace
{
constexpr size_t MostDigits = 3;
constexpr float LargestFace = 128;
}

CEmotionManager::~CEmotionManager()
{
    ImagePhraseConfig::Destroy();
}

void CEmotionManager::SetUp()
{
    ImagePhraseConfig::BeginAnew();
    LoadTable();
    Load("Emotion.xml"); // which may have the window, too
    // The buttons need the window as their parent. Without it there is no picker, but FindFace
    // still works from the table.
    if (Open("EmotionWnd.xml", "EmotionWnd", Placing::AsDrawn))
    {
        AddButtons();
    }
    PreUIMessage::Instance().Add(this); // Escape means the picker before the line
}

void CEmotionManager::LoadTable()
{
    XMLBase table;
    table.Load(ClientConfig::Instance().GetLocalizationPath() + "UI/XML/Emotion.xml");
    for (XMLRow config : table.GetRows("EmotionConfig"))
    {
        int32_t inRow = 0;
        config.Read("NumofEachLine", inRow);
        // A missing, zero or negative number leaves the former one, 10 at first. It must stay
        // above 0, because AddButtons divides by it.
        FacesInRow = inRow > 0 ? inRow : FacesInRow;
        std::ranges::for_each(config.GetRows(), [this](const XMLRow& row) { AddFace(row); });
    }
}

void CEmotionManager::AddFace(const XMLRow& row)
{
    std::u16string code;
    std::string texture;
    std::array<float, 4> frame{};
    std::array<float, 2> corner{};
    int32_t frames = 0, frameTime = 0;
    bool isHorizontal = true;
    GUIPoint scale{1, 1};
    row.Read("Name", code);
    row.Read("Rectangle", frame);
    row.Read("TexturePos", corner);
    row.Read("Horizontal", isHorizontal);
    row.Read("Frame", frames);
    row.Read("mspf", frameTime);
    row.Read("Texture", texture);
    row.Read("OnScale_X", scale.X);
    row.Read("OnScale_Y", scale.Y);
    // One zero is enough to set both directions back to the natural size, or the face would have
    // no extent.
    if (scale.X == 0 || scale.Y == 0)
    {
        scale = {1, 1};
    }
    // The rectangle gives the size and the corner the place in the texture: 0, 0, 32, 32 with the
    // corner 64, 96 becomes 64, 96, 96, 128.
    const GUIRect source = GUIRect::FromEdges(frame[0], frame[1], frame[2], frame[3]).MovedTo({corner[0], corner[1]});
    // The frames of a moving face lie in one row or one column, so the step from one to the next
    // is the width or the height of the source.
    UI::TextPicture face{.Length = code.size(),
                         .Source = source,
                         .Scale = scale,
                         .Frames = uint32_t(frames),
                         .FrameTime = uint32_t(frameTime),
                         .NextFrame = isHorizontal ? GUIPoint{source.GetWidth(), 0} : GUIPoint{0, source.GetHeight()}};
    const auto fits = [](float size) { return size > 0 && size <= LargestFace; };
    // Frames and their time are tested as signed numbers, since a negative one has become a huge
    // unsigned one in the face. A row that fails is left out, and its texture is not loaded.
    if (!code.empty() && frames > 0 && frameTime > 0 && !texture.empty() && fits(face.GetSize().X) &&
        fits(face.GetSize().Y))
    {
        face.Texture = &UI::GUIRenderManager::Instance().LoadTexture(texture);
        // A later row with the same code takes the place of the former.
        Faces[code] = face;
    }
}

UI::TextPicture CEmotionManager::FindFace(std::u16string_view text) const
{
    if (!text.starts_with(u'#'))
    {
        return {};
    }
    size_t end = 1;
    // Takes as many digits as it may: of "#1234" the code is "#123", and the 4 stays text.
    while (end <= MostDigits && end < text.size() && text[end] >= u'0' && text[end] <= u'9')
    {
        ++end;
    }
    // No shorter code is tried: when the table has "#12" but not "#123", a text with "#123" finds
    // nothing.
    const auto face = Faces.find(text.substr(0, end));
    return face == Faces.end() ? UI::TextPicture() : face->second;
}

// Cells as large as the largest face, row after row in the order of the codes.
void CEmotionManager::AddButtons()
{
    float cell = 0;
    for (const auto& [code, face] : Faces)
    {
        cell = std::max({cell, std::ceil(face.GetSize().X), std::ceil(face.GetSize().Y)});
    }
    // Rounded up, so that a last row that is not full counts: 23 faces with 10 in a row need (23 +
    // 9) / 10 = 3 rows.
    const auto count = int32_t(Faces.size()), rows = (count + FacesInRow - 1) / FacesInRow;
    GetWindow()->SetRect(GUIRect::FromEdges(0, 0, cell * float(std::min(count, FacesInRow)), cell * float(rows)));
    int32_t index = 0;
    for (const auto& [code, face] : Faces)
    {
        // With 10 in a row, the face with index 12 stands in column 2 of row 1, both counted from
        // 0.
        const GUIPoint place{cell * float(index % FacesInRow), cell * float(index / FacesInRow)};
        AddButton(code, GUIRect::FromEdges(place.X, place.Y, place.X + cell, place.Y + cell));
        ++index;
    }
}

void CEmotionManager::AddButton(const std::u16string& code, const GUIRect& cell)
{
    const UITemplate& look = UILoader::Instance().GetTemplate("T_ItemButton");
    UI::IGUIElement* button = MakeWidget(look, *GetWindow(), UI::GUIElementType::Button);
    if (!button)
    {
        return;
    }
    // An empty rectangle in the template would mean a division by zero.
    if (!look.Rectangle.IsEmpty())
    {
        button->OnScale(cell.GetWidth() / look.Rectangle.GetWidth(), cell.GetHeight() / look.Rectangle.GetHeight());
    }
    button->SetRect(cell);
    button->SetName(WideToUtf8(code));
    // The place of the text is counted from the button's corner, so the cell is moved to 0, 0 and
    // keeps its size.
    UI::GUIText& face = UI::GUIManager::Instance().AddText(cell.MovedTo({}), button);
    face.Init("", UILoader::Instance().GetTemplate("T_ChatHistoryFont").Font);
    face.SetTextFormat(UI::TextCentre | UI::TextMiddle);
    face.SetRules({.FindPicture = FindChatPicture});
    face.SetText(code);
}

void CEmotionManager::TogglePicker(GUIPoint corner, UI::ElementRef<UI::GUIEditBase> line)
{
    // Y grows downwards: for a corner at 600 and a window 200 high, the upper edge is at 400.
    const GUIPoint upper{corner.X, corner.Y - GetWindow()->GetLocalRect().GetHeight()};
    // Remembers the new line and compares it with the former one. The same button closes the
    // picker again, while another line keeps it open and gets the faces from now on.
    const bool isSameLine = std::exchange(Line, line).Get() == line.Get();
    isSameLine ? ToggleAt(upper) : ShowAt(upper);
}

std::u16string CEmotionManager::GetHint(const UI::IGUIElement& element) const
{
    const std::u16string code = Utf8ToWide(element.GetName());
    return Faces.contains(code) ? code : u"";
}

bool CEmotionManager::OnWidgetEvent(const UI::GUIEvent& event)
{
    if (!event.Is(UI::GUINotice::Clicked))
    {
        return false;
    }
    const std::u16string code = Utf8ToWide(event.Element->GetName());
    if (Line->GetText().size() + code.size() <= size_t(Line->GetMaxText())) // half a code is no face
    {
        Line->InsertText(code);
    }
    // Also when the code had no room, so that he can go on typing at once.
    Line->SetEdit(true);
    Show(); // the line's window has come to the front
    return true;
}
