#pragma once

/// Reports classes whose described values would get lost in a save: a key that is used twice, a class that is never
/// saved, or one that doesn't name the base that remembers them.
void CheckSavedKeys();
