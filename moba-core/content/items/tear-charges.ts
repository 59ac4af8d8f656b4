/** Maximum bonus mana that a mana item gains from casts. */
export const MAX_TEAR_STACKS = 360;

/** Number of casts in quick succession that still add mana. */
export const MAX_TEAR_CHARGES = 4;
