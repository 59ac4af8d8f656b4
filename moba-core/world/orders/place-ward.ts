/*
 * Puts wards into the world and takes them out again. Placement resolves the point, builds the
 * unit, attaches its ward data and registers it with the vision system, which answers with the ids
 * of wards that must give way. Those are retired at once or, while invulnerable, merely set to
 * expire now. Retiring marks the unit dead and then reports the end as an event. Placing and
 * retiring both flag vision as dirty.
 */
import { fixRecordLayout } from '#core/kernel/record-shape';
import { hasCc } from '#core/model/crowd-control';
import type { Unit, WardData, WardKind } from '#core/model/unit';
import {
  FARSIGHT_VISION_RADIUS,
  STEALTH_WARD_FADE_SEC,
  VISION_CONFIG,
  WARD_TERRAIN_RADIUS,
  WARD_VISION_RADIUS,
} from '#core/vision/vision-config';
import type { MatchWorld } from '#core/world/match-world';
import { bodyStats, createUnitInternal } from '#core/world/spawning/create-unit';

/**
 * Far enough below any match time that a new ward does not seem recently damaged.
 */
const LONG_AGO = -999;
const WARD_RADIUS = 24;
/** Duration of a farsight ward's initial large vision radius. */
const FARSIGHT_PULSE_SEC = 0.5;

const WARD_TRAITS: Record<WardKind, { hp: number; sight: number }> = {
  control: { hp: VISION_CONFIG.wards.control.hp, sight: WARD_VISION_RADIUS },
  farsight: { hp: 1, sight: FARSIGHT_VISION_RADIUS },
  stealth: { hp: VISION_CONFIG.wards.stealth.hp, sight: WARD_VISION_RADIUS },
};

/** Returns null without placing a ward if the owner is neutral or the point is out of range. */
export function placeWard(
  world: MatchWorld,
  owner: Unit,
  kind: WardKind,
  x: number,
  y: number,
  durationSec: number,
  range = 600,
): Unit | null {
  if (owner.team === 'neutral') return null;
  // From here on the resolved point counts, not the x and y that were asked for.
  const point = world.vision.resolveWardPlacement(owner, x, y, range, world.navGrid, world.units);
  if (!point) return null;

  const { hp, sight } = WARD_TRAITS[kind];
  const ward = createUnitInternal(world, {
    kind: 'ward',
    team: owner.team,
    name: `ward_${kind}`,
    x: point.x,
    y: point.y,
    baseStats: { ...bodyStats(hp, WARD_RADIUS, WARD_TERRAIN_RADIUS, sight), attackWindupPct: 0 },
    mass: Infinity,
    ownerId: owner.id,
    jumpTarget: true,
  });
  ward.wardData = createWardData(kind, owner.id, world.timeSec, durationSec);
  world.recalcUnitStats(ward);
  // Set after the recalculation, so the ward starts with the full hp of its kind whatever that
  // step left there.
  ward.hp = hp;

  for (const id of world.vision.registerWardAndEnforceCap(owner, ward.id, kind)) {
    const replaced = world.getUnit(id);
    if (!replaced?.alive) continue;
    // A ward that somebody teleports to stays until the arrival.
    if (hasCc(replaced, 'invulnerable')) replaced.wardData!.expireAt = world.timeSec;
    else retireWard(world, replaced, 'replaced');
  }
  // Sent after the loop, so listeners hear of replaced wards before the new one.
  world.events.emit({
    type: 'WardPlace',
    tick: world.tick,
    timeSec: world.timeSec,
    wardId: ward.id,
    ownerId: owner.id,
    team: owner.team,
    wardKind: kind,
    x: ward.x,
    y: ward.y,
    maxHp: hp,
    stealthInSec: kind === 'stealth' ? STEALTH_WARD_FADE_SEC : 0,
  });
  world.visionDirty = true;
  return ward;
}

/** Removes a ward that was not destroyed by anyone, so nobody gets gold or score. */
export function retireWard(world: MatchWorld, ward: Unit, reason: 'replaced' | 'expired'): void {
  // The ward is already dead when the event goes out, so listeners never find it alive.
  ward.alive = false;
  ward.hp = 0;
  world.visionDirty = true;
  reportWardEnd(world, ward, reason, null, 0);
}

/**
 * Only emits the event; the caller must already have changed the ward's state. Any team but red is
 * reported as blue, which fits because neutral owners cannot place wards.
 */
export function reportWardEnd(
  world: MatchWorld,
  ward: Unit,
  reason: 'killed' | 'replaced' | 'expired',
  killerId: number | null,
  goldAwarded: number,
): void {
  world.events.emit({
    type: 'WardDestroy',
    tick: world.tick,
    timeSec: world.timeSec,
    wardId: ward.id,
    team: ward.team === 'red' ? 'red' : 'blue',
    x: ward.x,
    y: ward.y,
    killerId,
    reason,
    goldAwarded,
  });
}

/**
 * All times are absolute match seconds: a farsight ward placed at 100 for 60 seconds expires at
 * 160 and pulses until 100.5. A duration that is not finite, NaN included, means no expiry.
 */
function createWardData(kind: WardKind, ownerId: number, now: number, durationSec: number): WardData {
  return fixRecordLayout<WardData>(
    {
      kind,
      ownerId,
      placedAt: now,
      fadeInvisAt: kind === 'stealth' ? now + STEALTH_WARD_FADE_SEC : Infinity,
      expireAt: Number.isFinite(durationSec) ? now + durationSec : Infinity,
      disabled: false,
      disabledByTeam: null,
      revealerIds: new Set(),
      lastDamagedAt: LONG_AGO,
      lastEnemySeenAt: now,
      lastScoreAt: now,
      farsightPulseUntil: kind === 'farsight' ? now + FARSIGHT_PULSE_SEC : undefined,
    },
    ['ownerId'],
  );
}
