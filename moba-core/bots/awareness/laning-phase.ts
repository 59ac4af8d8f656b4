/** Until then a laner lives on its lane. */
export const LANING_UNTIL_SEC = 600;
