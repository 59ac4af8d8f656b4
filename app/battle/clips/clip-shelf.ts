import { clamp } from '#core/kernel/geometry';

export interface DvrClip {
  id: string;
  url: string;
  blob: Blob;
  mimeType: string;
  startMatchSec: number;
  endMatchSec: number;
  /** Length of the recording. Time during which the match was paused is not included. */
  durationRealSec: number;
}

export type Film = Pick<DvrClip, 'blob' | 'startMatchSec' | 'endMatchSec' | 'durationRealSec'>;

export interface ClipAnswer {
  clip: DvrClip;
  /** Position in the clip at which the requested part of the match begins. */
  offsetRealSec: number;
}

export interface MatchStretch {
  startSec: number;
  endSec: number;
  /** What it is about, and what a clip of it has to show. */
  momentSec: number;
}

/** How long before the moment itself a highlight starts. */
export const LEAD_SEC = 6;
const LOOSE_CLIPS = 6;
const SHORTEST_SPAN_SEC = 0.5;
const LATEST_OFFSET = 0.75;

/** Finished clips, found by match time. Keeps the newest ones and all clips that belong to a highlight. */
export class ClipShelf {
  private clips: DvrClip[] = [];
  /** Highlights close together share a clip. */
  private readonly pinnedByHighlightId = new Map<string, DvrClip>();
  private nextClipSeq = 1;

  add(film: Film): DvrClip {
    const clip = {
      ...film,
      id: `dvr_${this.nextClipSeq++}`,
      url: URL.createObjectURL(film.blob),
      mimeType: film.blob.type,
      endMatchSec: Math.max(film.startMatchSec + SHORTEST_SPAN_SEC, film.endMatchSec),
    };
    this.clips.push(clip);
    const pinned = new Set(this.pinnedByHighlightId.values());
    this.drop(this.clips.filter((kept) => !pinned.has(kept)).slice(0, -LOOSE_CLIPS));
    return clip;
  }

  /**
   * Returns the clip that shows the moment with the most footage around it, and keeps it for the highlight. A
   * highlight may grow, as when a kill becomes a triple kill. Then its earlier clip no longer shows the moment.
   */
  take(stretch: MatchStretch, highlightId = ''): ClipAnswer | undefined {
    const pinned = this.pinnedByHighlightId.get(highlightId);
    const clip = pinned && shows(pinned, stretch) ? pinned : this.bestFor(stretch);
    if (clip && highlightId) this.pinnedByHighlightId.set(highlightId, clip);
    return clip && { clip, offsetRealSec: computeOffsetSec(clip, stretch.startSec) };
  }

  clear(): void {
    this.drop(this.clips);
    this.pinnedByHighlightId.clear();
  }

  private bestFor(stretch: MatchStretch): DvrClip | undefined {
    const overlapOf = ({ startMatchSec, endMatchSec }: DvrClip) =>
      Math.min(endMatchSec, stretch.endSec) - Math.max(startMatchSec, stretch.startSec);
    return this.clips
      .filter((clip) => shows(clip, stretch))
      .sort((a, b) => overlapOf(a) - overlapOf(b))
      .at(-1);
  }

  private drop(dropped: readonly DvrClip[]): void {
    for (const { url } of dropped) URL.revokeObjectURL(url);
    this.clips = this.clips.filter((clip) => !dropped.includes(clip));
  }
}

function shows({ startMatchSec, endMatchSec }: DvrClip, { momentSec }: MatchStretch): boolean {
  return startMatchSec <= momentSec && momentSec <= endMatchSec;
}

function computeOffsetSec({ startMatchSec, endMatchSec, durationRealSec }: DvrClip, timeSec: number): number {
  const fraction = clamp((timeSec - startMatchSec) / (endMatchSec - startMatchSec), 0, LATEST_OFFSET);
  return Math.round(fraction * durationRealSec * 10) / 10;
}
