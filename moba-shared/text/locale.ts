export const SUPPORTED_LOCALES = ['zh-CN', 'en-US'] as const;
export type Locale = (typeof SUPPORTED_LOCALES)[number];

/** The language of a first start, and the one that speaks where another has no text. */
export const DEFAULT_LOCALE: Locale = 'zh-CN';

export function isSupportedLocale(value: unknown): value is Locale {
  return SUPPORTED_LOCALES.includes(value as Locale);
}
