/*
 * Writes the game's words into two files of the language folder: a short list in UTF-16 and a
 * table of named texts in XML. Both are constants in the code, and WriteTexts puts them out
 * unchanged.
 */
#include "practice/Texts.h"

#include "practice/Content.h"

namespace
{
// Starts with a byte order mark. Each row is a name, a tab and the text, and ends with CR and LF.
constexpr std::u16string_view Lines = u"\xFEFF"
                                      u"Ok\tOK\r\n"
                                      u"Cancel\tCancel\r\n";

// The words for times stand between and after numbers, as in "1 h 5 min 9 s".
constexpr std::string_view Xml = R"xml(<?xml version="1.0" encoding="UTF-8"?>
<Texts>
    <Text name="WStringNull" string="(no text)"/>
    <Text name="Hour" string=" h "/>
    <Text name="Minute" string=" min "/>
    <Text name="Second" string=" s"/>
    <Text name="SspndPrice" string="Price"/>
    <Text name="LineIDNum" string="Line {%LineIDNum%}"/>
    <Text name="VerifyAccount" string="Logging in. {%} seconds are left."/>
    <Text name="ServerNotOpen" string="The login server does not answer."/>
    <Text name="AccountError" string="The account or the password is wrong."/>
    <Text name="AccountUnuse" string="The account cannot be used now."/>
    <Text name="IPUnuse" string="Nobody can log in from this address."/>
    <Text name="MACNotMatch" string="The account belongs to another computer."/>
    <Text name="VersionError" string="The server needs another version of the game."/>
    <Text name="RefreshBrowser" string="Start the game again to log in."/>
    <Text name="DisconnectServer" string="The connection to the server was lost."/>
    <Text name="ExitGame" string="Do you want to leave the game? It closes in %second% seconds."/>
</Texts>
)xml";
}

void WriteTexts(const std::filesystem::path& localization)
{
    // WriteContent takes bytes, so the number of characters is doubled: the 7 of the first row
    // become 14 bytes.
    WriteContent(localization / "Text/Message.dat", {reinterpret_cast<const char*>(Lines.data()), Lines.size() * 2});
    WriteContent(localization / "Text/Message.xml", Xml);
}
