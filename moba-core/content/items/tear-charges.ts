/** Bonus mana that casting can gather for the tear. */
export const MAX_TEAR_STACKS = 360;

/** Casts in a row that still gather mana. */
export const MAX_TEAR_CHARGES = 4;
