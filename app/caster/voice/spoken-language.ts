import type { Locale } from '#shared/text/locale';

/**
 * A Chinese text has more than this share of Chinese characters. An English one may contain a Chinese name.
 */
const LEAST_SHARE = 0.15;

/**
 * The language of the text itself. An exported video keeps its lines when the language of the page is
 * changed.
 */
export function languageOf(text: string): Locale {
  const chinese = text.match(/\p{Script=Han}/gu)?.length ?? 0;
  return chinese > LEAST_SHARE * text.length ? 'zh-CN' : 'en-US';
}
