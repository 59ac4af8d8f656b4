import type { MailParams } from '#shared/account-api/mail';
import { i18n, say } from '#ui/language/i18n';

/** Returns the title or text of a mail in the current language. */
export function mailText(key: string, params: MailParams = {}): string {
  const filling = Object.entries(params).map(
    ([name, value]) => [name, typeof value === 'object' ? say(value.zh, value.en) : value] as const,
  );
  return i18n.t(key, Object.fromEntries(filling));
}
