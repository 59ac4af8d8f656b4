import type { StageRun } from '#adventure/stage/run/stage-run';
import { SKILL_KEYS } from '#core/model/basics';

const FNV_BASIS = 0x811c9dc5;
const FNV_PRIME = 0x01000193;

/**
 * A checksum of a run's state with limited precision, as eight hexadecimal digits. Not a security feature:
 * it only reveals results that do not match their recorded input.
 */
export function computeVerificationHash(run: StageRun): string {
  const { player, combat } = run;
  let hash = FNV_BASIS ^ run.tickCount;
  const fold = (...values: number[]) => {
    for (const value of values) hash = Math.imul(hash ^ Math.round(value * 100), FNV_PRIME);
  };
  fold(player.x, player.z, player.hp, player.kills);
  if (combat) fold(Number.parseInt(combat.computeStateDigest(), 16));
  if (run.trainingTicket) {
    fold(player.shield, player.smiteCharges, ...player.spellCooldowns);
    for (const slot of SKILL_KEYS) fold(player.skillRanks[slot], player.cooldowns[slot]);
  }
  for (const ally of run.allies) fold(ally.hp, ally.x, ally.z, ally.skillCooldown);
  for (const enemy of run.enemies) {
    fold(enemy.hp);
    if (enemy.alive) fold(enemy.x, enemy.z);
  }
  return (hash >>> 0).toString(16).padStart(8, '0');
}
