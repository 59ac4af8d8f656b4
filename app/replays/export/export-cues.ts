import type { CasterSequenceLine } from '#app/caster/voice/line-player';

/** A caster's line with its start and end in the video. */
export type HighlightExportCue = CasterSequenceLine;

export interface CueFitResult {
  effectiveCues: HighlightExportCue[];
  effectiveDurationSec: number;
  /** Playback rate of each voice. */
  rates: Map<string, number>;
  /** Lines whose voice was left out to keep the video short enough. */
  omitted: Set<string>;
}

/** When the highlight's main moment comes, as a share of the video's length. */
export const CLIMAX_FRACTION = 0.34;

type Voices = ReadonlyMap<string, { duration: number }>;

const LONGEST_FILM_SEC = 28;
const MARGIN_SEC = { head: 0.22, tail: 0.55 };
const RELAXED = { mostRate: 1.06, gapSec: 0.18 };
const HURRIED = { mostRate: 1.12, gapSec: 0.08 };
/** A voice that exceeds its slot by the first factor is sped up until it exceeds it only by the second. */
const OVERRUN = { tolerated: 1.12, aimedAt: 1.06 };

/**
 * Arranges the voices one after the other, which may extend the video. If it becomes too long, voices are
 * played faster, and then the longest ones are left out.
 */
export function fitExportCues(
  cues: readonly HighlightExportCue[],
  durationSec: number,
  voices: Voices,
): CueFitResult {
  const limitSec = Math.max(LONGEST_FILM_SEC, durationSec);
  const omitted = new Set<string>();
  const layOut = ({ mostRate, gapSec }: typeof RELAXED): CueFitResult => {
    const rates = new Map<string, number>();
    let cursorSec = MARGIN_SEC.head;
    const effectiveCues = cues.map((cue) => {
      const voiceSec = omitted.has(cue.id) ? 0 : (voices.get(cue.id)?.duration ?? 0);
      const slotSec = Math.max(0.1, spanOf(cue));
      const rate =
        voiceSec > slotSec * OVERRUN.tolerated
          ? Math.min(mostRate, voiceSec / (slotSec * OVERRUN.aimedAt))
          : 1;
      if (voiceSec > 0) rates.set(cue.id, rate);
      const startSec = voiceSec > 0 ? cursorSec : Math.max(cue.startSec, cursorSec);
      const endSec = startSec + (voiceSec > 0 ? voiceSec / rate : slotSec);
      cursorSec = endSec + gapSec;
      return { ...cue, startSec, endSec };
    });
    const neededSec = Math.ceil(((effectiveCues.at(-1)?.endSec ?? 0) + MARGIN_SEC.tail) * 10) / 10;
    return { effectiveCues, effectiveDurationSec: Math.max(durationSec, neededSec), rates, omitted };
  };

  let fit = layOut(RELAXED);
  if (fit.effectiveDurationSec > limitSec) fit = layOut(HURRIED);
  while (fit.rates.size > 0 && fit.effectiveDurationSec > limitSec) {
    const voiced = fit.effectiveCues.filter(({ id }) => fit.rates.has(id));
    omitted.add(voiced.reduce((longest, cue) => (spanOf(cue) > spanOf(longest) ? cue : longest)).id);
    fit = layOut(HURRIED);
  }
  if (fit.rates.size > 0) return fit;
  return { ...fit, effectiveCues: fitCuesToDuration(cues, durationSec), effectiveDurationSec: durationSec };
}

/** Removes lines that start after the end of the video and shortens the last one if necessary. */
export function fitCuesToDuration(
  cues: readonly HighlightExportCue[],
  durationSec: number,
): HighlightExportCue[] {
  return cues
    .filter(({ startSec }) => startSec < durationSec)
    .map((cue) => ({ ...cue, endSec: Math.min(cue.endSec, durationSec) }));
}

export function activeCueAt(
  cues: readonly HighlightExportCue[],
  timeSec: number,
): HighlightExportCue | undefined {
  return cues.findLast(({ startSec, endSec }) => startSec <= timeSec && timeSec <= endSec);
}

export function spanOf({ startSec, endSec }: HighlightExportCue): number {
  return endSec - startSec;
}
