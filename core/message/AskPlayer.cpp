#include "core/message/AskPlayer.h"

#include "core/message/MessageBox.h"
#include "Lib_Base/Inc/Singleton.h"

namespace
{
class Question final : public IMessageBoxEvent, public Singleton<Question>
{
public:
    // What he answers to the box, if it is open.
    bool Keep(bool isAsked, std::function<void()> yes, std::function<void()> no = {})
    {
        if (isAsked)
        {
            Yes = std::move(yes);
            No = std::move(no);
        }
        return isAsked;
    }

    // The answer may lead to the next question.
    void OnMessageBoxResult(const MessageBoxResult& result) override
    {
        GetMessageBox().Close();
        const auto yes = std::exchange(Yes, nullptr), no = std::exchange(No, nullptr);
        if (const auto& act = result.Button == MessageBoxResult::FirstButton ? yes : no)
        {
            act();
        }
    }

private:
    std::function<void()> Yes, No;
};
}

bool AskPlayer(const std::u16string& text, std::function<void()> yes, std::function<void()> no)
{
    Question& question = Question::Instance();
    return question.Keep(GetMessageBox().Show(0, IMessageBox::Both, text, &question), std::move(yes), std::move(no));
}

bool AskForOthers(const std::u16string& text, std::function<void()> yes, std::function<void()> no)
{
    Question& question = Question::Instance();
    return question.Keep(GetMessageBox().ShowWish(text, &question), std::move(yes), std::move(no));
}

void InformPlayer(const std::u16string& text, std::function<void()> then)
{
    if (!text.empty())
    {
        Question& question = Question::Instance();
        question.Keep(GetMessageBox().Show(0, IMessageBox::First, text, &question), std::move(then));
    }
    else if (then)
    {
        then();
    }
}

void WithdrawQuestion()
{
    if (Question::Exists())
    {
        GetMessageBox().Forget(&Question::Instance());
    }
}

void RefuseQuestion()
{
    if (Question::Exists() && GetMessageBox().GetSink() == &Question::Instance())
    {
        Question::Instance().OnMessageBoxResult({0, 0, MessageBoxResult::SecondButton});
    }
}
