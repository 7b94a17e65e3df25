/*
 * Tests how MessageSubject hands records to the observers of their identifier and window messages
 * to its receivers, above all when these lists change during a call. The observers write letters
 * into one shared string, so a comparison shows who was called and in which order. The bus is a
 * single instance that all tests share. The last test puts DataStreamControlManager in front of
 * it, which offers a message to the current control first.
 */
#include "core/message/DataStreamControlManager.h"
#include "core/message/MessageSubject.h"
#include "Lib_Base/Inc/Output.h"
#include "platform/WindowMessages.h"
#include "tests/core/message/Records.h"

#include <functional>
#include <gtest/gtest.h>

namespace
{
class MessageSubjectTest : public testing::Test
{
protected:
    // Writes its name, runs Inside, and only then writes the identifier. Whatever Inside causes
    // therefore appears between the two, and the identifier shows whether the message is still the
    // same after it.
    struct Observer : MessageObserver
    {
        Observer(std::string& calls, char name) : Calls(calls), Name(name) {}

        void OnRecord(const NetMessage& message) override
        {
            Calls += Name;
            Inside();
            Calls += std::to_string(message.GetIdentifier());
        }

        bool OnWindowMessage(uint32_t, uintptr_t, intptr_t) override
        {
            Calls += Name;
            Inside();
            return Takes;
        }

        std::string& Calls;
        char Name;
        std::function<void()> Inside = [] {};
        bool Takes = false;
    };

    // The calls in their order, each with the identifier that it saw.
    std::string Send(uint16_t identifier)
    {
        Calls.clear();
        Bus.SetMessage(NetMessage(MakeRecord(identifier, 8)));
        return Calls;
    }

    std::string Post(uint32_t message)
    {
        Calls.clear();
        Bus.PostWindowMessage(message, 0, 0);
        return Calls;
    }

    MessageSubject& Bus = MessageSubject::Instance();
    // Stands before the observers because they keep a reference to it and must go first.
    std::string Calls;
    Observer A{Calls, 'a'}, B{Calls, 'b'}, C{Calls, 'c'}, D{Calls, 'd'};
};
}

TEST_F(MessageSubjectTest, ObserversLeaveAndJoinInsideTheirCall)
{
    for (Observer* observer : {&C, &A, &B})
    {
        Bus.Attach(7, observer);
        Bus.AddWindowReceiver(observer);
    }
    Bus.Attach(7, &A); // no effect
    EXPECT_EQ(Send(7), "c7a7b7");

    // During its own call, C takes itself and A off the bus and adds D. The hundred other
    // identifiers make the bus's table grow while the list of 7 is being walked.
    C.Inside = [&]
    {
        for (Observer* observer : {&C, &A})
        {
            observer->StopListening();
        }
        Bus.Attach(7, &D);
        Bus.AddWindowReceiver(&D);
        for (uint16_t other = 100; other < 200; ++other)
        {
            Bus.Attach(other, &D);
        }
    };
    // A loses its turn at once, while D, who joined during the round, is called from the next one
    // on.
    EXPECT_EQ(Send(7), "c7b7");
    EXPECT_EQ(Send(7), "b7d7");
    // C takes D's place among the receivers, so the same change now happens inside a window
    // message: B, then C, who leaves and brings D back for the next message.
    Bus.RemoveWindowReceiver(&D);
    Bus.AddWindowReceiver(&C);
    EXPECT_EQ(Post(WM_MOUSEMOVE), "bc");
    EXPECT_EQ(Post(WM_MOUSEMOVE), "bd");
}

TEST_F(MessageSubjectTest, WhoEndsIsNotCalled)
{
    auto ending = std::make_unique<Observer>(Calls, 'e');
    for (Observer* observer : {&A, ending.get(), &B})
    {
        Bus.Attach(7, observer);
        Bus.AddWindowReceiver(observer);
    }
    // The next observer in the list is destroyed during A's turn; calling it would use a dead
    // object. The window message then shows that its end took it off the receivers, too.
    A.Inside = [&] { ending.reset(); };
    EXPECT_EQ(Send(7), "a7b7");
    EXPECT_EQ(Post(WM_CHAR), "ab");
}

TEST_F(MessageSubjectTest, ARecordInsideAnotherLeavesTheOuterOneCurrent)
{
    Bus.Attach(7, &A);
    Bus.Attach(7, &B);
    Bus.Attach(8, &C);
    A.Inside = [&] { Bus.SetMessage(NetMessage(MakeRecord(8, 4))); };
    // C has all of record 8 before A goes on, and A still finds 7 in its own message.
    EXPECT_EQ(Send(7), "ac87b7");
}

TEST_F(MessageSubjectTest, TheFirstTakerEndsAWindowMessage)
{
    for (Observer* observer : {&A, &B, &C})
    {
        Bus.AddWindowReceiver(observer);
    }
    B.Takes = true;
    EXPECT_EQ(Post(WM_CHAR), "ab");
}

TEST_F(MessageSubjectTest, AFloodOfOneIdentifierGivesTwoLinesPerFrame)
{
    Bus.Attach(7, &A);
    testing::internal::CaptureStdout();
    // The first record of a type has its line at once. The other 999 are only counted, and the end
    // of the frame tells their number.
    for (int i = 0; i < 1000; ++i)
    {
        Send(7);
    }
    Send(8);
    // The second frame has had no records and must add no line. After it, 7 is a new type again
    // and gets its first line.
    for (int frame = 0; frame < 2; ++frame)
    {
        Bus.EndFrame();
        FlushOutput();
    }
    Bus.Detach(7, &A);
    Send(7);
    FlushOutput();
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "Found 1 observer(s) for message type: 7\n"
                                                      "unknown message, type: 8\n"
                                                      "message type 7 came 999 more times\n"
                                                      "unknown message, type: 7\n");
}

TEST_F(MessageSubjectTest, ARequestToCloseReachesTheBusPastEveryControl)
{
    struct Control : IDataStreamControl
    {
        explicit Control(std::string& calls) : IDataStreamControl("Test"), Calls(calls) {}
        void Enter() override { Calls += '<'; }
        void Leave() override { Calls += '>'; }
        bool OnWindowMessage(uint32_t, uintptr_t, intptr_t) override
        {
            Calls += 'x';
            return true;
        }
        void OnNetMessage(const NetMessage&) override { Calls += 'n'; }
        std::string& Calls;
    };
    auto& controls = DataStreamControlManager::Instance();
    Control loading(Calls);
    controls.SetControl(&loading);
    Bus.AddWindowReceiver(&A);
    EXPECT_TRUE(controls.OnWindowMessage(WM_CHAR, 0, 0));
    // The control takes every message, and so WM_CHAR stops there. WM_CLOSE goes on to the bus all
    // the same, where A sees it and does not take it, hence false.
    EXPECT_FALSE(controls.OnWindowMessage(WM_CLOSE, 0, 0));
    controls.OnNetMessage(NetMessage(MakeRecord(7, 4)));
    // Takes the control out before it goes out of scope. Its Leave writes '>', and the record that
    // follows reaches nobody.
    controls.SetControl(nullptr);
    controls.OnNetMessage(NetMessage(MakeRecord(7, 4)));
    EXPECT_EQ(Calls, "<xxan>");
}
