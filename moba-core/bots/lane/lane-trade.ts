/*
 * Decides whether a laner hits its opponent now, and with what. tryLaneTrade first checks health,
 * tier and crowd, then picks a target, and prefers skills to a basic attack. After either one, a
 * short tether in the bot's memory makes the hero step back while its attack recharges, and the
 * time of the poke spaces out the next one. pokeForFree is a separate path for modes without skill
 * costs and leaves those two memory values alone.
 */
import { botMemory } from '#core/bots/awareness/bot-memory';
import { findNearest } from '#core/bots/awareness/enemies/heroes-around';
import { isLaningPhase } from '#core/bots/awareness/lanes/laning-phase';
import { healthRatio, manaRatio } from '#core/bots/awareness/unit-ratios';
import { findTradeTarget, isSkillSoonReady, type TradeTarget } from '#core/bots/lane/trade-target';
import { isUnderEnemyTurret, type WaveView } from '#core/bots/lane/wave-view';
import { tryCombo } from '#core/bots/skills/combo';
import { type BotActionContext, combatContextOf } from '#core/bots/turn/bot-contexts';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { distSq } from '#core/kernel/geometry';
import type { Unit } from '#core/model/unit';

const LEAST_SKILL = 0.28;
const FIT = 0.44;
/** Early in the match, bots do not trade near this many enemy minions. */
const CROWD = 9;
const CROWD_UNTIL_SEC = 540;
const HUMBLE_UNTIL_SEC = 600;

const SKILL_TETHER_SEC = 0.72;
const ATTACK_TETHER_SEC = 1.15;

/** Attacks an enemy laner with skills, trades basic attacks, or steps back in between. */
export function tryLaneTrade(context: BotActionContext, laneMinionCount: number): boolean {
  const { world, hero, tier } = context;
  const now = world.timeSec;
  if (!mayTrade(context, laneMinionCount, now)) return false;
  const choice = findTradeTarget(context);
  if (!choice) return false;
  const { target } = choice;
  const memory = botMemory(hero);
  const { autoAttack } = hero;
  // Retreating pays only while the attack recharges: during the windup, or with 0.16 seconds or
  // less left, the hero stays. If no step is possible, the code goes on and may poke again.
  if (now < memory._pokeTetherUntil && autoAttack.phase !== 'windup' && autoAttack.cooldownRemaining > 0.16) {
    if (stepBack(context, target, laneMinionCount)) return true;
  }

  // An urgent chance skips the pause below. A hero with range 125 counts 400 units as close, one
  // with range 550 counts 625.
  const isUrgent =
    choice.isPunished || choice.isBusy || choice.distance <= Math.max(hero.stats.range + 75, 400);
  // A skill of 1 gives 0.85 seconds between pokes, a skill of 0.28 about 2.97.
  const pause = Math.max(0.85, 3.8 - 2.95 * tier.pokeSpacingSkill);
  if (!isUrgent && now - memory._lastLanePokeAt < pause) return false;
  if (pokeWithSkills(context, choice, laneMinionCount)) {
    memory._pokeTetherUntil = now + SKILL_TETHER_SEC;
  } else if (mayTradeAttacks(hero, choice, laneMinionCount)) {
    memory._pokeTetherUntil = now + ATTACK_TETHER_SEC;
    context.attackUnit(target.id);
  } else {
    // Returning before the time is stored means that a failed attempt does not use up the pause.
    return false;
  }
  memory._lastLanePokeAt = now;
  context.telemetry.incHero(hero.id, 'tradesInitiated');
  return true;
}

function mayTrade(context: BotActionContext, minionCount: number, now: number): boolean {
  const { hero, role, tier, visibleEnemies } = context;
  if (tier.pokeSpacingSkill < LEAST_SKILL || role === 'jungle' || healthRatio(hero) < FIT) return false;
  if (visibleEnemies.length === 0 || (now < CROWD_UNTIL_SEC && minionCount >= CROWD)) return false;
  // Only melee heroes hold back after two deaths without a kill, since they have to come close to
  // trade.
  const isBeaten = hero.deaths >= 2 && hero.kills === 0 && now < HUMBLE_UNTIL_SEC;
  return !(isBeaten && hero.stats.rangeType === 'melee');
}

// ---------------------------------------------------------------- between two attacks

const BUSH_MAX_LEVEL = 6;
const BUSH_WAVE_SKILL = 0.65;
const BUSH_RADIUS = 380;
const BUSH_DANGER = 1.5;
const STEP = 230;

