import type { PhraseBook } from '#shared/text/phrase-book';

let book: PhraseBook | null = null;

/**
 * Translates a complete Chinese text (of the rules, a host, a catalog or the server) into the current
 * language. Call it where the text is displayed, and never for text typed by players.
 */
export function translate(text: string): string {
  return book ? book.translate(text) : text;
}

/** Chooses between the two languages of a text. The second one may be unknown. */
export function tell(zh: string, en?: string): string {
  return book ? (en ?? book.translate(zh)) : zh;
}

/** For displays that need a different layout if the language is not Chinese. */
export function isTranslated(): boolean {
  return book !== null;
}

/** Without a phrase book, texts remain Chinese. */
export function translateBy(phrases: PhraseBook | null): void {
  book = phrases;
}
