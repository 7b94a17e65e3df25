/*
 * Keeps a board with the stall's name over each keeper. OnStallNamed makes, renames or removes a
 * board, and Update moves it to the keeper's place on the screen and decides whether it is seen. A
 * click on a board opens the player's own stall window or visits the other stall. Boards holds
 * plain pointers to buttons made by ImageUIManager, so a button and its entry have to go together,
 * through Remove.
 */
#include "UILogic/trade/StallTopOverlayShow.h"

#include "gui/layout/UILoader.h"
#include "gui/widget/GUIManager.h"
#include "logic/trade/stall/StallManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "Show/object/HVObject.h"
#include "UILogic/trade/StallProviderUI.h"

#include <cmath>

void StallTopOverlayShow::SetUp()
{
    StallManager::Instance().AddListener(this);
}

void StallTopOverlayShow::Release()
{
    // Remove erases from the map, so each turn starts from begin() again instead of stepping an
    // iterator that has become invalid.
    while (!Boards.empty())
    {
        Remove(Boards.begin()->first);
    }
}

void StallTopOverlayShow::Remove(uint32_t owner)
{
    const auto found = Boards.find(owner);
    if (found != Boards.end())
    {
        ImageUIManager::Instance().RemoveElement(*found->second);
        Boards.erase(found);
    }
}

void StallTopOverlayShow::OnStallNamed(uint32_t owner)
{
    // No name means no board: a stall that loses its name loses its board here.
    const std::optional<std::u16string> name = StallManager::Instance().GetName(owner);
    const UITemplate* look = UILoader::Instance().FindTemplate("T_StallTop");
    if (!name || !look)
    {
        Remove(owner);
        return;
    }
    // A new entry starts as null, so the button is made once per owner; later names change only
    // the text.
    ImageUIButton*& board = Boards[owner];
    if (!board)
    {
        constexpr int32_t fontSize = 11;
        const UI::GUIRect source = look->GetSource();
        const int32_t noOtherFrame = -int32_t(source.GetHeight()); // it looks the same below the pointer
        board = &ImageUIManager::Instance().CreateButton(look->Texture, source, {}, "./Fonts/MainFont.ttf", fontSize,
                                                         noOtherFrame);
        board->SetTextOffset(look->TextOffset);
        // It has no place yet; Update shows it once the keeper's head is found on the screen.
        board->SetVisible(false);
        board->SetReceiver(this);
    }
    board->SetText(*name);
}

void StallTopOverlayShow::Update()
{
    const UI::GUIRect picture = UI::GUIManager::Instance().GetLocalRect();
    for (const auto& [owner, board] : Boards)
    {
        const GameObject* keeper = GameObjectManager::Instance().FindObject(owner);
        const HVObject* model = keeper ? keeper->GetModel() : nullptr;
        const std::optional<glm::vec2> head = model ? model->GetScreenPosition() : std::nullopt;
        if (head)
        {
            // Rounding keeps the board from trembling between pixels. With a width of 101 and a
            // head at 300.4, 200.6, half is 50 and the board goes to 250, 143.
            const float half = std::trunc(board->GetRect().GetWidth() / 2);
            board->SetPosition({std::round(head->x) - half, std::round(head->y) - Lift});
        }
        board->SetVisible(head && !board->GetRect().CutTo(picture).IsEmpty()); // a market has many behind its edges
    }
}

void StallTopOverlayShow::OnReceive(const ImageUIEvent& event)
{
    // The sender is looked up by its pointer and used only if it is still among the boards.
    const auto found = std::ranges::find(Boards, event.Sender, &std::pair<const uint32_t, ImageUIButton*>::second);
    if (event.What != ImageUIEvent::Kind::Clicked || found == Boards.end())
    {
        return;
    }
    constexpr uint32_t visited = 0xFFFF9900;
    event.Sender->SetTextColor(ColorRecord::FromPacked(visited));
    if (found->first == GetMainPlayer().GetId())
    {
        StallProviderUI::Instance().Show();
    }
    else
    {
        StallManager::Instance().GetVisited().Visit(found->first);
    }
}
