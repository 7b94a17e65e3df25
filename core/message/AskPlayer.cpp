#include "core/message/AskPlayer.h"

#include "core/message/MessageBox.h"
#include "Lib_Base/Inc/Singleton.h"

namespace
{
class Question final : public IMessageBoxEvent, public Singleton<Question>
{
public:
    bool Ask(IMessageBox::Buttons buttons, const std::u16string& text, std::function<void()> yes)
    {
        bool isAsked = GetMessageBox().Show(0, buttons, text, this);
        if (isAsked)
        {
            Yes = std::move(yes);
        }
        return isAsked;
    }

    // The answer may lead to the next question.
    void OnMessageBoxResult(const MessageBoxResult& result) override
    {
        GetMessageBox().Close();
        auto yes = std::exchange(Yes, nullptr);
        if (yes && result.Button == MessageBoxResult::FirstButton)
        {
            yes();
        }
    }

private:
    std::function<void()> Yes;
};
}

bool AskPlayer(const std::u16string& text, std::function<void()> yes)
{
    return Question::Instance().Ask(IMessageBox::Both, text, std::move(yes));
}

void InformPlayer(const std::u16string& text, std::function<void()> then)
{
    Question::Instance().Ask(IMessageBox::First, text, std::move(then));
}

void WithdrawQuestion()
{
    if (Question::Exists())
    {
        GetMessageBox().Forget(&Question::Instance());
    }
}
