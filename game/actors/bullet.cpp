#include "game/actors/bullet.h"

COMPONENT(Bullet, Component)
