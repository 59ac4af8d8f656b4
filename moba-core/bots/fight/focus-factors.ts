/*
 * Turns the current state of a fight into one multiplier per enemy, where 1 means nothing special.
 * The caller builds a single FocusChoice per decision and passes it for each enemy; every factor
 * reads from it and returns its own rating, and the ratings are multiplied. The marksman distance
 * has to be worked out over the whole list of targets beforehand, because the reach factor
 * compares each enemy with the nearest one. Nothing here writes to the bot's memory or the
 * blackboard. Most bonuses grow with the bot's teamfight skill or need a minimum of it.
 */
import { botMemory } from '#core/bots/awareness/bot-memory';
import type { TacticalMap } from '#core/bots/awareness/team/tactical-map';
import { liveNote } from '#core/bots/awareness/team/team-notes';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import { isCarry } from '#core/bots/fight/hero-kinds';
import { isGoingHome } from '#core/bots/fight/trade';
import type { BotHeroProfile } from '#core/heroes/profiles/bot-hero-profile';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { dist, distSq } from '#core/kernel/geometry';
import { CC_FLAGS } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';

/** Everything that affects the choice between several enemies. */
export interface FocusChoice {
  readonly hero: Unit;
  readonly heroProfile: BotHeroProfile;
  /**
   * Also holds enemies that are out of range or cannot be targeted now, so that they still count
   * as guards of others.
   */
  readonly candidates: readonly Unit[];
  /**
   * May contain the hero itself, which is why the loops over it skip the hero.
   */
  readonly allies: readonly Unit[];
  /**
   * When undefined, no ally gets the bonus for low health.
   */
  readonly protectAllyIds: ReadonlySet<number> | undefined;
  readonly tactical: TacticalMap;
  readonly profile: BotDifficultyProfile;
  /** Enemies farther away than this are hardly considered. */
  readonly engageRadius: number;
  /** Distance of the nearest enemy if the hero is a marksman with several targets, otherwise undefined. */
  readonly nearestForMarksman: number | undefined;
}

/** How much more valuable the enemy is now than usual. */
export function rateSituation(choice: FocusChoice, enemy: Unit, distance: number): number {
  // As a product, the advantages compound: at skill 1 a stunned enemy (1.53) with less than 15%
  // health (1.95) already reaches about 2.98.
  return (
    rateCondition(choice, enemy) *
    rateProtection(choice, enemy) *
    rateSpells(choice, enemy) *
    rateTeamFocus(choice, enemy, distance) *
    rateStanding(choice, enemy, distance) *
    rateMarksmanReach(choice, enemy, distance) *
    rateHabit(choice, enemy, distance)
  );
}

/**
 * One of these flags is enough, and several at once give the bonus only once.
 */
const CC_MASK_DISABLED =
  CC_FLAGS.stun | CC_FLAGS.airborne | CC_FLAGS.charm | CC_FLAGS.pull | CC_FLAGS.root | CC_FLAGS.polymorph;

/** Enemies that are immobilised, injured or recalling. */
function rateCondition({ profile }: FocusChoice, enemy: Unit): number {
  const health = healthRatio(enemy);
  let rating = 1;
  if ((enemy.ccMask & CC_MASK_DISABLED) !== 0) rating *= 1.25 + 0.28 * profile.teamfightSkill;
  if (health < 0.15) rating *= 1.95;
  else if (health < 0.3) rating *= 1.55;
  // Stacks with the health bonus above: at 10% health an enemy going home gets 1.95 * 2.45, about
  // 4.8. From 55% health upwards the smaller factor applies.
  if (isGoingHome(enemy)) rating *= health < 0.55 ? 2.45 : 1.7;
  return rating;
}

const CARRY_RADIUS_SQ = 450 * 450;
const PROTECTED_RADIUS_SQ = 520 * 520;
const PROTECTED_HEALTH = 0.42;

