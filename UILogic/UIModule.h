#pragma once

// The interface as a whole, from its widgets to the message box. It needs neither a device nor a window.

// After the scripts and before the first state.
void InitUI();
// In each slow tick.
void UITick();
// After the last state and before the scripts: nobody may ask for a widget afterwards.
void ReleaseUI();
