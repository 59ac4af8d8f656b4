/*
 * Turns hits and messages about units into short-lived texts held in a fixed pool of slots. A spec
 * is first filtered by what the viewer wants to see, then added to a matching recent text if there
 * is one. Otherwise a slot is chosen, `fill` writes the content and `launch` the movement;
 * `launch` reads what `fill` has just stored, so that order matters. `age` has to be called with
 * the elapsed seconds for texts to expire and for merging windows to close. Slots are reused and
 * never removed, so readers must check `active`.
 */
import {
  type FloatingTextKind,
  formatTextLabel,
  TEXT_KINDS,
  type TextMotion,
} from '#client/overlay/floating-text-kinds';
import type { OverlayLocale, OverlayViewer } from '#client/overlay/overlay-viewer';
import { terrainElevationAtCore } from '#client/platform/terrain-height';

export interface FloatingTextSpec {
  unitId: number;
  /** The unit that caused it. */
  sourceId?: number;
  kind: FloatingTextKind;
  /** 1 for texts that are only a word. */
  value: number;
  /** Replaces the kind's default text. */
  label?: string;
  coreX: number;
  coreY: number;
  /** Metres above the ground. */
  heightM?: number;
  /** Hits on minions and structures are shown smaller. */
  targetKind?: 'hero' | 'minion' | 'structure';
  shieldType?: string;
  isTrueBurn?: boolean;
}

const FLOATING_TEXT_POOL_SIZE = 64;
/**
 * At this count a unit recycles its own slots, even while others are free, so one crowded fight
 * cannot fill the pool with texts of a single unit.
 */
const MOST_PER_UNIT = 8;
/**
 * Seconds after a text first appeared during which further hits may still join it.
 */
const MERGE_SEC = { dot: 0.45, other: 0.25 };
export const MERGE_PULSE_SEC = 0.14;
/**
 * Sideways directions as factors, negative to the left. Neighbouring entries have opposite signs,
 * so texts in quick succession part to both sides.
 */
const LANES = [-1, 1, -0.45, 0.45, -1.35, 1.35];

export class FloatingTextSlot {
  active = false;
  unitId = 0;
  sourceId = 0;
  kind: FloatingTextKind = 'physical';
  value = 0;
  label = '';
  coreX = 0;
  coreY = 0;
  groundY = 0;
  heightM = 0;
  /** Offset in pixels, and speed in pixels per second. */
  offsetX = 0;
  offsetY = 0;
  vx = 0;
  vy = 0;
  gravity = 0;
  motion: TextMotion = 'float';
  targetTier: 'hero' | 'minion' | 'structure' = 'hero';
  mergePulse = 0;
  age = 0;
  life = 1;
  isSelfTaken = false;
  shieldType: string | undefined;
  isTrueBurn: boolean | undefined;
  /**
   * Belongs to the current `label` and goes back to 0 whenever the label is written.
   */
  cachedTextW = 0;
  cachedTextFontPx = 0;
}

export type TextViewer = Pick<OverlayViewer, 'damageNumberMode' | 'spectateMode' | 'localHeroId' | 'locale'>;

/**
 * The numbers and words that pop out of units. There is a fixed number of slots; texts merge, replace each
 * other and expire.
 */
export class FloatingTexts {
  readonly slots = Array.from({ length: FLOATING_TEXT_POOL_SIZE }, () => new FloatingTextSlot());

  spawn(spec: FloatingTextSpec, viewer: TextViewer): void {
    // The filter must come first, since `merge` already changes a slot. A merged hit needs no slot
    // of its own and keeps the movement of the text it joined.
    if (!isWanted(spec, viewer) || this.merge(spec, viewer.locale)) return;
    const { slot, recent } = this.chooseSlot(spec.unitId);
    fill(slot, spec, viewer);
    launch(slot, recent);
  }

  countActive(): number {
    let count = 0;
    for (const slot of this.slots) if (slot.active) count += 1;
    return count;
  }

