/** Until the returned function is called, the browser asks the player before it reloads or closes the page. */
export function holdPage(): () => void {
  const held = new AbortController();
  globalThis.addEventListener?.('beforeunload', (event) => event.preventDefault(), { signal: held.signal });
  return () => held.abort();
}
