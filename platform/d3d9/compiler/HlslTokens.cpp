/*
 * Splits shader text into tokens and finds the way among them. Scanner cuts the source into views,
 * sorts them into code and directives, and drops blanks and comments; HlslTokens then pairs the
 * brackets once, so that searches can leap over a bracketed part in one step. The tokens own no
 * characters: the source must outlive them, and a token's address tells where it stands there. A
 * sign such as "==" is two tokens, and "1.5" is three.
 */
#include "platform/d3d9/compiler/HlslTokens.h"

#include <algorithm>
#include <cctype>
#include <strings.h>
#include <utility>

namespace
{
bool IsWordCharacter(char character)
{
    return std::isalnum(static_cast<unsigned char>(character)) || character == '_';
}

// Goes through a source from front to back. A backslash at the end of a line joins it with the next.
class Scanner
{
public:
    explicit Scanner(std::string_view text) : Rest(text) {}

    HlslSource Run()
    {
        while (!Rest.empty())
        {
            if (!SkipBlank() && !SkipComment())
            {
                TakeToken();
            }
        }
        // The last line may lack a line break, and its directive would be lost without this.
        EndLine();
        return {HlslTokens(std::move(Code)), std::move(Directives)};
    }

private:
    bool SkipBlank()
    {
        // A joint is removed without EndLine, so a directive goes on in the next line.
        size_t joint = Rest.starts_with("\\\n") ? 2 : Rest.starts_with("\\\r\n") ? 3 : 0;
        if (joint == 0 && !std::isspace(static_cast<unsigned char>(Rest.front())))
        {
            return false;
        }
        if (Rest.front() == '\n')
        {
            EndLine();
        }
        Rest.remove_prefix(std::max<size_t>(joint, 1));
        return true;
    }

    bool SkipComment()
    {
        if (Rest.starts_with("//"))
        {
            size_t end = Rest.find('\n');
            // A joint lengthens the comment, too. The line break itself stays for SkipBlank, which
            // ends the line there.
            while (end != Rest.npos && Rest[end - 1 - (Rest[end - 1] == '\r')] == '\\')
            {
                end = Rest.find('\n', end + 1);
            }
            Rest.remove_prefix(std::min(end, Rest.size()));
            return true;
        }
        if (Rest.starts_with("/*"))
        {
            // Starts behind the opening, whose star must not serve for the closing as well. Line
            // breaks inside are swallowed, so a directive goes on behind the comment.
            size_t end = Rest.find("*/", 2);
            Rest.remove_prefix(end == Rest.npos ? Rest.size() : end + 2);
            return true;
        }
        return false;
    }

    void TakeToken()
    {
        size_t length = 1;
        if (IsWordCharacter(Rest.front()))
        {
            length = size_t(std::ranges::find_if_not(Rest, IsWordCharacter) - Rest.begin());
        }
        else if (Rest.front() == '"')
        {
            length = MeasureQuote();
        }
        // "#" opens a directive only as the first token of a line; what follows belongs to it
        // until EndLine.
        InDirective = InDirective || (AtLineStart && Rest.front() == '#');
        AtLineStart = false;
        (InDirective ? Directive : Code).push_back(Rest.substr(0, length));
        Rest.remove_prefix(length);
    }

    // It ends with its line at the latest.
    size_t MeasureQuote() const
    {
        size_t end = 1;
        while (end < Rest.size() && Rest[end] != '"' && Rest[end] != '\n')
        {
            bool hidesNext = Rest[end] == '\\' && Rest.substr(end + 1, 1) != "\n";
            end += hidesNext ? 2 : 1;
        }
        return end < Rest.size() ? end + (Rest[end] == '"') : Rest.size();
    }

    void EndLine()
    {
        if (!Directive.empty())
        {
            Directives.push_back(std::exchange(Directive, {}));
        }
        InDirective = false;
        AtLineStart = true;
    }

    std::string_view Rest;
    std::vector<std::string_view> Code, Directive;
    std::vector<std::vector<std::string_view>> Directives;
    bool InDirective = false, AtLineStart = true;
};
}

HlslTokens::HlslTokens(std::vector<std::string_view> tokens) : Tokens(std::move(tokens)), Ends(Tokens.size())
{
    std::vector<size_t> open;
    for (size_t i = 0; i < Tokens.size(); ++i)
    {
        // Ends holds the place to go on from behind each token: in "f ( a ) ;" the bracket at 1
        // gives 4. A bracket that is not closed reaches to the end.
        Ends[i] = i + 1;
        if (Tokens[i] == "(" || Tokens[i] == "[" || Tokens[i] == "{")
        {
            Ends[i] = Tokens.size();
            open.push_back(i);
        }
        else if ((Tokens[i] == ")" || Tokens[i] == "]" || Tokens[i] == "}") && !open.empty())
        {
            Ends[open.back()] = i + 1;
            open.pop_back();
        }
    }
}

bool HlslTokens::IsWord(size_t token) const
{
    std::string_view text = (*this)[token];
    return !text.empty() && IsWordCharacter(text.front()) && !std::isdigit(static_cast<unsigned char>(text.front()));
}

bool HlslTokens::IsOneOf(size_t token, std::initializer_list<std::string_view> words) const
{
    std::string_view text = (*this)[token];
    return std::ranges::any_of(
        words, [text](std::string_view word)
        { return text.size() == word.size() && strncasecmp(text.data(), word.data(), word.size()) == 0; });
}

size_t HlslTokens::Find(size_t token, std::string_view signs) const
{
    // The token is compared before it is skipped, so an opening bracket can itself be found;
    // without a match the result is the number of tokens.
    while (token < Tokens.size() && (Tokens[token].size() != 1 || signs.find(Tokens[token].front()) == signs.npos))
    {
        token = Skip(token);
    }
    return std::min(token, Tokens.size());
}

size_t HlslTokens::FindInDeclaration(size_t token, const std::string& signs) const
{
    // Annotations have "=" and ";" of their own: in "float a < int n = 1; > = 2;" the search for
    // "=" gives the second.
    for (token = Find(token, signs + "<"); (*this)[token] == "<"; token = Find(token, signs + "<"))
    {
        token = Find(token, ">");
    }
    return token;
}

std::string HlslTokens::Join(size_t from, size_t to) const
{
    std::string text;
    for (; from < to; ++from)
    {
        // The blank keeps words apart, also from what a caller appends: AddValuesOf puts the
        // prefix right behind the type.
        text.append((*this)[from]).append(" ");
    }
    return text;
}

HlslSource HlslSource::Read(std::string_view text)
{
    return Scanner(text).Run();
}
