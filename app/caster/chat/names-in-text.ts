/**
 * Where a text mentions a name as a word of its own, in capitals or not; -1 if it does not. Chinese has no
 * spaces, so only the letters of other words count as part of a word: "Lan" is not in "plan".
 */
export function findName(text: string, name: string): number {
  const literal = name.replace(/[.*+?^${}()|[\]\\]/g, '\\$&');
  return text.search(new RegExp(`(?<![a-z](?=[a-z]))${literal}(?!(?<=[a-z])[a-z])`, 'i'));
}
