import {
  blankMemory,
  blankUnit,
  type UnitMemory,
  type ViewMoment,
  viewEntity,
} from '#battle/client/entity-view';
import type { MatchRoster } from '#battle/client/match-roster';
import {
  type BufferedEntity,
  type BufferedSnapshot,
  findEntity,
  type SnapshotBuffer,
} from '#battle/client/snapshot-buffer';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { EntityKind } from '#shared/wire/wire-enums';

/** Number of samples that remain valid after further ones are taken. */
const BANKS = 4;
/** Units do not move farther than this between two frames, except by teleporting. */
const TELEPORT_DISTANCE = 600;
/** Units that are gone are forgotten once so many have gathered. */
const FORGET_ABOVE = 64;
/** Looking through all of them in every sample would cost more than it frees. */
const FORGET_EVERY_SAMPLES = 60;
/** Some seconds on the fastest screen: a burn still hurts when the monster behind it is gone. */
const FORGET_AFTER_SAMPLES = 1200;
const FULL_TURN = Math.PI * 2;

interface UnitTrack {
  readonly memory: UnitMemory;
  /** One record for each bank, made when the bank first needs it. */
  readonly records: InterpolatedUnit[];
  latest: InterpolatedUnit;
  /** Number of the last sample that had the unit. */
  sampleNo: number;
  /** Of the last frame that had it. */
  tick: number;
}

export type SeenHero = Pick<UnitTrack, 'latest' | 'tick'>;

/** Which match the units belong to. */
export interface SampledMatch {
  readonly roster: MatchRoster;
  readonly matchModeId: string | undefined;
  readonly matchMapId: string | undefined;
}

/**
 * Calculates the units at any moment within the buffered frames: positions are interpolated between two
 * frames, everything else is taken from the earlier one. Runs in every display frame, and allocates only
 * for new units.
 */
export class UnitSampler {
  private readonly tracks = new Map<number, UnitTrack>();
  private readonly lists: InterpolatedUnit[][] = Array.from({ length: BANKS }, () => []);
  private bank = 0;
  private sampleNo = 0;
  /** A frame has been shown since the last `clear`. */
  hasSampled = false;
  /** What the last sample was taken from: the frame at or before its moment. */
  frame: BufferedSnapshot | undefined;
  private readonly moment: ViewMoment = {
    frameMs: 0,
    revision: 0,
    renderMs: 0,
    modeId: undefined,
    mapId: undefined,
  };

  /**
   * The list and its records are written again four samples later. Until the first frame after a reconnect or
   * a jump arrives, the last list stays.
   */
  sample(buffer: SnapshotBuffer, renderMs: number, match: SampledMatch): InterpolatedUnit[] {
    const index = Math.max(0, indexAt(buffer, renderMs));
    const older = buffer.at(index);
    this.frame = older;
    if (!older) return this.lists[this.bank]!;
    this.bank = (this.bank + 1) % BANKS;
    this.sampleNo++;
    const list = this.lists[this.bank]!;
    this.hasSampled = true;
    const { moment } = this;
    moment.frameMs = older.serverTimeMs;
    moment.revision = older.revision;
    moment.renderMs = renderMs;
    moment.modeId = match.matchModeId;
    moment.mapId = match.matchMapId;

    const newer = buffer.at(index + 1);
    const spanMs = newer ? newer.serverTimeMs - older.serverTimeMs : 0;
    blend.spanMs = spanMs;
    blend.share = spanMs > 0 ? Math.min(1, Math.max(0, (renderMs - older.serverTimeMs) / spanMs)) : 0;
    let shown = 0;
    let expectedAt = 0;
    for (let i = 0; i < older.count; i++) {
      const entity = older.entities[i]!;
      if (entity.kind === EntityKind.Zone || entity.kind === EntityKind.Wall) continue;
      const unit = this.recordFor(entity, match.roster, older.serverTick);
      const at = newer ? findEntity(newer, entity.id, expectedAt) : -1;
      if (at >= 0) expectedAt = at + 1;
      placeUnit(unit, entity, at < 0 ? undefined : newer!.entities[at]);
      if (shown < list.length) list[shown] = unit;
      else list.push(unit);
      shown++;
    }
    if (list.length > shown) list.length = shown;
    const mayForget = this.sampleNo % FORGET_EVERY_SAMPLES === 0;
    if (mayForget && this.tracks.size > shown + FORGET_ABOVE) this.forgetTheGone();
    return list;
  }

  /** The unit in the last sample. */
  get(id: number): InterpolatedUnit | undefined {
    const track = this.tracks.get(id);
    return track?.sampleNo === this.sampleNo ? track.latest : undefined;
  }

  /** The last displayed state of the unit. Only heroes are remembered permanently. */
  getLastSeen(id: number): InterpolatedUnit | undefined {
    return this.tracks.get(id)?.latest;
  }

