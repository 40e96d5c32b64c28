#pragma once

/// Walks through every line and answer of every dialogue, in every language, and reports what players would miss.
void CheckDialogues();
