/*
 * Registers the frog king's interface, whose methods are left to subclasses.
 */
#include "game/bosses/fat_frog_boss.h"

COMPONENT(FatFrogBoss, Component)
