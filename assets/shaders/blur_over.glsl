// A soft copy of a picture over another one, as far as it covers it.
like blur
blend alpha
