/** A text of the game in both languages, to be spread into `say`. */
export type TextPair = readonly [zh: string, en: string];
