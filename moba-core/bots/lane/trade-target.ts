/*
 * Picks the visible enemy a laner should attack, or none. The search first drops enemies that are
 * dead, unselectable, too far away or in a spot that is unsafe because of their turret. The rest
 * go through a scoring step that can veto them, demands at least one concrete reason to attack and
 * then weighs health, distance and circumstances into one number. Facts about the bot are gathered
 * once per search and shared by all comparisons. Nothing is stored between calls; punishable
 * misses are only read from the bot's memory.
 */
import { botMemory } from '#core/bots/awareness/bot-memory';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import type { BotActionContext } from '#core/bots/turn/bot-contexts';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { dist, distSq, isWithin } from '#core/kernel/geometry';
import type { SkillKey } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

/** The enemy laner that is worth attacking. */
export interface TradeTarget {
  target: Unit;
  distance: number;
  /** The search radius. */
  radius: number;
  /** Whether it just missed the bot with a skill. */
  isPunished: boolean;
  /** Whether it is attacking somebody else. */
  isBusy: boolean;
}

const BASIC_SLOTS: readonly SkillKey[] = ['Q', 'W', 'E'];
const SOON_SEC = 0.25;

/**
 * Needs a learned basic skill with at most 0.25 seconds of cooldown left. Mana is not checked, so
 * a ready skill may still be unaffordable.
 */
export function isSkillSoonReady({ skills }: Unit): boolean {
  if (!skills) return false;
  for (const slot of BASIC_SLOTS) {
    const { rank, cooldownRemaining } = skills[slot];
    if (rank > 0 && cooldownRemaining <= SOON_SEC) return true;
  }
  return false;
}

/** Data about the bot itself, used when several enemies are compared. */
interface Trader {
  context: BotActionContext;
  now: number;
  health: number;
  isMelee: boolean;
  hasSkill: boolean;
  isEarlyHero: boolean;
  alliesNear: number;
}

/** The enemy with the highest score; the first one in a tie. */
export function findTradeTarget(context: BotActionContext): TradeTarget | undefined {
  const { world, hero, visibleEnemies, isUnsafeUnderEnemyTurret } = context;
  const { hasLongRangeProbe, powerPhase } = getBotHeroProfile(hero.heroId ?? '');
  const isMelee = hero.stats.rangeType === 'melee';
  const hasSkill = isSkillSoonReady(hero);
  const trader: Trader = {
    context,
    now: world.timeSec,
    health: healthRatio(hero),
    isMelee,
    hasSkill,
    isEarlyHero: powerPhase === 'early',
    alliesNear: countAlliesNear(context),
  };
  const skillRadius = hasSkill ? 480 : 340;
  // Ranged heroes and long-range probers search at least 720 units. Other melee heroes get 480
  // with a skill nearly ready, otherwise 340, so a melee range of 125 gives max(200, 340) = 340
  // without a skill.
  const radius = Math.max(hero.stats.range + 75, !isMelee || hasLongRangeProbe ? 720 : skillRadius);
  let best: TradeTarget | undefined;
  let bestScore = Number.NEGATIVE_INFINITY;
  for (const enemy of visibleEnemies) {
    if (!enemy.alive || !enemy.selectable) continue;
    const distance = dist(hero.x, hero.y, enemy.x, enemy.y);
    if (distance > radius || isUnsafeUnderEnemyTurret(enemy.x, enemy.y)) continue;
    const isPunished = isPunishable(hero, enemy, trader.now);
    const isBusy = isAttackingOther(hero, enemy);
    const score = scoreTrade(trader, enemy, distance, isPunished, isBusy);
    if (score === undefined || score <= bestScore) continue;
    best = { target: enemy, distance, radius, isPunished, isBusy };
    bestScore = score;
  }
  return best;
}

function countAlliesNear({ hero, allies }: BotActionContext): number {
  // Starts at 1 for the bot itself, because the enemy count it is compared with also includes the
  // target.
  let count = 1;
  for (const ally of allies) if (ally !== hero && ally.alive && isWithin(ally, hero, 850)) count++;
  return count;
}

function isPunishable(hero: Unit, enemy: Unit, now: number): boolean {
  const { _punishEnemyId, _punishEnemyUntil } = botMemory(hero);
  return _punishEnemyId === enemy.id && now < _punishEnemyUntil;
}

function isAttackingOther(hero: Unit, { autoAttack }: Unit): boolean {
  return autoAttack.phase === 'windup' && autoAttack.targetId !== null && autoAttack.targetId !== hero.id;
}

const FIT = 0.44;