  age(dtSec: number): void {
    for (let k = 0; k < this.slots.length; k += 1) {
      const slot = this.slots[k]!;
      if (!slot.active) continue;
      slot.age += dtSec;
      // A text whose age equals its life is already gone. The other fields keep their old values
      // until `fill` overwrites them.
      slot.active = slot.age < slot.life;
      slot.mergePulse = Math.max(0, slot.mergePulse - dtSec);
    }
  }

  clear(): void {
    for (const slot of this.slots) slot.active = false;
  }

  /** Adds hits that follow each other closely up into one number. */
  private merge(spec: FloatingTextSpec, locale: OverlayLocale): boolean {
    const { unitId, sourceId = 0, kind, value, coreX, coreY, isTrueBurn } = spec;
    const { isUnmerged, family } = TEXT_KINDS[kind];
    if (isUnmerged) return false;
    const windowSec = family === 'dot' ? MERGE_SEC.dot : MERGE_SEC.other;
    for (const slot of this.slots) {
      // A missing source counts as 0 here, just as `fill` stores it, so texts without a source can
      // find each other.
      if (!slot.active || slot.unitId !== unitId || slot.sourceId !== sourceId || slot.kind !== kind)
        continue;
      // A merge does not reset `age`, so steady hits cannot extend one number for ever. With hits
      // every 0.1 s, those at 0, 0.1 and 0.2 s share a text and the one at 0.3 s opens another.
      if (slot.isTrueBurn !== isTrueBurn || slot.age > windowSec) continue;
      slot.value += value;
      // The label is rebuilt from the sum, which also replaces a custom label.
      slot.label = formatTextLabel(kind, slot.value, locale);
      slot.cachedTextW = 0;
      slot.coreX = coreX;
      slot.coreY = coreY;
      slot.mergePulse = MERGE_PULSE_SEC;
      return true;
    }
    return false;
  }

  /**
   * A unit with many texts replaces its own oldest one. Otherwise a free slot is used, or the oldest text of
   * all is replaced.
   */
  private chooseSlot(unitId: number): { slot: FloatingTextSlot; recent: number } {
    let ofUnit = 0;
    let recent = 0;
    let free: FloatingTextSlot | undefined;
    let oldestOfUnit: FloatingTextSlot | undefined;
    let oldest: FloatingTextSlot | undefined;
    for (const slot of this.slots) {
      if (!slot.active) {
        free ??= slot;
        continue;
      }
      // Tracked over all units, for the case that no slot is free.
      if (givesWayBefore(slot, oldest)) oldest = slot;
      if (slot.unitId !== unitId) continue;
      ofUnit += 1;
      // Counts the unit's young texts, which `launch` uses to spread the new one away from them.
      if (slot.age < 0.42) recent += 1;
      if (givesWayBefore(slot, oldestOfUnit)) oldestOfUnit = slot;
    }
    const own = ofUnit >= MOST_PER_UNIT ? oldestOfUnit : undefined;
    // `oldest` is only reached when no slot is free. All slots are then active, so it has been
    // set.
    return { slot: own ?? free ?? oldest!, recent };
  }
}

/**
 * Tells whether `slot` should be replaced rather than `other`. Texts that are not sticky go first
 * whatever their age; between two of the same sort the older goes. On equal ages the earlier
 * choice stays.
 */
function givesWayBefore(slot: FloatingTextSlot, other: FloatingTextSlot | undefined): boolean {
  if (!other) return true;
  const isSticky = TEXT_KINDS[slot.kind].isSticky === true;
  const isOtherSticky = TEXT_KINDS[other.kind].isSticky === true;
  return isSticky === isOtherSticky ? slot.age > other.age : isOtherSticky;
}

function isWanted({ unitId, sourceId, kind }: FloatingTextSpec, viewer: TextViewer): boolean {
  const { damageNumberMode, spectateMode, localHeroId } = viewer;
  if (damageNumberMode === 'off') return false;
  // `sourceId` has no default here on purpose of the comparison: as 0 it would equal the
  // `localHeroId` of a viewer without a hero, and texts without a source would count as their own.
  const isOwn = spectateMode || unitId === localHeroId || sourceId === localHeroId;
  return damageNumberMode === 'always' || isOwn || TEXT_KINDS[kind].isForAll === true;
}

