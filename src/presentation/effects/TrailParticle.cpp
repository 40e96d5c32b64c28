/*
 * Lets a scene choose the kind for each marker.
 */
#include "presentation/effects/TrailParticle.h"

#include "engine/object/Describe.h"

COMPONENT(TrailParticle).field("ParticleType", &TrailParticle::ParticleType);
