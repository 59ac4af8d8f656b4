import { grantGold } from '#core/combat/rewards';
import type { EventBus } from '#core/kernel/event-bus';
import { LANE_CONFIG } from '#core/lanes/lane-config';
import { ECONOMY_CONFIG } from '#core/model/economy-config';
import type { ModeRules } from '#core/model/map-layout';
import type { TurretData, Unit } from '#core/model/unit';

/**
 * Outer turrets have five plates during the laning phase. Each fifth of health lost breaks one and pays the
 * heroes nearby.
 */

const { count: PLATES, gold: PLATE_GOLD, untilSec: UNTIL_SEC, range: SHARE_RANGE } = ECONOMY_CONFIG.plating;
const BULWARK = { sec: 20, resPerExtraHero: 35 };
const MODES_WITHOUT_PLATES: ReadonlySet<string> = new Set(['aram', 'classic_1v1']);

export function hasPlating({ tier }: Pick<TurretData, 'tier'>, mode: ModeRules): boolean {
  return tier === 'T1' && !MODES_WITHOUT_PLATES.has(mode.id);
}

/** The plates of a new turret; screens and bots take them for gold to be won. */
export function platesAtStart(turret: Pick<TurretData, 'tier'>, mode: ModeRules): number {
  return hasPlating(turret, mode) ? PLATES : 0;
}

/** Pays for broken plates and returns the resistance that the turret gains from them. */
export function stepPlating(
  turret: Unit,
  data: TurretData,
  mode: ModeRules,
  units: readonly Unit[],
  timeSec: number,
  tick: number,
  events: EventBus,
): number {
  if (!hasPlating(data, mode)) return 0;
  if (timeSec >= UNTIL_SEC) {
    data.platesRemaining = 0;
    data.platesFallen = true;
    return 0;
  }
  data.platesRemaining ??= PLATES;
  const share = turret.hp / Math.max(1, turret.stats.maxHp);
  const standing = Math.min(PLATES, Math.max(0, Math.ceil(share * PLATES)));
  if (standing < data.platesRemaining) {
    const fallen = data.platesRemaining - standing;
    data.platesRemaining = standing;
    const sharers = payPlates(turret, fallen, units, mode, timeSec, tick, events);
    if (sharers > 1) raiseBulwark(data, timeSec, (sharers - 1) * BULWARK.resPerExtraHero);
  }
  return brokenPlateArmor(data, mode, timeSec) + bulwarkBonus(data, timeSec);
}

/** The resistance that a turret gains from its broken plates until all of them fall. */
export function brokenPlateArmor(
  turret: Pick<TurretData, 'tier' | 'platesRemaining'>,
  mode: ModeRules,
  timeSec: number,
): number {
  if (!hasPlating(turret, mode) || timeSec >= UNTIL_SEC) return 0;
  return (PLATES - turret.platesRemaining) * LANE_CONFIG.turrets.plateArmor;
}

/** Returns the number of heroes who shared the gold. */
function payPlates(
  turret: Unit,
  fallen: number,
  units: readonly Unit[],
  mode: ModeRules,
  timeSec: number,
  tick: number,
  events: EventBus,
): number {
  const sharers = units.filter((unit) => sharesStructureGold(unit, turret));
  const gold = Math.round((PLATE_GOLD * fallen) / sharers.length);
  for (const hero of sharers) grantGold(hero, gold, 'turret_plate', events, tick, timeSec, mode.goldMult);
  return sharers.length;
}

/** Whether a hero is close enough to share the gold of a structure. */
export function sharesStructureGold(unit: Unit, structure: Unit): boolean {
  if (unit.kind !== 'hero' || !unit.alive || unit.team === structure.team || unit.team === 'neutral')
    return false;
  const dx = unit.x - structure.x;
  const dy = unit.y - structure.y;
  return dx * dx + dy * dy <= SHARE_RANGE * SHARE_RANGE;
}

function raiseBulwark(data: TurretData, timeSec: number, bonusRes: number): void {
  data.tempBulwarkStacks ??= [];
  data.tempBulwarkStacks.push({ expireAt: timeSec + BULWARK.sec, bonusRes });
}

function bulwarkBonus(data: TurretData, timeSec: number): number {
  const stacks = data.tempBulwarkStacks;
  if (!stacks) return 0;
  let bonus = 0;
  for (let i = stacks.length - 1; i >= 0; i--) {
    const stack = stacks[i]!;
    if (timeSec >= stack.expireAt) stacks.splice(i, 1);
    else bonus += stack.bonusRes;
  }
  return bonus;
}
