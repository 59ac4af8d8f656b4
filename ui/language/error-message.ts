import { DEFAULT_LOCALE } from '#shared/text/locale';
import type { MessageParams } from '#shared/text/message-format';
import { i18n } from '#ui/language/i18n';

/** The message that a player sees for a server's error code, in the selected language. */
export function errorMessage(code: number, params?: MessageParams): string {
  const key = `error.${code}`;
  return i18n.has(key) || i18n.has(key, DEFAULT_LOCALE)
    ? i18n.t(key, params)
    : i18n.t('error.unknown', { code });
}
