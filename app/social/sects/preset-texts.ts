import type { TextPair } from '#shared/text/text-pair';
import { say } from '#ui/language/i18n';

/** What the form for a new sect suggests. Many founders keep it. */
export const SECT_PRESETS = {
  regionTag: ['昆仑仙域', 'Kunlun'],
  motto: ['同心问道，五排连胜，共登仙尊巅峰！', 'One heart, one party, one summit!'],
} satisfies Record<string, TextPair>;

/** Suggested texts are shown in each reader's language; typed ones are not changed. */
export function sectText(text: string): string {
  const preset = Object.values(SECT_PRESETS).find((pair) => pair.includes(text));
  return preset ? say(...preset) : text;
}