/** Enemies attacking an ally who needs protection. */
function rateProtection(choice: FocusChoice, enemy: Unit): number {
  const { hero, heroProfile, allies, protectAllyIds } = choice;
  const { teamfightSkill } = choice.profile;
  const isPeeler = heroProfile.isPeeler || heroProfile.archetype === 'support';
  // Only protectors with some skill guard healthy carries; the low-health rule further down holds
  // for every archetype.
  const peels = isPeeler && teamfightSkill >= 0.35;
  let rating = 1;
  for (let i = 0; i < allies.length; i++) {
    const ally = allies[i]!;
    if (ally === hero || !ally.alive) continue;
    const distanceSq = distSq(ally.x, ally.y, enemy.x, enemy.y);
    // Being near the carry is enough, no attack is checked. Taking the maximum keeps several
    // threatened allies from adding up. At skill 0.5 this gives 1.6 and beats the 1.55 below, at
    // skill 0.4 it gives 1.48 and loses to it.
    if (peels && distanceSq <= CARRY_RADIUS_SQ && isCarry(ally))
      rating = Math.max(rating, 1 + 1.2 * teamfightSkill);
    if (distanceSq > PROTECTED_RADIUS_SQ || !protectAllyIds?.has(ally.id)) continue;
    if (healthRatio(ally) < PROTECTED_HEALTH) rating = Math.max(rating, 1.55);
  }
  return rating;
}

/** Enemies without their defensive or offensive spells. */
function rateSpells({ tactical, profile }: FocusChoice, { id }: Unit): number {
  const { teamfightSkill } = profile;
  // Cooldowns are judged at the moment of the blackboard's last update, not at the current world
  // time.
  const now = tactical.blackboard.lastUpdatedAt;
  let rating = 1;
  // The two cases exclude each other, so a missing flash is not counted again when both summoner
  // spells are gone.
  if (tactical.isEnemyBothSummonersOnCd(id, now)) rating *= 1 + 0.38 * teamfightSkill;
  else if (tactical.isEnemyFlashOnCd(id, now)) rating *= 1 + 0.28 * teamfightSkill;
  // A missing ultimate and missing hard crowd control count once together.
  if (tactical.isEnemyUltOnCd(id, now) || tactical.isEnemyHardCcOnCd(id, now))
    rating *= 1 + 0.15 * teamfightSkill;
  return rating;
}

/** Enemies attacked by allies, and the team's common target. */
function rateTeamFocus(choice: FocusChoice, { id }: Unit, distance: number): number {
  const { hero, allies, tactical, profile, engageRadius } = choice;
  const { teamfightSkill, focusPriorityAlpha } = profile;
  const { blackboard } = tactical;
  const engagement = liveNote(blackboard.teamEngageWindow, blackboard.lastUpdatedAt);
  let rating = 1;
  if (engagement?.targetId === id && distance <= engageRadius + 480) {
    // The floor of 0.4 gives even the weakest bot a factor of 1.22, so that it follows the team's
    // engagement.
    rating *= 1 + 0.55 * Math.max(0.4, teamfightSkill);
  }
  if (blackboard.humanFocusTargetId === id && distance <= engageRadius + 280) rating *= 1.35;
  if (teamfightSkill >= 0.35 && blackboard.primaryFocusHeroId === id && distance <= engageRadius + 320) {
    rating *= 1.14 + 0.42 * teamfightSkill;
  }
  // The count of attackers is left to skilled bots with company and to enemies near enough to join
  // in on.
  if (teamfightSkill < 0.62 || allies.length < 2 || distance > engageRadius + 260) return rating;
  let attackers = 0;
  for (let i = 0; i < allies.length; i++) {
    const ally = allies[i]!;
    if (ally !== hero && isAttacking(ally, id, choice.candidates)) attackers++;
  }
  // With an alpha of 0.8, three attackers add 0.432; a fourth would make it 0.576, which is cut to
  // 0.45.
  return rating * (1 + Math.min(0.45, 0.18 * attackers * focusPriorityAlpha));
}

function isAttacking(ally: Unit, enemyId: number, enemies: readonly Unit[]): boolean {
  if (!ally.alive || ally.autoAttack.targetId !== enemyId) return false;
  // Having the enemy as attack target is not enough: an ally who is still far away does not count
  // as attacking.
  const reach = ally.stats.range + 380;
  for (let i = 0; i < enemies.length; i++) {
    const { id, x, y } = enemies[i]!;
    if (id === enemyId) return distSq(ally.x, ally.y, x, y) <= reach * reach;
  }
  // An enemy missing from the list has no known position here, so the ally is not counted.
  return false;
}

