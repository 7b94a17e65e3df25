/*
 * Runs downloads against a practice server on this machine that sends prepared raw answers, good
 * and broken. AnswerWith sets the answers, and Fetch starts a request and turns the session until
 * there is a result. The tests then compare both the result code and what is left in the file,
 * since a download may start from a file that is already partly there. The last test covers a path
 * the server lacks and a port without a server.
 */
#include "platform/http/DLFile.h"
#include "practice/server/Downloads.h"
#include "tests/GameFolder.h"

#include <fstream>
#include <gtest/gtest.h>

using enum DownloadErrorCode;

namespace
{
const std::string Whole = "0123456789abcdefghij";

// Each line in head must bring its own line end, because the one added after it forms the blank
// line that ends the headers.
std::string Answer(const std::string& status, const std::string& head, const std::string& body)
{
    return "HTTP/1.1 " + status + "\r\n" + head + "\r\n" + body;
}

class HttpRequestTest : public testing::Test
{
protected:
    // Sends one of them for each request, and the last one again and again.
    void AnswerWith(std::vector<std::string> answers)
    {
        // The counter is shared because the lambda is const and may be copied. With two answers,
        // requests get numbers 0, 1, 1 and so on. The list must not be empty, or the last index
        // would wrap around.
        Server.On("file", [answers = std::move(answers), count = std::make_shared<size_t>(0)](const auto& request)
                  { request.Send(answers[std::min((*count)++, answers.size() - 1)]); });
    }

    DownloadErrorCode Fetch(IDLFile& file, const std::string& path = "file")
    {
        HttpRequest request(Session, Server.GetAddress() + path, file);
        // The request advances as the session is turned, so the caller has to keep turning until a
        // result appears.
        while (!request.GetResult())
        {
            Session.Turn(100);
        }
        return *request.GetResult();
    }

    std::string Read() const
    {
        std::ifstream stream("part", std::ios::binary);
        return {std::istreambuf_iterator(stream), {}};
    }

    // Members are destroyed in reverse order: the session goes before the server, and the folder
    // last.
    GameFolder Folder;
    PracticeDownloads Server;
    HttpSession Session;
};
}

