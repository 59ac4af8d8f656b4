/** Whether one of the texts contains what was typed into a search field. */
export function isFoundBy(search: string, texts: readonly (string | undefined)[]): boolean {
  const sought = search.trim().toLowerCase();
  return texts.some((text) => text?.toLowerCase().includes(sought));
}
