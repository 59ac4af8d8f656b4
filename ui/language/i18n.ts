import { I18nCatalog } from '#shared/text/i18n-catalog';
import { DEFAULT_LOCALE, isSupportedLocale, type Locale } from '#shared/text/locale';
import { PhraseBook, type Phrases } from '#shared/text/phrase-book';
import { translateBy } from '#shared/text/translate';
import { DICTIONARIES } from '#ui/language/dictionaries';

const LOCALE_KEY = 'vantor_rift_locale';

/** Each language is listed under its own name, for the control that selects one. */
export const LANGUAGES = [
  { value: 'zh-CN', label: '中文' },
  { value: 'en-US', label: 'English' },
] as const;

/** The page's only translator. */
export const i18n = new I18nCatalog({ locale: storedLocale(), catalog: DICTIONARIES });
markPage(i18n.getLocale());

let wantedLocale = i18n.getLocale();

/**
 * Switches every screen at once and stores the choice for the next start. English first has to load its
 * phrases.
 */
export async function setLocale(locale: Locale): Promise<void> {
  wantedLocale = locale;
  const phrases = locale === 'en-US' ? await englishPhrases() : null;
  if (wantedLocale !== locale) return;
  translateBy(phrases);
  i18n.setLocale(locale);
  try {
    localStorage.setItem(LOCALE_KEY, locale);
  } catch {
    // Private windows may refuse to store anything. The choice then lasts until the page is closed.
  }
  markPage(locale);
}

/** Await this before the first screen is shown, so that `translate` already knows the stored language. */
export async function loadPhrases(): Promise<void> {
  if (!isChinese()) translateBy(await englishPhrases());
}

export function isChinese(): boolean {
  return i18n.getLocale() === 'zh-CN';
}

/**
 * Picks one of two texts by the selected language. When it changes, views that call `useI18n` are rendered again,
 * with what is inside them. The app does that for each screen; windows above it and memoized views must call it, too.
 */
export function say<Text>(zh: Text, en: Text): Text {
  return isChinese() ? zh : en;
}

/**
 * Adds names from catalogs that this floor may not import, so that `translate` finds them inside longer
 * texts.
 */
export function addNames(names: Phrases): void {
  addedNames.push(names);
  phraseBook?.add(names);
}

const RETRY_MS = 3000;

const addedNames: Phrases[] = [];
let phraseBook: PhraseBook | null = null;
let retry: ReturnType<typeof setTimeout> | undefined;

async function englishPhrases(): Promise<PhraseBook | null> {
  try {
    phraseBook ??= new PhraseBook([
      ...(await import('#ui/language/phrases/all-phrases')).PHRASES,
      ...addedNames,
    ]);
  } catch {
    // Until the phrases can be loaded, only texts that are written in both languages in the code are English.
    clearTimeout(retry);
    retry = setTimeout(loadPhrasesAgain, RETRY_MS);
  }
  return phraseBook;
}

async function loadPhrasesAgain(): Promise<void> {
  if (isChinese() || !(await englishPhrases()) || isChinese()) return;
  translateBy(phraseBook);
  i18n.tellListeners();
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
  // An installed app keeps the name in this file.
  document
    .querySelector('link[rel=manifest]')
    ?.setAttribute('href', locale === 'zh-CN' ? '/manifest.webmanifest' : '/manifest.en.webmanifest');
}
