/*
 * Turns the raw totals from the unit census into leads, averages and a single strength score, and
 * names the style of the own line-up. compareTeams must run once per decision and after counting,
 * because it also rescales the two turret counts in place. Later steps use its leads and
 * rosterSize for their own limits. The helpers below it only compute values and handle empty hero
 * lists themselves.
 */
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import type { SituationSource, TeamSituation } from '#core/bots/command/situation/team-situation';
import type { CompStyle } from '#core/bots/command/team-plan';
import { ULTIMATE_LEVEL } from '#core/combat/skill-ranks';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { exp } from '#core/kernel/deterministic-math';
import { clamp } from '#core/kernel/geometry';
import type { Unit } from '#core/model/unit';

/** On the classic map, of both teams. */
const CLASSIC_TURRETS = 22;

/** Compares the teams' strength, and how ready the own heroes are to fight. */
export function compareTeams({ world, team, enemyTeam, now }: SituationSource, s: TeamSituation): void {
  const { teamDragonTotal } = world.jungle;
  // Never 0, because the averages below divide by it.
  s.rosterSize = Math.max(1, s.rosterAllies.length);
  s.avgLevel = s.ownLevels / s.rosterSize;
  // Both sums are divided by the own roster size, also when the enemy has a different number of
  // heroes.
  s.levelLead = (s.ownLevels - s.enemyLevels) / s.rosterSize;
  s.goldLead = s.ownGold - s.enemyGold;
  s.aliveLead = s.allyAlive - s.enemyAlive;
  // Taken before the counts are scaled, so this lead is in real turrets. Moving it below the
  // scaling would change the score and the siege rules.
  s.turretLead = s.ownTurretCount - s.enemyTurretCount;
  if (!s.singleLaneMap) {
    // The rules know the classic map. Where there are fewer turrets, a team would leave its lanes after two minutes.
    const worth = CLASSIC_TURRETS / world.map.turrets.length;
    // On a map with 10 turrets the factor is 2.2, so five standing turrets count as 11. A second
    // run on the same situation would scale them again.
    s.ownTurretCount *= worth;
    s.enemyTurretCount *= worth;
  }
  s.dragonLead = teamDragonTotal[team] - teamDragonTotal[enemyTeam];
  s.buffLead = (s.ownBuffed ? 1 : 0) - (s.enemyBuffed ? 1 : 0);
  s.legendaryLead = clamp(s.ownLegendaries - s.enemyLegendaries, -3, 3);
  // tanh keeps the sum between -1 and 1 and flattens large leads. With five heroes, 4000 gold and
  // one more living hero give 0.3 + 0.088 = 0.388, which becomes about 0.37.
  s.teamScore = tanh(
    0.3 * (s.goldLead / 4000) +
      0.22 * (s.aliveLead / Math.max(1.5, 0.5 * s.rosterSize)) +
      0.14 * (s.levelLead / 2) +
      0.14 * (s.turretLead / 3) +
      0.035 * s.dragonLead +
      0.1 * s.buffLead,
  );
  s.avgHealth = meanHealth(s.aliveAllies);
  s.ultReadiness = shareOfReadyUltimates(s.aliveAllies);
  s.compStyle = styleOf(s.rosterAllies, s.avgLevel);

  s.enemyDead = Math.max(0, s.enemyHeroCount - s.enemyAlive);
  s.enemyRouted = s.enemyHeroCount >= 3 && s.aliveLead >= 2 && s.enemyAlive <= 2;
  // With fewer than three dead enemies longestEnemyRespawn keeps its initial 0.
  if (s.enemyDead >= 3) {
    for (const hero of world.heroes) {
      if (hero.alive || hero.team !== enemyTeam) continue;
      s.longestEnemyRespawn = Math.max(s.longestEnemyRespawn, hero.respawnAt - now);
    }
  }
}

function tanh(value: number): number {
  // An identity for the hyperbolic tangent that needs a single exp call; 0 gives 1 - 2/2 = 0.
  return 1 - 2 / (exp(2 * value) + 1);
}

function meanHealth(heroes: readonly Unit[]): number {
  let sum = 0;
  for (const hero of heroes) sum += healthRatio(hero);
  return heroes.length > 0 ? sum / heroes.length : 0;
}

const SOON_READY_SEC = 3;

function shareOfReadyUltimates(heroes: readonly Unit[]): number {
  let count = 0;
  let ready = 0;
  for (const { level, skills } of heroes) {
    // Heroes below the level or without the skill are left out of the share altogether. If three
    // of four living heroes qualify and two are ready, the result is 2/3.
    if (level < ULTIMATE_LEVEL || !skills?.R) continue;
    count++;
    if (skills.R.rank > 0 && skills.R.cooldownRemaining <= SOON_READY_SEC) ready++;
  }
  // If nobody qualifies the result is 1, so a missing ultimate does not look like one on cooldown.
  return count > 0 ? ready / count : 1;
}

/** Level from which heroes who get stronger late reach their full strength. */
const GROWN_UP_LEVEL = 11;

/**
 * One hero can raise several counters; a mage counts for both poke and scaling. The checks at the
 * end run in order of priority, so a line-up that fits several styles gets the first.
 */
function styleOf(heroes: readonly Unit[], avgLevel: number): CompStyle {
  let engage = 0;
  let hardCc = 0;
  let split = 0;
  let poke = 0;
  let scaling = 0;
  for (const { heroId } of heroes) {
    const profile = getBotHeroProfile(heroId ?? '');
    const { archetype } = profile;
    if (profile.isEngage) engage++;
    if (profile.hasHardCc) hardCc++;
    if (profile.canSplitPush) split++;
    if (profile.hasLongRangeProbe || archetype === 'mage') poke++;
    if (archetype === 'marksman' || archetype === 'mage') scaling++;
  }
  if (engage >= 2 && hardCc >= 3) return 'engage';
  if (split >= 2 && engage <= 2) return 'split';
  if (poke >= 2 && engage <= 1) return 'poke';
  return scaling >= 2 && avgLevel < GROWN_UP_LEVEL ? 'scaling' : 'balanced';
}
