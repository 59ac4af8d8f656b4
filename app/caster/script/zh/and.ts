/** A further clause, if there is one. */
export function and(clause: string | number | undefined): string {
  return clause ? `，${clause}` : '';
}
