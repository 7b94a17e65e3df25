#include "Lib_Base/Inc/XMLBase.h"
#include "tests/GameFolder.h"

#include <gtest/gtest.h>

namespace
{
std::string FirstName(const XMLBase& file)
{
    const TiXmlElement* root = file.GetRootElement();
    const TiXmlElement* element = root ? root->FirstChildElement() : nullptr;
    const char* name = element ? element->Attribute("name") : nullptr;
    return name ? name : "";
}
}

TEST(XMLBase, ReadsEachEncodingAsUtf8)
{
    GameFolder folder;
    const std::string cases[] = {
        "<a>\r\n<b name='中&lt;'/></a>",
        "\xEF\xBB\xBF<?xml version='1.0' encoding='utf-8'?><a><b name='中&lt;'/></a>",
        "<?xml version='1.0' encoding=\"GB2312\"?><a><b name='\xD6\xD0&lt;'/></a>",
    };
    for (const std::string& content : cases)
    {
        folder.Write("a.xml", content);
        XMLBase file;
        EXPECT_TRUE(file.Load("a.xml"));
        EXPECT_EQ(FirstName(file), "中<");
    }
}

TEST(XMLBase, ReportsWhatItCannotRead)
{
    GameFolder folder;
    std::string deep;
    std::string flat = "<a>";
    std::string wide = "<a";
    for (int i = 0; i < 100000; ++i)
    {
        deep += "<a b='/>'><!--</a>-->";
        flat += "<b name='->'/>";
        wide += " b" + std::to_string(i) + "=''";
    }
    folder.Write("deep.xml", deep + "</a>");
    folder.Write("flat.xml", flat + "</a>");
    folder.Write("wide.xml", wide + "/>");
    folder.Write("cut.xml", wide);
    folder.Write("empty.xml", "");
    folder.Write("good.xml", "<a><b name='x'/></a>");
    XMLBase file;
    EXPECT_TRUE(file.Load("flat.xml"));
    for (std::string path : {"missing.xml", "deep.xml", "wide.xml", "cut.xml", "empty.xml"})
    {
        EXPECT_TRUE(file.Load("good.xml"));
        testing::internal::CaptureStderr();
        EXPECT_FALSE(file.Load(path));
        EXPECT_EQ(testing::internal::GetCapturedStderr(), "XML Load Failed " + path + "\n");
        EXPECT_EQ(file.GetRootElement(), nullptr);
    }
}

TEST(XMLBase, NothingHidesDeepNesting)
{
    GameFolder folder;
    std::string deep;
    for (int i = 0; i < 100000; ++i)
    {
        deep += "<a>";
    }
    for (const char* start : {"<!--><b c='-->", "<1 '>", "<?xml version='><b c=\"'?>", "<b c='\xF0'><!--'>",
                              "<b c='&#x'><!--x41;'>", "<b>&#<!--#65;"})
    {
        folder.Write("deep.xml", start + deep);
        EXPECT_FALSE(XMLBase().Load("deep.xml")) << start;
    }
}

TEST(XMLBase, KeepsWhatIsWholeOfACutFile)
{
    GameFolder folder;
    const std::string whole =
        "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n<!-- x --><a>\n<b name=\"&#x4E2D;中\" c='1'>t</b>"
        "<![CDATA[ z ]]><d/></a>";
    for (size_t size = 0; size < whole.size(); ++size)
    {
        folder.Write("a.xml", whole.substr(0, size));
        XMLBase file;
        EXPECT_FALSE(file.Load("a.xml")) << size;
        EXPECT_TRUE(size <= whole.find(" c=") || FirstName(file) == "中中") << size;
    }
}