/** Moves out of the opponent's range and, early in the match, out of the minions' range as well. */
function stepBack(context: BotActionContext, target: Unit, minionCount: number): boolean {
  const { world, hero, team, tier, tactical, telemetry, moveTo } = context;
  if (
    hero.level <= BUSH_MAX_LEVEL &&
    tier.waveControlSkill >= BUSH_WAVE_SKILL &&
    minionCount >= 2 &&
    hero.bushId === 0
  ) {
    // The limit shrinks with every bush accepted, so the nearest one with little danger wins; NaN
    // in bushX means that none was found.
    let nearestSq = BUSH_RADIUS * BUSH_RADIUS;
    let bushX = Number.NaN;
    let bushY = 0;
    for (const { center } of world.map.bushes) {
      const distanceSq = distSq(hero.x, hero.y, center.x, center.y);
      if (distanceSq > nearestSq || tactical.sampleDanger(center.x, center.y) >= BUSH_DANGER) continue;
      nearestSq = distanceSq;
      bushX = center.x;
      bushY = center.y;
    }
    if (!Number.isNaN(bushX)) {
      moveTo(bushX, bushY);
      telemetry.incHero(hero.id, 'kiteSteps');
      return true;
    }
  }

  const home = world.map.fountain[team];
  const awayLength = Math.max(1, Math.sqrt(distSq(target.x, target.y, hero.x, hero.y)));
  const homeLength = Math.max(1, Math.sqrt(distSq(hero.x, hero.y, home.x, home.y)));
  // The opponent's direction weighs more than home, so the step never leads towards him: with him
  // exactly between hero and home, -0.55 + 0.45 still points away, and normalizing restores the
  // full 230 units.
  const dx = (0.55 * (hero.x - target.x)) / awayLength + (0.45 * (home.x - hero.x)) / homeLength;
  const dy = (0.55 * (hero.y - target.y)) / awayLength + (0.45 * (home.y - hero.y)) / homeLength;
  const length = Math.max(0.001, Math.sqrt(dx * dx + dy * dy));
  const x = hero.x + (dx / length) * STEP;
  const y = hero.y + (dy / length) * STEP;
  // A blocked point is not replaced by another one; false lets tryLaneTrade consider a new poke in
  // the same turn.
  if (!world.navGrid.isWalkable(x, y, team)) return false;
  moveTo(x, y);
  telemetry.incHero(hero.id, 'kiteSteps');
  return true;
}

// ---------------------------------------------------------------- attacking

const POKE_MANA = 0.25;
const MELEE_POKE_RANGE = 540;
const MELEE_POKE_CROWD = 7;
const MOST_CHANCE = 0.95;

function pokeWithSkills(context: BotActionContext, choice: TradeTarget, minionCount: number): boolean {
  const { world, hero, tier } = context;
  const { target, distance, radius } = choice;
  if (manaRatio(hero) < POKE_MANA || distance > radius) return false;
  const isRanged =
    hero.stats.rangeType === 'ranged' || getBotHeroProfile(hero.heroId ?? '').hasLongRangeProbe;
  const isClose = distance <= MELEE_POKE_RANGE && minionCount <= MELEE_POKE_CROWD && isSkillSoonReady(hero);
  if (!isRanged && !isClose) return false;
  // Better tiers accept slightly worse chances, but the cap keeps some doubt: 0.9 + 0.1 becomes
  // 0.95, so about one cast in twenty is still declined.
  const confidence = 0.1 * tier.pokeSpacingSkill;
  return tryCombo(
    combatContextOf(
      context,
      target,
      (chance) => world.rng.ai.next() < Math.min(MOST_CHANCE, chance + confidence),
    ),
  );
}

const ATTACK_READY_SEC = 0.1;
const REACH_SLACK = 15;

function mayTradeAttacks(hero: Unit, { target, distance }: TradeTarget, minionCount: number): boolean {
  const { stats, radius, autoAttack, level } = hero;
  // The radii are added because the distance runs between the centres of the two heroes.
  if (distance > stats.range + radius + target.radius + REACH_SLACK) return false;
  const isFar = distance > Math.max(stats.range + 45, 360);
  // Up to level 5, a target beyond the isFar limit lowers the accepted number of minions from five
  // to four.
  return autoAttack.cooldownRemaining <= ATTACK_READY_SEC && minionCount <= (level <= 5 && isFar ? 4 : 5);
}

// ---------------------------------------------------------------- skills without a cost

/**
 * Where skills cost nothing, laners do not save them for a good trade: they use them on the nearest opponent, without
 * leaving their place. Later in the match, teams push or fight together, and single shots would hold up both.
 */
export function pokeForFree(context: BotActionContext, view: WaveView): boolean {
  const { world, hero, visibleEnemies } = context;
  if (!world.mode.zeroSkillCost || !isLaningPhase(world) || hero.castState) return false;
  // The turret would defend its hero.
  if (isUnderEnemyTurret(view, hero, hero.x, hero.y)) return false;
  const enemy = findNearest(visibleEnemies, hero);
  // No chance function is passed here, unlike in pokeWithSkills, so the tier's confidence plays no
  // part.
  return enemy !== undefined && tryCombo({ ...combatContextOf(context, enemy), keepsPlace: true });
}
