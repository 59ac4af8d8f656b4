/*
 * Turns cues into SubRip subtitles and a highlight's title into the start of a file name.
 */
import { CASTER_PERSONAS } from '#app/caster/desk/personas';
import type { HighlightExportCue } from '#app/replays/export/export-cues';

const LONGEST_TITLE = 18;

export function buildCueSrt(cues: readonly HighlightExportCue[]): string {
  const entryOf = ({ startSec, endSec, speakerId, text }: HighlightExportCue, index: number) =>
    `${index + 1}\n${timeOf(startSec)} --> ${timeOf(endSec)}\n${CASTER_PERSONAS[speakerId].nameZh}：${text}\n`;
  return cues.map(entryOf).join('\n');
}

/** The beginning of the names of a highlight's files. */
export function fileStemOf(title: string): string {
  // If no permitted character remains, the name ends in highlight.
  return `穹沙冲突_${title.replace(/[^\u4e00-\u9fa5\w-]/g, '').slice(0, LONGEST_TITLE) || 'highlight'}`;
}

function timeOf(seconds: number): string {
  // Reads the seconds as a time after midnight UTC: 83.456 becomes 00:01:23,456. Values must stay
  // below 24 hours, where the clock starts again.
  return new Date(Math.round(seconds * 1000)).toISOString().slice(11, 23).replace('.', ',');
}