/** Undefined if the enemy should not be attacked. */
function scoreTrade(
  trader: Trader,
  enemy: Unit,
  distance: number,
  isPunished: boolean,
  isBusy: boolean,
): number | undefined {
  const { context, now, health, isMelee, hasSkill, alliesNear } = trader;
  const { hero, tactical, visibleEnemies } = context;
  const { range } = hero.stats;
  let enemiesNear = 0;
  for (const other of visibleEnemies) if (other.alive && isWithin(other, enemy, 750)) enemiesNear++;
  // Equal numbers are allowed: alone against one enemy passes, alone against two is refused.
  if (enemiesNear > alliesNear) return undefined;

  const lead = health - healthRatio(enemy);
  const isStronger = enemy.level > hero.level || (hero.deaths > enemy.deaths && lead < 0.12);
  const isFit = health >= FIT;
  const isClose = distance <= Math.max(range + 45, 360) && isFit;
  // For a ranged bot, a distance below range - 40 is also within the close limit, so this refuses
  // only when its health is under 0.44. A melee bot is refused at any distance that is not close,
  // or when unfit.
  if (isStronger && !isClose && !isPunished && !isBusy && (isMelee || distance < range - 40)) {
    return undefined;
  }
  if (!isBusy && !isPunished && isMelee && distance <= 380 && isProbablyBait(trader, enemy)) return undefined;

  const hasBait = hasLastHitNear(context, enemy);
  const isHardCcDown = tactical.isEnemyHardCcOnCd(enemy.id, now);
  const isFlashDown = tactical.isEnemyFlashOnCd(enemy.id, now);
  const areBothDown = tactical.isEnemyBothSummonersOnCd(enemy.id, now);
  const isSpike =
    (trader.isEarlyHero && now < 480 && hero.level >= enemy.level && lead >= -0.04) ||
    (hero.level > enemy.level && lead >= 0);
  const hasSpacing = !isMelee && enemy.stats.rangeType === 'melee' && distance >= 320;
  const isFavourable = isClose || (distance <= Math.max(range + 95, 450) && isFit && !isStronger);
  // A poke needs more than a ready skill: a level or early-game edge, missing enemy summoners, or
  // a health lead of at least 0.04.
  const hasPoke =
    hasSkill &&
    !isStronger &&
    (isSpike || isFlashDown || areBothDown || lead >= 0.04) &&
    distance <= Math.max(range + 110, 420);
  // A missing flash or a power spike is not a reason by itself; they only enable the poke and
  // raise the score.
  const hasReason =
    isFavourable || isPunished || isBusy || hasBait || isHardCcDown || hasSpacing || hasPoke || lead >= 0.12;
  if (!hasReason) return undefined;

  // The base can be negative: a lead of 0.2 at distance 400 gives 6 - 8 = -2. This is why the
  // search starts from negative infinity rather than zero.
  let score = 30 * lead - 0.02 * distance;
  if (isFavourable) score += 38;
  if (isPunished) score += 42;
  if (isBusy) score += 30;
  if (hasBait) score += 35;
  // The larger bonus replaces the flash bonus, so the two never add up.
  if (areBothDown) score += 40;
  else if (isFlashDown) score += 26;
  if (isSpike) score += 20;
  if (isHardCcDown) score += 20;
  if (hasSpacing) score += 18;
  return score;
}

const BAIT_AWARENESS = 0.6;
const SIGHTING_SEC = 14;

/** An enemy with little health close to the bot while others are missing: probably a trap. */
function isProbablyBait({ context, now, health }: Trader, enemy: Unit): boolean {
  const { hero, lane, tier, tactical } = context;
  const { missingEnemyCount, enemyJunglerSighting: sighting } = tactical.blackboard;
  if (tier.tradeAwareness < BAIT_AWARENESS || missingEnemyCount < 1) return false;
  // A recent sighting on another side clears the suspicion, except in mid, where it is ignored.
  const isJunglerElsewhere =
    lane !== 'mid' && sighting !== null && sighting.side !== lane && now - sighting.seenAt <= SIGHTING_SEC;
  return !isJunglerElsewhere && enemy.deaths > hero.deaths && healthRatio(enemy) < 0.78 * health;
}

const LAST_HIT_HEALTH = 135;

/** The enemy will probably approach a dying minion. */
function hasLastHitNear({ world, team }: BotActionContext, enemy: Unit): boolean {
  const { units } = world;
  const reach = enemy.stats.range + 150;
  for (let i = 0; i < units.length; i++) {
    const unit = units[i]!;
    // Only minions of the bot's own team count, since those are the ones the enemy can last-hit.
    if (unit.kind !== 'minion' || !unit.alive || unit.team !== team || unit.hp > LAST_HIT_HEALTH) continue;
    if (distSq(unit.x, unit.y, enemy.x, enemy.y) <= reach * reach) return true;
  }
  return false;
}
