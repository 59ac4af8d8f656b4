/*
 * Supplies the texts of a stage: the label and glyph of its objective, its briefing and its clock.
 */
import type { StageDefinition, StageObjective } from '#adventure/stage/catalog/stage-records';
import { minutesAndSeconds } from '#shared/text/clock';
import type { TextPair } from '#shared/text/text-pair';
import { say } from '#ui/language/i18n';
import type { LineGlyphName } from '#ui/ornaments/line-glyphs';

export const OBJECTIVES: Readonly<Record<StageObjective, { label: TextPair; glyph: LineGlyphName }>> = {
  defeat_boss: { label: ['首领讨伐', 'Boss'], glyph: 'crown' },
  escort: { label: ['护卫灵鼎', 'Escort'], glyph: 'shield' },
  survive: { label: ['坚守渡劫', 'Survive'], glyph: 'clock' },
  clear_waves: { label: ['清剿妖波', 'Clear'], glyph: 'sword_clash' },
};

/** The description of the stage without the names of keys, which phones do not have. */
export function briefingOf({ descZh, descEn }: StageDefinition): string {
  // The phrases with Space must go before the bare word, or "Space 闪避" would turn into "闪避 闪避".
  return say(descZh, descEn)
    .replaceAll('Q/W/E/R', say('神通', 'skill'))
    .replace(/Space\s*闪避/gi, '闪避')
    .replace(/ with Space\b/gi, '')
    .replace(/\bSpace\b/gi, say('闪避', 'Dodge'));
}

export function formatClock(seconds: number): string {
  // Rounded up, so that a countdown with 0.2 seconds left still counts as one second.
  return minutesAndSeconds(Math.ceil(seconds));
}
