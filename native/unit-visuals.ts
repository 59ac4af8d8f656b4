/*
 * Turns the state of a unit into the model, size, clip and phase that a native host draws. For a
 * call, the clip is chosen first, then compared with the one recorded for that unit id; a change
 * restarts its time, and the phase follows from the time elapsed. Casts are reported separately
 * and override walking for a moment. The times given to `noteCast` and `resolveHostUnitVisual`
 * must therefore come from the same clock. Records stay until `prune` removes them.
 */
import { minionTypeFromSubtype } from '#core/catalogs/minion-skins';
import { nativeRosterHeroNames } from '#core/catalogs/native-roster';
import { clamp } from '#core/kernel/geometry';
import type { MinionType } from '#core/model/minions';
import { HostClip } from '#native/host-frame';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { MONSTER_TEMPLATE_VISUALS, SUMMON_TEMPLATE_VISUALS } from '#shared/wire/template-visuals';
import { AnimState, WireCcFlags } from '#shared/wire/wire-enums';

/** A cast is displayed for at least this long. */
const CAST_SHOWN_SEC = 0.38;
/** A dead hero remains visible for this long, to show its death animation. */
const FALL_SEC = 0.85;
/**
 * A fall stops at this phase after 0.75 s, so the hero lies still for the last 0.1 s before it
 * disappears.
 */
const FALLEN_PHASE = 0.75;
/**
 * Slack that keeps `prune` from going through the records at every call.
 */
const SPARE_RECORDS = 40;

/** Animation cycles per second. */
const ACTION_RATE = 2.5;
/**
 * Clips without an entry run at `ACTION_RATE`, one cycle in 0.4 s. A cast shown for 0.38 s thus
 * gets to phase 0.95, just short of a repetition.
 */
const PHASE_RATES: ReadonlyMap<HostClip, number> = new Map([
  [HostClip.Idle, 0.8],
  [HostClip.Run, 1.65],
  [HostClip.Recall, 0.72],
]);

/**
 * The record type demands a size for each minion type, so a new type does not compile without one.
 */
const MINION_SCALES: Readonly<Record<MinionType, number>> = {
  melee: 129,
  ranged: 125,
  cannon: 158,
  super: 171,
  healer: 130,
  vanguard: 148,
  super_ranged: 172,
  mage: 125,
  warlord: 205,
};
const HERO_SCALE = 240;
const SUMMON_SCALES: ReadonlyMap<string, number> = new Map([
  ['summon_tibbers', 320],
  ['herald_rift', 390],
]);
const SMALL_SUMMON_SCALE = 110;
/** Replacements for models that native apps do not have. */
const SUMMON_STAND_INS: ReadonlyMap<string, string> = new Map([
  ['prop_shenji_trap', 'ward_control'],
  ['prop_yangjian_flag', 'ward_control'],
  ['prop_spirit_crystal', 'prop_spirit_fruit_orb'],
]);

/** Model, size, clip and clip phase. */
export type HostUnitVisual = [assetId: string, scale: number, clip: HostClip, clipPhase: number];

/** Selects the model and animation of each unit, and remembers when each animation started. */
export class UnitVisuals {
  /**
   * By unit id. `startSec` is when the clip was first resolved, not when the event happened in the
   * match.
   */
  private readonly clips = new Map<number, { clip: HostClip; startSec: number }>();
  /**
   * The latest cast by unit id. An expired one is ignored by `clipOf` rather than deleted.
   */
  private readonly casts = new Map<number, { slot: number; startSec: number }>();

  noteCast(unitId: number, slot: number, nowSec: number): void {
    this.casts.set(unitId, { slot, startSec: nowSec });
  }

  /** `recallingSelfId`: the local hero while it recalls, else 0. */
  resolveHostUnitVisual(unit: InterpolatedUnit, nowSec: number, recallingSelfId: number): HostUnitVisual {
    const clip = this.clipOf(unit, nowSec, recallingSelfId);
    let shown = this.clips.get(unit.id);
    // The start time is kept while the clip stays the same, so that its phase runs on between
    // calls.
    if (shown?.clip !== clip) {
      shown = { clip, startSec: nowSec };
      this.clips.set(unit.id, shown);
    }
    // Time may also jump back; a negative remainder would otherwise give a negative phase.
    const elapsedSec = Math.max(0, nowSec - shown.startSec);
    // For a dead hero the clip is Death, so this counts from the first call that found it dead.
    const isFalling = unit.kind === 'hero' && elapsedSec < FALL_SEC;
    const isDrawn = unit.alive || unit.kind === 'turret' || isFalling;
    const [assetId, scale] = modelOf(unit);
    return [isDrawn ? assetId : '', Math.round(scale), clip, phaseOf(clip, elapsedSec)];
  }

