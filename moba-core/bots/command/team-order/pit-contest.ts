import type { CommanderTurn } from '#core/bots/command/commander-turn';
import { travelSec } from '#core/bots/command/team-distances';

const PROGRESS = 0.06;
const STALLED_SEC = 18;
const STALLED_HEALTH = 0.66;
const AVOID_SEC = 75;

/**
 * Watches whether the contest of a dragon or herald gets on. One that does not for long is left alone for a while.
 * Monsters that decide matches are fought for to the end.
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
    // The way there is no part of the contest.
    commander.pitContestStartedAt = now + travelSec(s.aliveAllies, isHerald ? s.baronAnchor : s.dragonAnchor);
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
