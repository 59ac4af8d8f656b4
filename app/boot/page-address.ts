const query = new URLSearchParams(globalThis.location?.search);

/** Skips the gate and starts a match: its value names the mode. */
export const hasAutostart = Boolean(query.get('autostart'));

/** What tools and tests ask of the page; it counts only beside `autostart`. */
export const pageWishes = hasAutostart ? query : new URLSearchParams();

/** Local matches then trace their damage, and the view shows what its frames cost. */
export const isDebugPageMode = ['damage', 'combat', 'perf'].includes(query.get('debug') ?? '');
