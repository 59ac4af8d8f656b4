import { I18nCatalog } from '#shared/text/i18n-catalog';
import { DEFAULT_LOCALE, isSupportedLocale, type Locale } from '#shared/text/locale';
import { DICTIONARIES } from '#ui/language/dictionaries';

const LOCALE_KEY = 'vantor_rift_locale';

/** Each by its own name, for a control that chooses one. */
export const LANGUAGES = [
  { value: 'zh-CN', label: '中文' },
  { value: 'en-US', label: 'English' },
] as const;

/** The one translator of the page. */
export const i18n = new I18nCatalog({ locale: storedLocale(), catalog: DICTIONARIES });
markPage(i18n.getLocale());

/** Switches every screen at once, and the next start too. */
export function setLocale(locale: Locale): void {
  i18n.setLocale(locale);
  try {
    localStorage.setItem(LOCALE_KEY, locale);
  } catch {
    // Private windows may refuse: then the choice lasts as long as the page.
  }
  markPage(locale);
}

export function isChinese(): boolean {
  return i18n.getLocale() === 'zh-CN';
}

/** One of a pair of texts, in the language of this moment. Views take theirs from `useI18n`, which redraws them. */
export function say<Text>(zh: Text, en: Text): Text {
  return isChinese() ? zh : en;
}

function storedLocale(): Locale {
  try {
    const stored = localStorage.getItem(LOCALE_KEY);
    return isSupportedLocale(stored) ? stored : DEFAULT_LOCALE;
  } catch {
    return DEFAULT_LOCALE;
  }
}

function markPage(locale: Locale): void {
  if (typeof document !== 'undefined') document.documentElement.lang = locale;
}
