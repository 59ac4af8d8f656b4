/** Adds a clause after a comma, if there is one. */
export function and(clause: string | number | undefined): string {
  return clause ? `，${clause}` : '';
}
