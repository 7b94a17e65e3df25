#pragma once

#include <functional>
#include <string>

// Asks in the message box, and calls the function if the player agrees. False while another box is open; then nothing
// is kept. The function keeps its own copies of what it acts on: by the time of the answer, something else may be
// selected. Somebody who waits for the answer hears of a refusal, too.
bool AskPlayer(const std::u16string& text, std::function<void()> yes, std::function<void()> no = {});

// The same for what somebody else wants of him: see IMessageBox::ShowWish.
bool AskForOthers(const std::u16string& text, std::function<void()> yes, std::function<void()> no);

// Tells him something, unless another box is open, and calls the function once he has read it. Without a text there is
// nothing to read, and no box.
void InformPlayer(const std::u16string& text, std::function<void()> then = {});

// The question, if there is one, goes away unanswered. What it is about ends with the state of the game.
void WithdrawQuestion();

// The same when something more urgent needs the box: whoever waits for the answer hears a refusal.
void RefuseQuestion();
