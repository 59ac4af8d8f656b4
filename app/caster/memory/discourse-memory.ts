/*
 * Picks texts from pools and remembers what was used, so that wording, topics and speakers vary. A
 * pick drops entries about missing traits, draws a position that is unused in the current cycle,
 * and prefers a text whose opening and stem are not among the recent ones. Chosen strings are
 * recorded at once and thereby influence later draws from other pools too. Topics and stems with a
 * match time are tracked separately by the clock, and callers have to mark or record them.
 */
import { CASTER_IDS, type CasterId } from '#app/caster/desk/personas';
import type { Speech } from '#app/caster/script/script';

export type LineTemplate<Context> = (context: Context) => string;
/** A feature that not every match has and that some lines mention. */
export type MatchTrait = keyof Speech['speaksOf'];
export type PairRelation = 'rival' | 'ally';
export type ClimaxKind = 'solo_carry' | 'comeback' | 'epic_steal' | 'last_stand' | 'rivalry' | 'coronation';

const KEPT_OPENERS = 8;
const KEPT_STEMS = 14;
const SHORTEST_STEM = 4;
/** If the clock is further back than this, the match has been rewound. */
const REWIND_SEC = 3;

/** Chooses lines so that no text, opening or pattern is repeated soon, and keeps topics apart. */
export class DiscourseMemory {
  lastCasterId: CasterId | null = null;
  /** Features that the match lacks. Lines that mention them are not chosen. */
  missing: readonly MatchTrait[] = [];
  /**
   * Use is remembered by position, so a pool key has to stand for one list in a stable order.
   */
  private readonly pools = new Map<string, { usedCycle: Set<number>; lastIndex: number }>();
  private readonly usedPoems = new Set<number>();
  private readonly usedPairs = new Set<string>();
  private readonly recentOpeners: string[] = [];
  private readonly recentStems: string[] = [];
  private readonly stemLastSec = new Map<string, number>();
  private readonly topicLastSec = new Map<string, number>();
  /**
   * Shared by the draws from pools and poems; it shifts the starting point even when the seed
   * stays the same.
   */
  private seq = 0;

  constructor(private readonly speech: Speech) {}

  /** Uses every entry once before repeating one. There must be at least one entry. */
  pick<Entry>(poolKey: string, entries: readonly Entry[], seed = 0): Entry {
    const fitting = entries.filter((entry) => !this.speaksOfMissing(entry));
    // If every entry mentions something missing, all are allowed again, so that there is still a
    // line to return.
    const pool = fitting.length > 0 ? fitting : entries;
    const entry = pool[pool.length > 1 ? this.draw(poolKey, pool, seed) : 0]!;
    if (typeof entry === 'string') this.recordSpoken(entry);
    return entry;
  }

  pickLine<Context>(
    poolKey: string,
    templates: readonly LineTemplate<Context>[],
    context: NoInfer<Context>,
    seed?: number,
  ): string {
    // Every template is filled in before the choice, because the checks for missing traits and
    // recent openings need the final text. Templates therefore run even when they are not chosen.
    const lines = templates.map((template) => template(context));
    return this.pick(poolKey, lines, seed);
  }

  pickClimaxVerse(kind: ClimaxKind, seed = 0): string {
    return this.pick(`climax_${kind}`, this.speech.climaxVerses[kind], seed);
  }

  pickPoem(seed = 0): string {
    const { usedPoems, speech } = this;
    const { casterVerses: verses } = speech;
    if (usedPoems.size >= verses.length) usedPoems.clear();
    // Poems bypass the normal pick: they are not recorded as spoken and not checked for missing
    // traits.
    const order = walk(Math.abs(Math.floor(seed)) + this.seq++, verses.length);
    const index = order.find((at) => !usedPoems.has(at)) ?? 0;
    usedPoems.add(index);
    return verses[index]!;
  }

  /** The special lines about a pair of heroes are used once per match. */
  consumePairFlavor(heroIdA?: string, heroIdB?: string, relation: PairRelation = 'rival'): string | null {
    // Sorting makes the order of the two heroes irrelevant, so the keys of the pair lines must be
    // sorted too. The relation is part of the used key, so a pair can have one rival line and one
    // ally line.
    const pair = [heroIdA, heroIdB].sort().join('|');
    const lines = this.speech.pairLines.get(pair)?.[relation];
    const line = lines?.[this.seq % lines.length];
    const key = `${pair}|${relation}`;
    if (!line || this.usedPairs.has(key)) return null;
    this.usedPairs.add(key);
    return line;
  }

