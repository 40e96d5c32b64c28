#pragma once

/// Starts the managers of the whole game, in an order in which each may use those before it. The list stands
/// above them all, in game/Managers.cpp.
void InitialiseManagers();
