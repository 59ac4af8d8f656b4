import { useSyncExternalStore } from 'react';
import { isTranslated, translate } from '#shared/text/translate';
import { i18n, say } from '#ui/language/i18n';

/**
 * The selected language for a view, which renders again when the language changes: `say('商城', 'Store')` for
 * the view's own texts, `translate(text)` for ready-made Chinese ones, `t(key)` for those of the
 * dictionaries.
 */
export function useI18n() {
  const locale = useSyncExternalStore(i18n.onChange, i18n.getLocale, i18n.getLocale);
  // The phrases may arrive after the language was selected.
  useSyncExternalStore(i18n.onChange, isTranslated, isTranslated);
  return { t: i18n.t, tc: i18n.tc, say, translate, locale, zh: locale === 'zh-CN' };
}
