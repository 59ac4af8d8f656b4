import type { CASTER_SCRIPT } from '#app/caster/script/zh/caster-script';
import type { CHAT_SCRIPT } from '#app/caster/script/zh/chat-script';
import type { SPEECH } from '#app/caster/script/zh/speech';
import type { Locale } from '#shared/text/locale';

/*
 * The texts of the commentary, with one folder for each language. Rules pass facts and never build sentences
 * themselves. The types of the Chinese texts define what every language must contain.
 */

export type Speech = typeof SPEECH;
export type CasterScript = typeof CASTER_SCRIPT;
export type ChatScript = typeof CHAT_SCRIPT;

/** Loads only the texts of the wanted language. */
export async function loadCasterScript(locale: Locale): Promise<CasterScript> {
  return locale === 'zh-CN'
    ? (await import('#app/caster/script/zh/caster-script')).CASTER_SCRIPT
    : (await import('#app/caster/script/en/caster-script')).CASTER_SCRIPT;
}

export async function loadChatScript(locale: Locale): Promise<ChatScript> {
  return locale === 'zh-CN'
    ? (await import('#app/caster/script/zh/chat-script')).CHAT_SCRIPT
    : (await import('#app/caster/script/en/chat-script')).CHAT_SCRIPT;
}
