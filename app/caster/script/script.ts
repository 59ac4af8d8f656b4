import type { CASTER_SCRIPT } from '#app/caster/script/zh/caster-script';
import type { CHAT_SCRIPT } from '#app/caster/script/zh/chat-script';
import type { SPEECH } from '#app/caster/script/zh/speech';
import type { Locale } from '#shared/text/locale';

/*
 * The words of the commentary, kept apart from its rules: a folder for each language. Rules hand over facts and never
 * build a sentence. The Chinese folder is the model of the others, and its types say what they must hold.
 */

export type Speech = typeof SPEECH;
export type CasterScript = typeof CASTER_SCRIPT;
export type ChatScript = typeof CHAT_SCRIPT;

/** Only the wanted language is fetched. */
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
