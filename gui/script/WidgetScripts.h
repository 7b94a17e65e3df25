#pragma once

// Lets scripts work on widgets: through "this", the one whose handler runs; through the handles that UIAPI gives them;
// and with the input that caused it all. Handles of widgets that are gone do nothing. Once, after the scripts' start.
void BindWidgetScripts();