  /**
   * The order of the checks is the priority: death, recall, dash, a noted cast, then the animation
   * state.
   */
  private clipOf(unit: InterpolatedUnit, nowSec: number, recallingSelfId: number): HostClip {
    const { id, alive, animState, ccFlags, castSkillId } = unit;
    if (!alive) return HostClip.Death;
    const isRecalling = animState === AnimState.Recall || (ccFlags & WireCcFlags.RECALLING) !== 0;
    if (isRecalling || id === recallingSelfId) return HostClip.Recall;
    if (animState === AnimState.Dash) return HostClip.Dash;
    const cast = this.casts.get(id);
    // The skill clips follow one another, so the slot is simply added to the first.
    if (cast && nowSec - cast.startSec < CAST_SHOWN_SEC) return HostClip.Skill + cast.slot;
    switch (animState) {
      case AnimState.Cast1:
      case AnimState.Cast2:
        // Skill numbers start at 1 here, unlike slots. Clamping keeps 0 or a number above 4 within
        // the four skill clips.
        return HostClip.Skill + clamp(castSkillId - 1, 0, 3);
      case AnimState.Attack1:
      case AnimState.Attack2:
        return HostClip.Attack;
      case AnimState.Run:
        return HostClip.Run;
      default:
        return HostClip.Idle;
    }
  }

  /** Drops the records of units that are gone, once there are many. */
  prune(unitCount: number, isShown: (unitId: number) => boolean): void {
    // With 20 units, nothing is dropped until there are more than 60 clip records.
    if (this.clips.size <= unitCount + SPARE_RECORDS) return;
    for (const records of [this.clips, this.casts]) {
      // A Map allows deletion while its keys are iterated. Shown units keep their records, else
      // their animations would restart.
      for (const unitId of records.keys()) if (!isShown(unitId)) records.delete(unitId);
    }
  }
}

function phaseOf(clip: HostClip, elapsedSec: number): number {
  // A fall does not repeat: its seconds serve directly as the phase, up to the limit.
  if (clip === HostClip.Death) return Math.min(FALLEN_PHASE, elapsedSec);
  // The remainder keeps the phase below 1: one second of running gives 1.65, thus 0.65.
  return (elapsedSec * (PHASE_RATES.get(clip) ?? ACTION_RATE)) % 1;
}

function modelOf(unit: InterpolatedUnit): [assetId: string, scale: number] {
  // Any team but red, neutral ones included, gets the blue variant.
  const side = unit.team === 'red' ? 'red' : 'blue';
  switch (unit.kind) {
    case 'hero': {
      const { heroId = '' } = unit;
      // A hero outside the native roster gets an empty asset id, as if it were not drawn.
      return [nativeRosterHeroNames.has(heroId) ? `hero_${heroId}` : '', HERO_SCALE];
    }
    case 'turret':
      return unit.alive ? [`tower_celestial_${side}`, 460] : [`tower_celestial_${side}_ruin`, 116];
    case 'nexus':
      return [`nexus_citadel_${side}`, 500];
    case 'inhibitor':
      return [`inhibitor_crystal_${side}`, 285];
    case 'minion': {
      const type = minionTypeFromSubtype(unit.subType);
      // Blue minions have no suffix, unlike towers, whose names carry either side.
      return [`minion_${type}${side === 'red' ? '_red' : ''}`, MINION_SCALES[type]];
    }
    case 'monster': {
      // An unknown template becomes a golem of size 240, or 450 if epic.
      const { assetId = 'mob_golem', scale = 1 } = MONSTER_TEMPLATE_VISUALS[unit.templateIdx] ?? {};
      return [assetId, (unit.isEpic ? 450 : 240) * scale];
    }
    case 'ward':
      return [`ward_${unit.wardKind ?? 'stealth'}`, 115];
    default: {
      const { assetId = 'ward_control', scale = 1 } = SUMMON_TEMPLATE_VISUALS[unit.templateIdx] ?? {};
      const size = assetId.startsWith('hero_') ? HERO_SCALE : SUMMON_SCALES.get(assetId);
      return [SUMMON_STAND_INS.get(assetId) ?? assetId, (size ?? SMALL_SUMMON_SCALE) * scale];
    }
  }
}
