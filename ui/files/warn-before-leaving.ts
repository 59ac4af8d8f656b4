/**
 * Makes the browser ask the player before it reloads or closes the page, until the returned function is
 * called.
 */
export function warnBeforeLeaving(): () => void {
  const held = new AbortController();
  globalThis.addEventListener?.('beforeunload', (event) => event.preventDefault(), { signal: held.signal });
  return () => held.abort();
}
