/*
 * Gives each stage objective its label and glyph, and formats times for display.
 */
import type { StageObjective } from '#adventure/stage/catalog/stage-records';
import { minutesAndSeconds } from '#shared/text/clock';
import type { TextPair } from '#shared/text/text-pair';
import type { LineGlyphName } from '#ui/ornaments/line-glyphs';

export const OBJECTIVES: Readonly<Record<StageObjective, { label: TextPair; glyph: LineGlyphName }>> = {
  defeat_boss: { label: ['首领讨伐', 'Boss'], glyph: 'crown' },
  escort: { label: ['护卫灵鼎', 'Escort'], glyph: 'shield' },
  survive: { label: ['坚守渡劫', 'Survive'], glyph: 'clock' },
  clear_waves: { label: ['清剿妖波', 'Clear'], glyph: 'sword_clash' },
};

/**
 * Rounds up first, so a countdown reaches zero only when no time is left: 0.3 counts as 1 second,
 * 59.2 as 60.
 */
export function formatClock(seconds: number): string {
  return minutesAndSeconds(Math.ceil(seconds));
}
