#pragma once

/// The program ends as if it were left, and can begin anew: only what it has saved stays, and where its folders are.
void Restart();