TEST_F(HttpRequestTest, EachAnswerLeavesTheRightFileOrTheRightReason)
{
    // The last 12 of the 20 bytes, which is the range 8-19 that a client holding 8 bytes still
    // needs.
    const std::string rest = Whole.substr(8);
    const std::string all = Answer("200 OK", "Content-Length: 20\r\n", Whole);
    const auto part = [](const std::string& range, const std::string& body)
    {
        return Answer("206 Partial Content",
                      "Content-Length: " + std::to_string(body.size()) + "\r\nContent-Range: bytes " + range + "\r\n",
                      body);
    };
    std::string trailers;
    while (trailers.size() < 1'000'000)
    {
        trailers += "X: y\r\n";
    }
    const struct
    {
        const char* What;
        // What the file contains before the request. It decides whether an answer with a part
        // fits: with 8 bytes held, a part from 8 is appended, while one from 2 or without a range
        // is dropped and the next answer is used.
        std::string Held;
        // A second answer shows that the request was sent again. After 416 the total in the header
        // decides: 20 bytes held of 20 is complete, but 22 held means the file is stale and is
        // fetched anew.
        std::vector<std::string> Answers;
        DownloadErrorCode Result;
        // What must remain afterwards, also on failure: "cut off for ever" keeps its four bytes,
        // while an error page such as "sorry" must not get into the file.
        std::string Content;
    } cases[] = {
        {"all of it", "", {all}, Complete, Whole},
        {"nothing", "old", {Answer("200 OK", "Content-Length: 0\r\n", "")}, Complete, ""},
        {"without a length", "", {Answer("200 OK", "", Whole)}, Complete, Whole},
        {"in chunks",
         "",
         {Answer("200 OK", "Transfer-Encoding: chunked\r\n", "3\r\n012\r\n0\r\n\r\n")},
         Complete,
         "012"},
        {"the rest", Whole.substr(0, 8), {part("8-19/20", rest)}, Complete, Whole},
        {"all in place of the rest", "a longer file than the new one", {all}, Complete, Whole},
        {"a part from elsewhere", Whole.substr(0, 8), {part("2-13/20", Whole.substr(2, 12)), all}, Complete, Whole},
        {"a part without a range", "01", {Answer("206 Partial", "Content-Length: 2\r\n", "xx"), all}, Complete, Whole},
        {"cut off",
         "",
         {Answer("200 OK", "Content-Length: 20\r\n", "01234567"), part("8-19/20", rest)},
         Complete,
         Whole},
        {"cut off for ever", "", {Answer("200 OK", "Content-Length: 20\r\n", "0123")}, CutOff, "0123"},
        {"there is no rest",
         Whole,
         {Answer("416 No", "Content-Range: bytes */20\r\nContent-Length: 0\r\n", "")},
         Complete,
         Whole},
        {"it is shorter now",
         Whole + "kl",
         {Answer("416 No", "Content-Range: bytes */20\r\n", ""), all},
         Complete,
         Whole},
        {"not found", "", {Answer("404 Not Found", "Content-Length: 5\r\n", "sorry")}, BadStatus, ""},
        {"forbidden", "", {Answer("403 Forbidden", "Content-Length: 0\r\n", "")}, BadStatus, ""},
        {"no answer", "", {""}, NoAnswer, ""},
        {"no server for files", "", {"SSH-2.0-OpenSSH_9.2\r\n"}, NoStatus, ""},
        {"elsewhere, and back",
         "",
         {Answer("302 Found", "Location: /file\r\nContent-Length: 0\r\n", ""), all},
         Complete,
         Whole},
        {"elsewhere for ever",
         "",
         {Answer("302 Found", "Location: /file\r\nContent-Length: 0\r\n", "")},
         BadAddress,
         ""},
        {"out of the web", "", {Answer("302 Found", "Location: file:///etc/hostname\r\n", "")}, NoStatus, ""},
        {"endless behind its end",
         "",
         {Answer("200 OK", "Transfer-Encoding: chunked\r\n", "3\r\n012\r\n0\r\n" + trailers)},
         NotWritten,
         "012"},
        {"endless", "", {Answer("200 OK", "", std::string(100'000, 'x'))}, NotWritten, ""},
    };
    for (const auto& [what, held, answers, result, content] : cases)
    {
        SCOPED_TRACE(what);
        Folder.Write("part", held);
        AnswerWith(answers);
        {
            // The inner scope ends the file object before Read opens the same path.
            DLFile file("part", 1000);
            EXPECT_EQ(Fetch(file), result);
        }
        EXPECT_EQ(Read(), content);
    }
}

TEST_F(HttpRequestTest, AFileThatAPowerCutFilledWithZerosGoesOnBeforeThem)
{
    Server.Put("file", Whole);
    // The size on disk is 70,005, more than the server's 20 bytes. Continuing from there would be
    // pointless, so the zeros at the end must not count and the download resumes at 5.
    Folder.Write("part", Whole.substr(0, 5) + std::string(70'000, '\0'));
    DLFile file("part", 1000);
    EXPECT_EQ(file.GetSize(), 5u);
    EXPECT_EQ(Fetch(file), Complete);
    EXPECT_EQ(Read(), Whole);
}

TEST_F(HttpRequestTest, NobodyAnswersOrNobodyIsThere)
{
    DLMemory memory(1000);
    // No handler was set for this path, so the server's refusal arrives as a bad status.
    EXPECT_EQ(Fetch(memory, "missing"), BadStatus);
    // Nothing is expected to listen on port 1, so connecting itself fails, which must be told
    // apart from a server that gives no answer.
    HttpRequest request(Session, "http://127.0.0.1:1/file", memory);
    while (!request.GetResult())
    {
        Session.Turn(100);
    }
    EXPECT_EQ(request.GetResult(), NoConnection);
    // Neither failure may leave anything in the memory, not even the text of an error page.
    EXPECT_EQ(memory.Content, "");
}
