import type { PhraseBook } from '#shared/text/phrase-book';

let book: PhraseBook | null = null;

/**
 * A ready Chinese text (of the rules, a host, a catalog or the server) in the language of this moment. Call it where
 * the text is shown, and never with what a player typed.
 */
export function translate(text: string): string {
  return book ? book.translate(text) : text;
}

/** For what looks different when it isn't Chinese. */
export function isTranslated(): boolean {
  return book !== null;
}

/** Without a book, texts stay Chinese. */
export function translateBy(phrases: PhraseBook | null): void {
  book = phrases;
}
