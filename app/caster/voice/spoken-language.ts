import type { Locale } from '#shared/text/locale';

/** A Chinese sentence has more than this share of Chinese characters; an English one may quote a name. */
const LEAST_SHARE = 0.15;

/** Of the words themselves: a film keeps its lines when the page changes its language. */
export function languageOf(text: string): Locale {
  const chinese = text.match(/\p{Script=Han}/gu)?.length ?? 0;
  return chinese > LEAST_SHARE * text.length ? 'zh-CN' : 'en-US';
}
