#pragma once

// Whether OpenGL has no card and draws on the processor. Its context is current.
bool DrawsInSoftware();
