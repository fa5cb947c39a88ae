// Standard surfaces that let see what lies behind: ghosts, glass, doors that fade.
like standard
blend alpha
depth write
