import { getDoctrineTierInfo } from '#core/lanes/commander/doctrine-model';
import type { MinionData } from '#core/model/minions';
import type { UnitLookup } from '#core/model/systems';
import type { Unit } from '#core/model/unit';

/** Attackers this far out of range still count, because they are about to hit. */
const REACH_SLACK = 95;

/**
 * Stores on every lane minion the damage per second, before armor, that it takes from enemy minions. Bots
 * use it to time last hits. Runs every tick for all minions.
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

/** Additional damage of a mage minion's spell per attack, against living targets only. */
export function mageSpellDamage({
  scaleCount = 0,
  doctrineTier = 1,
  doctrineAttackRank = 0,
}: MinionData): number {
  const power = 1 + getDoctrineTierInfo(doctrineTier).adPctBonus + 0.08 * doctrineAttackRank;
  return (26 + 3.2 * scaleCount) * power;
}
