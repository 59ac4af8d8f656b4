import type { CommanderTurn } from '#core/bots/command/commander-turn';

const PROGRESS = 0.06;
const STALLED_SEC = 18;
const STALLED_HEALTH = 0.66;
const AVOID_SEC = 75;

/**
 * Detects whether a fight for a dragon or herald makes progress. If not, the monster is ignored for a
 * while. Monsters that decide the match are always fought for.
 */
export function trackPitContest({ commander, now, situation: s }: CommanderTurn): void {
  const order = commander.plan.primaryOrder;
  const isHerald = order === 'CONTEST_HERALD';
  if (!isHerald && (order !== 'CONTEST_DRAGON' || s.soulPoint || s.elderAlive)) {
    commander.pitContestStartedAt = -1;
    commander.lastPitOrder = undefined;
    return;
  }
  const health = isHerald ? s.baronHp : s.dragonHp;
  if (commander.lastPitOrder !== order || commander.pitContestStartedAt < 0) {
    commander.lastPitOrder = order;
    commander.pitContestStartedAt = now;
    commander.pitProgressHp = health;
  } else if (health <= commander.pitProgressHp - PROGRESS) {
    commander.pitContestStartedAt = now;
    commander.pitProgressHp = health;
  }
  if (now - commander.pitContestStartedAt < STALLED_SEC || health <= STALLED_HEALTH) return;
  if (isHerald) commander.heraldStalemateUntil = now + AVOID_SEC;
  else commander.dragonStalemateUntil = now + AVOID_SEC;
  commander.pitContestStartedAt = -1;
}
