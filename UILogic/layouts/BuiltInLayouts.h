#pragma once

// Hands the layouts of this folder to the loader, for the windows that the content has none for. Their templates, whose
// names begin with BuiltIn_, may stand in the content, too: the others look like the message box, which must be there.
void AddBuiltInLayouts();