/** Strong enemies, and damage dealers without protection. */
function rateStanding(choice: FocusChoice, enemy: Unit, distance: number): number {
  const { candidates, tactical, engageRadius } = choice;
  const { teamfightSkill } = choice.profile;
  const isFed = tactical.blackboard.fedEnemyHeroId === enemy.id || enemy.killStreak >= 4;
  let rating = 1;
  if (teamfightSkill >= 0.45 && isFed && distance <= engageRadius + 320) {
    // A streak of 4 counts as 1 and a streak of 6 as 3, so at skill 1 they add 0.24 and 0.32, the
    // cap. An enemy named by the blackboard without a streak still adds 0.2.
    const streak = Math.max(0, enemy.killStreak - 3);
    rating += Math.min(0.32, (0.2 + 0.04 * streak) * teamfightSkill);
  }
  if (teamfightSkill < 0.55 || candidates.length < 2 || distance > engageRadius + 260) return rating;
  if (!isCarry(enemy) || isGuarded(enemy, candidates)) return rating;
  // The bonus jumps for the best bots: just below 0.92 it is about 1.22, from there on 1.4.
  return rating * (teamfightSkill >= 0.92 ? 1.4 : 1 + 0.24 * teamfightSkill);
}

const GUARD_RADIUS_SQ = 620 * 620;

function isGuarded(enemy: Unit, candidates: readonly Unit[]): boolean {
  for (let i = 0; i < candidates.length; i++) {
    const guard = candidates[i]!;
    // The enemy cannot guard itself, and the dead guard nobody.
    if (guard === enemy || !guard.alive) continue;
    if (distSq(guard.x, guard.y, enemy.x, enemy.y) > GUARD_RADIUS_SQ) continue;
    const { isPeeler, archetype } = getBotHeroProfile(guard.heroId ?? '');
    if (isPeeler || archetype === 'tank' || archetype === 'support') return true;
  }
  return false;
}

/** Marksmen prefer targets in range and do not walk past one enemy to reach another. */
function rateMarksmanReach(choice: FocusChoice, enemy: Unit, distance: number): number {
  const { hero, profile, nearestForMarksman: nearest } = choice;
  if (nearest === undefined) return 1;
  const reach = hero.stats.range + hero.radius + enemy.radius;
  if (distance <= reach + 75) return 1.5;
  // No penalty just past the reach, when even the nearest enemy is far off, or when this one is
  // hardly farther than the nearest.
  if (distance <= reach + 90 || nearest > reach + 240 || distance - nearest <= 150) return 1;
  // A nearly dead enemy is worth walking past others.
  if (healthRatio(enemy) < 0.16) return 1;
  // With a reach of 600, the nearest enemy at 500 and this one at 800, the factor is 0.42, or 0.18
  // if a skilled bot would need more than 2.5 times its attack damage to kill it.
  return profile.teamfightSkill >= 0.55 && enemy.hp > 2.5 * hero.stats.ad ? 0.18 : 0.42;
}

/** The enemy that the hero is already fighting. */
function rateHabit({ hero, engageRadius }: FocusChoice, { id }: Unit, distance: number): number {
  const { _lastFocusTargetId } = botMemory(hero);
  // -1 means that no target has been remembered yet; the current attack target then takes its
  // place.
  const lastId = _lastFocusTargetId === -1 ? hero.autoAttack.targetId : _lastFocusTargetId;
  // The small bonus keeps the bot from switching back and forth between enemies of nearly equal
  // score.
  return lastId === id && distance <= engageRadius + 140 ? 1.14 : 1;
}

/** Distance of the nearest enemy for a marksman with several targets. */
export function nearestForMarksman(
  hero: Unit,
  { archetype }: BotHeroProfile,
  eligible: readonly Unit[],
  { teamfightSkill }: BotDifficultyProfile,
): number | undefined {
  // Undefined switches the reach factor off, as there is nothing to compare with a single target.
  if (archetype !== 'marksman' || teamfightSkill < 0.45 || eligible.length < 2) return undefined;
  let nearest = Number.POSITIVE_INFINITY;
  for (let i = 0; i < eligible.length; i++) {
    const { x, y } = eligible[i]!;
    nearest = Math.min(nearest, dist(hero.x, hero.y, x, y));
  }
  return nearest;
}