  /** The tick of that state; 0 for a unit that was never displayed. */
  getLastSeenTick(id: number): number {
    return this.tracks.get(id)?.tick ?? 0;
  }

  /** Remembers the heroes of an earlier frame as they were then, unless they were seen since. */
  recall(frame: BufferedSnapshot, match: SampledMatch): void {
    const { moment } = this;
    moment.frameMs = moment.renderMs = frame.serverTimeMs;
    moment.revision = frame.revision;
    moment.modeId = match.matchModeId;
    moment.mapId = match.matchMapId;
    for (let i = 0; i < frame.count; i++) {
      const entity = frame.entities[i]!;
      if (entity.kind !== EntityKind.Hero || this.tracks.has(entity.id)) continue;
      placeUnit(this.recordFor(entity, match.roster, frame.serverTick), entity, undefined);
      this.tracks.get(entity.id)!.sampleNo = 0;
    }
  }

  /** Copies of the heroes as they were last seen, for `restoreHeroes`. */
  copyHeroes(): SeenHero[] {
    const seen: SeenHero[] = [];
    for (const { latest, tick } of this.tracks.values())
      if (latest.kind === 'hero') seen.push({ latest: structuredClone(latest), tick });
    return seen;
  }

  /** Forgets what was shown of these heroes since they were copied. */
  restoreHeroes(heroes: readonly SeenHero[]): void {
    for (const seen of heroes) Object.assign(this.tracks.get(seen.latest.id) ?? {}, seen);
  }

  /** The units of the last sample; empty before the first. */
  get latest(): readonly InterpolatedUnit[] {
    return this.lists[this.bank]!;
  }

  /**
   * If the same match continues, its heroes are remembered as they were last seen, but for their gold: another
   * view may hide that of a whole team, and the teams must remain comparable.
   */
  clear(remembersHeroes = false): void {
    this.hasSampled = false;
    this.sampleNo++;
    for (const [id, track] of this.tracks) {
      // A copy, because the last list stays for a while.
      if (remembersHeroes && track.latest.kind === 'hero') track.latest = { ...track.latest, gold: 0 };
      else this.tracks.delete(id);
    }
  }

  private recordFor(entity: BufferedEntity, roster: MatchRoster, tick: number): InterpolatedUnit {
    const { id } = entity;
    let track = this.tracks.get(id);
    if (!track) {
      track = newTrack(id);
      this.tracks.set(id, track);
    }
    const unit = track.records[this.bank]!;
    track.latest = unit;
    track.sampleNo = this.sampleNo;
    track.tick = tick;
    const meta = entity.kind === EntityKind.Hero ? roster.get(id) : undefined;
    viewEntity(unit, entity, track.memory, meta, this.moment);
    return unit;
  }

  private forgetTheGone(): void {
    for (const [id, { latest, sampleNo }] of this.tracks) {
      if (latest.kind !== 'hero' && this.sampleNo - sampleNo > FORGET_AFTER_SAMPLES) this.tracks.delete(id);
    }
  }
}

function newTrack(id: number): UnitTrack {
  const records = Array.from({ length: BANKS }, () => blankUnit(id));
  return { memory: blankMemory(), records, latest: records[0]!, sampleNo: 0, tick: 0 };
}

/** The last frame that is not after the moment, or -1. */
function indexAt(buffer: SnapshotBuffer, renderMs: number): number {
  let index = buffer.length - 1;
  while (index >= 0 && buffer.at(index)!.serverTimeMs > renderMs) index--;
  return index;
}

/** How far the moment is between two frames; a record, since numbers with fractions are costly to hand on. */
const blend = { spanMs: 0.5, share: 0.5 };

function placeUnit(unit: InterpolatedUnit, from: BufferedEntity, to: BufferedEntity | undefined): void {
  const { spanMs, share } = blend;
  const dx = to ? to.x - from.x : 0;
  const dy = to ? to.y - from.y : 0;
  const isElsewhere = dx * dx + dy * dy > TELEPORT_DISTANCE * TELEPORT_DISTANCE;
  if (!to || spanMs <= 0 || isElsewhere || (to.alive && !from.alive)) {
    unit.x = from.x;
    unit.y = from.y;
    unit.z = from.z;
    unit.vx = 0;
    unit.vy = 0;
    unit.facing = from.facing;
    return;
  }
  unit.x = from.x + dx * share;
  unit.y = from.y + dy * share;
  unit.z = from.z + (to.z - from.z) * share;
  unit.vx = (dx * 1000) / spanMs;
  unit.vy = (dy * 1000) / spanMs;

  // Rotates in the shorter direction.
  let turn = to.facing - from.facing;
  if (turn > Math.PI) turn -= FULL_TURN;
  else if (turn < -Math.PI) turn += FULL_TURN;
  const facing = from.facing + turn * share;
  unit.facing = facing < 0 ? facing + FULL_TURN : facing >= FULL_TURN ? facing - FULL_TURN : facing;
}
