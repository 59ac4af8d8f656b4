/** Shortens a list that is filled again and again. Assigning its `length` would throw its storage away. */
export function truncate(list: unknown[], length: number): void {
  while (list.length > length) list.pop();
}
