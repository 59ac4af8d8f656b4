/*
 * Lets a healer minion mend one ally at a time at a fixed pace. The cooldown lives in the minion's
 * data and is counted down on every step; when it has run out, a target is chosen and the amount
 * goes to the `healUnit` callback, which has to apply it.
 */
import type { MinionData } from '#core/model/minions';
import type { Unit } from '#core/model/unit';

const HEAL_COOLDOWN_SEC = 2.4;
const LOOK_AGAIN_SEC = 0.5;
const HEAL_ANIM_SEC = 0.72;
const HEAL_RANGE = 480;
/** Units missing less health than this are not healed. */
const SCRATCH = 2;
const NEARLY_WHOLE = 0.99;

export type HealUnit = (source: Unit, target: Unit, amount: number) => void;

/** Heals the most injured minion nearby or, if none is injured, the most injured hero. */
export function stepMinionHealer(
  healer: Unit,
  data: MinionData,
  units: readonly Unit[],
  now: number,
  dt: number,
  healUnit: HealUnit,
): void {
  // A new healer starts with half a cooldown, 1.2 seconds.
  data.healCooldown = (data.healCooldown ?? HEAL_COOLDOWN_SEC / 2) - dt;
  if (data.healCooldown > 0) return;
  const target = mostHurt(healer, units, 'minion') ?? mostHurt(healer, units, 'hero');
  if (!target) {
    // With nobody to heal, it looks again after 0.5 seconds instead of waiting the full 2.4.
    data.healCooldown = LOOK_AGAIN_SEC;
    return;
  }
  healUnit(healer, target, healAmount(data, target.kind === 'hero'));
  data.healCooldown = HEAL_COOLDOWN_SEC;
  data.castAnimUntil = now + HEAL_ANIM_SEC;
}

function healAmount(data: MinionData, isHero: boolean): number {
  const { scaleCount = 0, doctrineTier = 1, doctrineRegenRank = 0 } = data;
  const power = 1 + 0.1 * (doctrineTier - 1) + 0.12 * doctrineRegenRank;
  // With scale count 5, tier 3 and rank 2, a minion gets (28 + 16) * 1.44 = 63.36.
  return (isHero ? 12 + 1.2 * scaleCount : 28 + 3.2 * scaleCount) * power;
}

function mostHurt(healer: Unit, units: readonly Unit[], kind: 'minion' | 'hero'): Unit | undefined {
  let found: Unit | undefined;
  // Starting below 1 sets a second threshold: with 474 of 477 a unit misses more than 2 but still
  // has over 99 percent, so it is passed over.
  let lowest = NEARLY_WHOLE;
  for (let i = 0; i < units.length; i++) {
    const unit = units[i]!;
    if (unit.kind !== kind || !unit.alive || unit.team !== healer.team || unit === healer) continue;
    const { maxHp } = unit.stats;
    if (unit.hp >= maxHp - SCRATCH) continue;
    const dx = unit.x - healer.x;
    const dy = unit.y - healer.y;
    if (dx * dx + dy * dy > HEAL_RANGE * HEAL_RANGE) continue;
    // The share of health decides, not the missing amount; on a tie the earlier unit stays chosen.
    const share = unit.hp / Math.max(1, maxHp);
    if (share >= lowest) continue;
    found = unit;
    lowest = share;
  }
  return found;
}
