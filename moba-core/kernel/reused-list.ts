/** Shortens a list that is refilled repeatedly. Setting `length` would release its memory. */
export function truncate(list: unknown[], length: number): void {
  while (list.length > length) list.pop();
}