function fill(slot: FloatingTextSlot, spec: FloatingTextSpec, { localHeroId, locale }: TextViewer): void {
  const { unitId, sourceId = 0, kind, value, coreX, coreY, targetKind = 'hero' } = spec;
  const isRaised = kind === 'cc' || kind === 'unstoppable';
  slot.active = true;
  slot.unitId = unitId;
  slot.sourceId = sourceId;
  slot.kind = kind;
  slot.value = value;
  slot.label = spec.label ?? formatTextLabel(kind, value, locale);
  slot.coreX = coreX;
  slot.coreY = coreY;
  slot.groundY = terrainElevationAtCore(coreX, coreY);
  // Damage that heroes do to themselves does not count as taken from others.
  slot.isSelfTaken = unitId === localHeroId && sourceId !== localHeroId;
  slot.heightM = spec.heightM ?? (isRaised ? 2.6 : targetKind === 'minion' ? 1.55 : 2.15);
  slot.targetTier = targetKind;
  slot.mergePulse = 0;
  slot.age = 0;
  slot.life = TEXT_KINDS[kind].lifeSec;
  slot.shieldType = spec.shieldType;
  slot.isTrueBurn = spec.isTrueBurn;
  slot.cachedTextW = 0;
}

/** Chooses a direction in which the text meets few of the `recent` other texts of its unit. */
function launch(slot: FloatingTextSlot, recent: number): void {
  const { unitId, sourceId, value, isSelfTaken, kind } = slot;
  // Even unit ids start at the first lane and odd ones at the second, so two units side by side
  // need not mirror each other. An odd unit with 5 recent texts gets (5 + 1) % 6 = 0, the lane -1.
  const lane = LANES[(recent + (Math.abs(unitId) % 2)) % LANES.length]!;
  // A repeatable scatter from -0.5 to 0.5 without a random generator. Unit 5, value 40 and source
  // 6 give 155 + 280 + 78 = 513; its low four bits are 1, so the result is 1 / 15 - 0.5, about
  // -0.43.
  const jitter = ((unitId * 31 + Math.round(7 * value) + sourceId * 13) & 15) / 15 - 0.5;
  slot.motion = 'float';
  slot.offsetX = 0;
  slot.offsetY = 13 * (recent % 5);
  slot.vx = 0;
  slot.vy = 0;
  slot.gravity = 0;
  const { family } = TEXT_KINDS[kind];
  switch (family) {
    case 'emphatic':
      slot.motion = 'crit_hover';
      slot.offsetX = 14 * lane + 6 * jitter;
      slot.offsetY = 18 * (recent % 3);
      slot.vx = 16 * lane;
      slot.vy = 52;
      return;
    case 'deflect': {
      // Only the sign of the lane is used, so these texts leave with the same speed to either
      // side.
      const side = lane >= 0 ? 1 : -1;
      slot.motion = 'deflect';
      slot.offsetX = 16 * side + 6 * jitter;
      slot.offsetY = 11 * (recent % 3);
      slot.vx = 34 * side;
      slot.vy = 48;
      slot.gravity = 195;
      return;
    }
    case 'plain':
      slot.motion = 'parabola';
      slot.offsetY = 11 * (recent % 4);
      slot.offsetX = isSelfTaken ? -14 + 8 * jitter : 12 * lane + 8 * jitter;
      // Damage taken always drifts left, at 42.3 to 54.9 pixels per second depending on the lane,
      // while other hits follow the sign of their lane.
      slot.vx = isSelfTaken ? -36 - 14 * Math.abs(lane) : 42 * lane + 12 * jitter;
      slot.vy = isSelfTaken ? 92 : 124 + 14 * (recent % 3);
      slot.gravity = isSelfTaken ? 215 : 230;
      return;
    case 'word':
      // Words keep the zero speed set above and are told apart only by their stacked `offsetY`.
      return;
    default:
      // Shields sit right of the middle and damage over time left of it. The jitter moves them by
      // at most 4 pixels, so the two sides stay apart.
      slot.offsetX = (kind === 'shield' ? 14 : family === 'dot' ? -12 : 10 * lane) + 8 * jitter;
      slot.vx = isSelfTaken ? -18 : family === 'dot' ? -8 : 0;
  }
}