  canEmitTopic(topic: string, nowSec: number, gapSec: number): boolean {
    // A topic never marked gives Infinity and is free. Marked at 100 with a gap of 30, it is
    // blocked from 97 until 130; an earlier clock counts as a rewind and frees it.
    const sinceSec = nowSec - (this.topicLastSec.get(topic) ?? -Infinity);
    return sinceSec >= gapSec || sinceSec < -REWIND_SEC;
  }

  markTopic(topic: string, nowSec: number): void {
    this.topicLastSec.set(topic, nowSec);
  }

  /** Marks the topic if it is free, and returns whether it was. */
  takeTopic(topic: string, nowSec: number, gapSec: number): boolean {
    const isFree = this.canEmitTopic(topic, nowSec, gapSec);
    if (isFree) this.markTopic(topic, nowSec);
    return isFree;
  }

  recordSpoken(text: string, matchSec?: number): void {
    const opener = this.speech.lineOpener(text);
    const stem = this.speech.lineStem(text);
    if (opener && this.recentOpeners.push(opener) > KEPT_OPENERS) this.recentOpeners.shift();
    // Very short stems are not stored, since unrelated lines could share them.
    if (stem.length < SHORTEST_STEM) return;
    if (this.recentStems.push(stem) > KEPT_STEMS) this.recentStems.shift();
    // A plain pick passes no time, so it affects the check for recent openings but not the timed
    // one for templates.
    if (matchSec !== undefined) this.stemLastSec.set(stem, matchSec);
  }

  hasRecentOpener(text: string): boolean {
    return (
      this.recentOpeners.includes(this.speech.lineOpener(text)) ||
      this.recentStems.includes(this.speech.lineStem(text))
    );
  }

  hasRecentTemplate(text: string, nowSec: number, windowSec = 60): boolean {
    const sinceSec = nowSec - (this.stemLastSec.get(this.speech.lineStem(text)) ?? -Infinity);
    // After a rewind the difference is negative, and the line does not count as recent.
    return sinceSec >= 0 && sinceSec < windowSec;
  }

  recordCaster(casterId: CasterId): void {
    this.lastCasterId = casterId;
  }

  /** Returns the wanted caster, or another one if that caster spoke last. */
  pickAlternateCaster(casterId: CasterId, casters = CASTER_IDS): CasterId {
    // If the list offers nobody else, the wanted caster speaks again.
    const other = casterId === this.lastCasterId ? casters.find((id) => id !== casterId) : undefined;
    this.lastCasterId = other ?? casterId;
    return this.lastCasterId;
  }

  /** Searches all lines of a conversation. */
  private speaksOfMissing(entry: unknown): boolean {
    // Serialising reaches texts nested in objects and arrays. A value that cannot be serialised,
    // such as a function, becomes an empty text.
    const words = JSON.stringify(entry) ?? '';
    return this.missing.some((trait) => this.speech.speaksOf[trait].test(words));
  }

  private draw(poolKey: string, pool: readonly unknown[], seed: number): number {
    const { usedCycle, lastIndex } = this.pools.get(poolKey) ?? {
      usedCycle: new Set<number>(),
      lastIndex: -1,
    };
    if (usedCycle.size >= pool.length) usedCycle.clear();
    const order = walk(Math.abs(Math.floor(seed * 7 + this.seq++ * 13)), pool.length);
    const mayRepeat = usedCycle.size >= pool.length - 1;
    // The last position survives the clearing of a cycle, so a new cycle does not open with the
    // entry that closed the old one. If 2 came last and the walk offers 2, 0, 1, then 0 is tried
    // first.
    const open = order.filter((at) => !usedCycle.has(at) && (mayRepeat || at !== lastIndex));
    const isFresh = (entry: unknown) => typeof entry !== 'string' || !this.hasRecentOpener(entry);
    // Freshness is a preference: if all open texts sound recent, the first open one is taken.
    const index = open.find((at) => isFresh(pool[at])) ?? open[0] ?? order.find((at) => at !== lastIndex)!;
    this.pools.set(poolKey, { usedCycle: usedCycle.add(index), lastIndex: index });
    return index;
  }
}

/**
 * Lists every position once, starting anywhere and wrapping round: walk(5, 3) gives 2, 0, 1. The
 * start must not be negative, hence the Math.abs in the callers.
 */
function walk(start: number, length: number): number[] {
  return Array.from({ length }, (_, step) => (start + step) % length);
}
