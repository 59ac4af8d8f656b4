/*
 * Writes casters' lines as SubRip text and makes file names for a highlight.
 */
import { CASTER_PERSONAS } from '#app/caster/desk/personas';
import type { HighlightExportCue } from '#app/replays/export/export-cues';
import { translate } from '#shared/text/translate';
import { say } from '#ui/language/i18n';

const LONGEST_TITLE = 18;

export function buildCueSrt(cues: readonly HighlightExportCue[]): string {
  const entryOf = ({ startSec, endSec, speakerId, text }: HighlightExportCue, index: number) =>
    `${index + 1}\n${timeOf(startSec)} --> ${timeOf(endSec)}\n${translate(CASTER_PERSONAS[speakerId].nameZh)}${say('：', ': ')}${text}\n`;
  return cues.map(entryOf).join('\n');
}

/** Returns the first part of the file names for a highlight. */
export function fileStemOf(title: string): string {
  // Keeps common Chinese characters, word characters and hyphens, and cuts only afterwards.
  return `${say('穹沙冲突', 'Vantor-Rift')}_${title.replace(/[^\u4e00-\u9fa5\w-]/g, '').slice(0, LONGEST_TITLE) || 'highlight'}`;
}

/**
 * Cuts the time of day out of an ISO date, which holds below 24 hours: 61.9996 s becomes
 * 00:01:02,000.
 */
function timeOf(seconds: number): string {
  return new Date(Math.round(seconds * 1000)).toISOString().slice(11, 23).replace('.', ',');
}
