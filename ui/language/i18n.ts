import { I18nCatalog } from '#shared/text/i18n-catalog';
import { DEFAULT_LOCALE, isSupportedLocale, type Locale } from '#shared/text/locale';
import { PhraseBook, type Phrases } from '#shared/text/phrase-book';
import { translateBy } from '#shared/text/translate';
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

let wantedLocale = i18n.getLocale();

/** Switches every screen at once, and the next start too. English first fetches its phrases. */
export async function setLocale(locale: Locale): Promise<void> {
  wantedLocale = locale;
  const phrases = locale === 'en-US' ? await englishPhrases() : null;
  if (wantedLocale !== locale) return;
  translateBy(phrases);
  i18n.setLocale(locale);
  try {
    localStorage.setItem(LOCALE_KEY, locale);
  } catch {
    // Private windows may refuse: then the choice lasts as long as the page.
  }
  markPage(locale);
}

/** To be awaited before the first screen: from then on `translate` speaks the stored language. */
export async function readyPhrases(): Promise<void> {
  if (!isChinese()) translateBy(await englishPhrases());
}

export function isChinese(): boolean {
  return i18n.getLocale() === 'zh-CN';
}

/** One of a pair of texts, in the language of this moment. Views take theirs from `useI18n`, which redraws them. */
export function say<Text>(zh: Text, en: Text): Text {
  return isChinese() ? zh : en;
}

/** For catalogs that this floor can't see: from then on their names are known wherever a text mentions them. */
export function knowNames(names: Phrases): void {
  laterNames.push(names);
  phraseBook?.add(names);
}

const laterNames: Phrases[] = [];
let phraseBook: PhraseBook | null = null;

async function englishPhrases(): Promise<PhraseBook | null> {
  try {
    phraseBook ??= new PhraseBook([
      ...(await import('#ui/language/phrases/all-phrases')).PHRASES,
      ...laterNames,
    ]);
  } catch {
    // Without a network, all that is written in both languages is English nonetheless.
  }
  return phraseBook;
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
  if (typeof document === 'undefined') return;
  document.documentElement.lang = locale;
  document.title = locale === 'zh-CN' ? '穹沙冲突 · Vantor Rift' : 'Vantor Rift';
}
