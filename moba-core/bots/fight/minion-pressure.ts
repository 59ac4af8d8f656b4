import type { BotWorld } from '#core/bots/agent/bot-world';
import type { Team } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

const OWN_RADIUS = 560;
const ENEMY_RADIUS = 600;
const OWN_SEC = 2.2;
const ENEMY_SEC = 2.5;

/** Damage that the minions near a hero could put on it during a trade: those of the team, or all others. */
export function minionPressureOn(
  { spatialHash, ai }: BotWorld,
  hero: Unit,
  team: Team,
  isOwn: boolean,
): number {
  const around = ai.spatialScratch;
  const count = spatialHash.queryRadius(hero.x, hero.y, isOwn ? OWN_RADIUS : ENEMY_RADIUS, around);
  let damage = 0;
  for (let i = 0; i < count; i++) {
    const { kind, alive, team: side, stats } = around[i]!;
    if (kind === 'minion' && alive && (side === team) === isOwn) damage += stats.ad * stats.as;
  }
  return (damage * (isOwn ? OWN_SEC : ENEMY_SEC) * 100) / (100 + Math.max(0, hero.stats.armor));
}
