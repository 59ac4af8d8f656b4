import { useSyncExternalStore } from 'react';
import { translate } from '#shared/text/translate';
import { i18n, say } from '#ui/language/i18n';

/**
 * The player's language, for a view that is drawn again when it changes: `say('商城', 'Store')` for its own texts,
 * `translate(text)` for a Chinese one that it was handed, `t(key)`.
 */
export function useI18n() {
  const locale = useSyncExternalStore(i18n.onChange, i18n.getLocale, i18n.getLocale);
  return { t: i18n.t, tc: i18n.tc, say, translate, locale, zh: locale === 'zh-CN' };
}
