#include "platform/BlockSocket.h"
#include "platform/HelperProcess.h"
#include "platform/window/page/PageMessages.h"
#include "platform/window/page/viewer/PageScript.h"

#include <sys/time.h>
#include <unistd.h>

// The game starts this program with a socket as standard input, tells it what happens to a page, and lets it end by
// closing the socket. A page that takes too long or too much ends the program.

namespace
{
constexpr int WheelStep = 48; // pixels

class Page
{
public:
    explicit Page(const PageEvent& load) : View(std::get<std::string>(load.Values.at(0)).c_str())
    {
        for (const std::string& script : View.Load(load.Text))
        {
            Script.Run(script);
        }
    }

    void Handle(const PageEvent& event)
    {
        switch (event.What)
        {
        case PageEvent::Kind::Load: return;
        case PageEvent::Kind::Resize: return View.Resize(event.X, event.Y);
        case PageEvent::Kind::Call: return Script.Call(event.Text, event.Values);
        case PageEvent::Kind::Move: return View.MoveMouse(event.X, event.Y);
        case PageEvent::Kind::Leave: return View.LeaveMouse();
        case PageEvent::Kind::Press: return Script.Run(View.Press(event.X, event.Y));
        case PageEvent::Kind::Wheel: return View.Scroll(-event.Y * WheelStep);
        case PageEvent::Kind::Key: return Script.Run(View.PressKey(event.X));
        case PageEvent::Kind::Type: return View.Type(event.Text);
        }
    }

    PageAnswer GetAnswer()
    {
        PageAnswer answer{.Calls = Script.TakeCalls(), .Error = Script.TakeError()};
        if (View.Paint())
        {
            answer.Pixels = View.GetCanvas().GetPixels();
        }
        if (const PageInput* input = View.GetFocus())
        {
            const litehtml::position& place = input->GetPlace();
            answer.TextPlace = {place.left(), place.top(), place.right(), place.bottom()};
        }
        return answer;
    }

private:
    PageView View;
    PageScript Script{View};
};

// For one answer. The time of the processor is the page's own, however busy the machine is.
void StartTime()
{
    constexpr itimerval most = {{}, {1, 0}};
    setitimer(ITIMER_PROF, &most, nullptr);
}
}

int main()
{
    BeginHelper(256 << 20);
    std::unique_ptr<Page> page;
    while (const auto block = ReceiveBlock(STDIN_FILENO))
    {
        StartTime();
        for (const PageEvent& event : ReadPageEvents(*block))
        {
            if (!page)
            {
                page = std::make_unique<Page>(event); // the first
            }
            page->Handle(event);
        }
        if (!SendBlock(STDIN_FILENO, WritePageAnswer(page->GetAnswer())))
        {
            break;
        }
    }
    _exit(0);
}
