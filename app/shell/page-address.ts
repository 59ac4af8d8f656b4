const query = new URLSearchParams(globalThis.location?.search);

/** If set, the start screen is skipped and a match starts. The value is the mode. */
export const hasAutostart = Boolean(query.get('autostart'));

/** Options for tools and tests. They are ignored without `autostart`. */
export const pageOptions = hasAutostart ? query : new URLSearchParams();

/** Makes local matches record damage traces, and the view show the cost of its frames. */
export const isDebugPageMode = ['damage', 'combat', 'perf'].includes(query.get('debug') ?? '');
