#pragma once

/// Looks for what makes a file unreadable, or lets it say something else than it seems to: a missing comma, a key that
/// stands twice, a copy that kept its original's `guid`. False when some file can't be read: the rest leans on it, and
/// is better checked when it is mended.
bool CheckPages();
