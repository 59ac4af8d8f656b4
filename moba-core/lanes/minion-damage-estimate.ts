import { getDoctrineTierInfo } from '#core/lanes/commander/doctrine-model';
import type { MinionData } from '#core/model/minions';
import type { UnitLookup } from '#core/model/systems';
import type { Unit } from '#core/model/unit';

/** An attacker this far out of range still counts: it is about to hit. */
const REACH_SLACK = 95;

/**
 * Writes on every lane minion how much damage per second its enemies among the minions deal to it now, armour
 * left aside. Bots time their last hits by it. Runs every tick over all minions.
 */
export function estimateIncomingMinionDps(units: readonly Unit[], getUnit: UnitLookup): void {
  for (let i = 0; i < units.length; i++) {
    const unit = units[i]!;
    if (unit.kind === 'minion' && unit.alive && unit.minionData) unit.minionData.incomingMinionDps = 0;
  }
  for (let i = 0; i < units.length; i++) {
    const unit = units[i]!;
    const { targetId } = unit.autoAttack;
    if (targetId === null || unit.kind !== 'minion' || !unit.alive) continue;
    const target = getUnit(targetId);
    const data = target?.minionData;
    if (!data || !target.alive || target.kind !== 'minion') continue;
    const reach = unit.stats.range + REACH_SLACK + unit.radius + target.radius;
    const dx = target.x - unit.x;
    const dy = target.y - unit.y;
    if (dx * dx + dy * dy > reach * reach) continue;
    const spell = unit.minionData?.minionType === 'mage' ? mageSpellDamage(unit.minionData) : 0;
    data.incomingMinionDps = (data.incomingMinionDps ?? 0) + (unit.stats.ad + spell) * unit.stats.as;
  }
}

/** What a mage minion's spell adds to each of its attacks on living targets. */
export function mageSpellDamage({
  scaleCount = 0,
  doctrineTier = 1,
  doctrineAttackRank = 0,
}: MinionData): number {
  const power = 1 + getDoctrineTierInfo(doctrineTier).adPctBonus + 0.08 * doctrineAttackRank;
  return (26 + 3.2 * scaleCount) * power;
}
