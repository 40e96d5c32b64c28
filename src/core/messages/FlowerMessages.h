#pragma once

#include "core/bus/Messenger.h"

#include <string>

// Flowers that bees turn into fruits, and whoever counts them.

class IPollinatedFlower {
public:
    virtual ~IPollinatedFlower() = default;

    virtual std::string identifier() const = 0;
    /// A bee has been there: it is a fruit.
    virtual bool isComplete() const = 0;
    /// Its tree was shaken, and drops what is complete.
    virtual void OnTreeShakeComplete() = 0;
};

/// A flower has become a fruit, and asks whether that was the last one.
struct NFlowerFruitCompleted : IMessage {
    IPollinatedFlower* beePollinatingZone = nullptr;
    bool isCollectionComplete = false; // the answer
};

/// A fruit has gone, and the flower that it was.
struct NFlowerFruitDestroyed : IMessage {
    IPollinatedFlower* beePollinatingZone = nullptr; // may be none
};
