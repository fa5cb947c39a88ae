// Light in the air: sparks, beams, halos. Adds to what lies behind.
like particle
blend add
