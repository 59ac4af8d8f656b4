/*
 * Books the results of fights against other players. Duels count in duelWinStreak and pay stones
 * and exp through grantReward, while kills outside duels count in killStreak, pay gold directly
 * and set the bounty on the player's own head. A quest drill keeps duel results and kills from
 * counting, but not deaths.
 */
import { BASE_BOUNTY_GOLD } from '#adventure/world/characters/world-character';
import { addStylePoints } from '#adventure/world/state/fight/style';
import { advanceBounty } from '#adventure/world/state/progress/daily-bounties';
import {
  ensureHeroMastery,
  grantExp,
  grantReward,
  unlockTitle,
} from '#adventure/world/state/progress/rewards';
import { syncActiveHeroToRoster } from '#adventure/world/state/roster';
import { NEVER_SEC } from '#adventure/world/state/world-records';
import type { WorldState } from '#adventure/world/state/world-state';
import { clamp } from '#core/kernel/geometry';

export interface DuelResult {
  stones: number;
  exp: number;
  streak: number;
}

/**
 * The bonus of 0.15 for each win after the first is capped at 0.6, which a streak of 5 reaches.
 */
const DUEL_WIN = { stones: 160, exp: 240, perStreak: 0.15, maxBonus: 0.6, mastery: 60, streakForTitle: 2 };
const DUEL_LOSS = { stones: 45, exp: 80 };
/**
 * leastGold and mostGold limit what a kill pays; highestBounty limits the bounty the player
 * carries.
 */
const PVP_KILL = {
  leastGold: 150,
  mostGold: 1200,
  exp: 360,
  style: 180,
  bountyPerStreak: 150,
  highestBounty: 1000,
};

export function recordDuelResult(state: WorldState, won: boolean): DuelResult {
  const { player } = state;
  if (state.activeQuestDrill) return { stones: 0, exp: 0, streak: player.duelWinStreak };
  const streak = won ? player.duelWinStreak + 1 : 0;
  // A third win in a row gives 1 + 2 * 0.15 = 1.3, so 208 stones and 312 exp. After a loss the
  // value falls below 1, but it is not used, as DUEL_LOSS is a flat reward.
  const mult = 1 + Math.min(DUEL_WIN.maxBonus, (streak - 1) * DUEL_WIN.perStreak);
  const reward = won
    ? { stones: Math.round(DUEL_WIN.stones * mult), exp: Math.round(DUEL_WIN.exp * mult) }
    : DUEL_LOSS;
  player.duelWinStreak = streak;
  player.bestDuelWinStreak = Math.max(player.bestDuelWinStreak, streak);
  grantReward(state, reward);
  if (won) {
    advanceBounty(state, 'bounty_duel_win', 1);
    ensureHeroMastery(state).points += DUEL_WIN.mastery;
  }
  // Called again at each further win of the streak, so unlockTitle has to cope with a title the
  // player already has.
  if (streak >= DUEL_WIN.streakForTitle) unlockTitle(state, 'title_duel_king');
  // Spreading makes a new object, so callers never get hold of the shared DUEL_LOSS.
  return { ...reward, streak };
}

/** Returns the gold paid. */
export function recordPvpKill(state: WorldState, bounty = BASE_BOUNTY_GOLD): number {
  if (state.activeQuestDrill) return 0;
  const { player } = state;
  // NaN becomes 0 and is then lifted to the minimum, so a kill pays between 150 and 1200 gold
  // whatever bounty was passed.
  const gold = clamp(Math.round(bounty) || 0, PVP_KILL.leastGold, PVP_KILL.mostGold);
  player.kills++;
  player.killStreak++;
  player.bestKillStreak = Math.max(player.bestKillStreak, player.killStreak);
  // Uses the streak just raised: the first kill leaves the base bounty, the fourth adds 3 * 150 =
  // 450, and 1000 is the limit.
  player.bountyGold = Math.min(
    PVP_KILL.highestBounty,
    BASE_BOUNTY_GOLD + PVP_KILL.bountyPerStreak * (player.killStreak - 1),
  );
  player.gold += gold;
  grantExp(state, PVP_KILL.exp);
  // Comes after gold and exp have changed, so that the roster gets the new values.
  syncActiveHeroToRoster(state);
  addStylePoints(state, PVP_KILL.style, `⚔ 击杀赏金 +${gold}G（${player.killStreak}连杀！）`, '#fde047');
  return gold;
}

/**
 * Called when another player has collected the bounty. The hero revives at once, even if something else has killed
 * him on this device meanwhile; the caller takes him to where heroes arrive.
 */
export function recordPvpDeath(state: WorldState): void {
  const { player } = state;
  // Clears the time of the last hit by a player, so that this hit does not count in the new life.
  state.struckByPlayerAtSec = NEVER_SEC;
  player.deaths++;
  player.killStreak = 0;
  player.bountyGold = BASE_BOUNTY_GOLD;
  player.alive = true;
  player.respawnTimer = 0;
}
