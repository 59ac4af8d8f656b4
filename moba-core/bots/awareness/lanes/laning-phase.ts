/** Until then, laners stay in their lane. */
export const LANING_UNTIL_SEC = 600;
