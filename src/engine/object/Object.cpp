#include "engine/object/Object.h"

static int64_t lastInstanceId = 0; // goes on over resets: never given twice

Object::Object() : _life(new Life{this}), _instanceId(++lastInstanceId) {}

Object::~Object()
{
    EndLife();
    if (--_life->holders == 0)
        delete _life;
}
