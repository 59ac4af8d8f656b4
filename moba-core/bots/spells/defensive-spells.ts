/*
 * Holds the conditions under which a bot uses its protective spells. Each table entry pairs a
 * spell id with a rule that reads the shared situation and answers with ON_THE_SPOT, or with
 * undefined to wait. Flash is judged apart by isFlashDue, which answers only yes or no and does
 * not pick a landing point.
 */
import { botMemory } from '#core/bots/awareness/bot-memory';
import { healthRatio, manaRatio } from '#core/bots/awareness/unit-ratios';
import { igniteDamageAt } from '#core/bots/fight/attack-damage';
import {
  isAboutToBeHit,
  isCleansable,
  isHit,
  isIgnited,
  isNovice,
  isUnderTurretFire,
  noticesRightMoment,
  ON_THE_SPOT,
  type SpellRule,
  type SpellSituation,
} from '#core/bots/spells/spell-situation';
import { isInAttackRange } from '#core/combat/auto-attacks';
import { dist, isWithin } from '#core/kernel/geometry';
import { canFlash, hasCc, isOutOfPlay } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';

/** Spells that protect, speed up or restore the hero and its allies. */
export const DEFENSIVE_SPELLS: readonly (readonly [string, SpellRule])[] = [
  ['s_cleanse', (situation) => (needsCleanse(situation) ? ON_THE_SPOT : undefined)],
  ['s_barrier', (situation) => (needsBarrier(situation) ? ON_THE_SPOT : undefined)],
  ['s_heal', healHeroOrAlly],
  ['s_ghost', runFaster],
  ['s_clarity', (situation) => (needsMana(situation) ? ON_THE_SPOT : undefined)],
];

const NOVICE_DELAY_SEC = 0.25;

function needsCleanse(situation: SpellSituation): boolean {
  const { world, seat, hero, tier, nearestDistance, health } = situation;
  // Without a recorded time the control counts as held for 0 seconds, which makes a novice wait
  // and lets others react at once. If it was seen at 10.0, a novice may cleanse it from 10.25.
  const heldSec = world.timeSec - (botMemory(hero)._cleanseCcSeenAt ?? world.timeSec);
  if (
    isCleansable(hero) &&
    (nearestDistance <= 1050 || health < 0.78 || isUnderTurretFire(situation)) &&
    heldSec >= (isNovice(tier) ? NOVICE_DELAY_SEC : 0)
  ) {
    return true;
  }
  if (nearestDistance <= 780 && hero.buffs.some(({ key }) => key === 's_exhaust_dmg')) return true;
  if ((health < 0.34 || hero.hp <= igniteDamageAt(hero.level)) && isIgnited(hero)) return true;
  return hasCc(hero, 'slow') && seat.retreating && health < 0.48 && nearestDistance <= 680;
}

function needsBarrier(situation: SpellSituation): boolean {
  const { world, hero, tier, health, nearestDistance, enemyCount } = situation;
  const { teamfightSkill } = tier;
  if (health >= 0.52) return false;
  if (isUnderTurretFire(situation) || (teamfightSkill >= 0.3 && isAboutToBeHit(world, hero))) return true;
  const isJustHit = isHit(situation);
  const isPressed = nearestDistance <= 880 || enemyCount >= 1;
  // Skill raises the limit: 0.36 + 0.14 * 0.5 lets a bot with skill 0.5 act below 43%. Under 28%
  // the next rule asks for no skill, and a close enemy alone is enough.
  if (isJustHit && isPressed && health < 0.36 + 0.14 * teamfightSkill) return true;
  return health < 0.28 && (nearestDistance <= 780 || isJustHit || isIgnited(hero));
}

// ---------------------------------------------------------------- heal

function healHeroOrAlly(situation: SpellSituation) {
  const { world, seat, hero, tier, humanAllyIds, nearestDistance, health } = situation;
  if (health < 0.35 + 0.1 * tier.teamfightSkill) {
    const isPressed =
      nearestDistance <= 860 || isHit(situation) || isUnderTurretFire(situation) || isIgnited(hero);
    if (isPressed) return ON_THE_SPOT;
  }
  if (seat.retreating && health < 0.48 && nearestDistance <= 680) return ON_THE_SPOT;
  // Allies are considered only once the hero's own need is ruled out.
  const ally = findAllyInNeed(situation);
  if (!ally) return undefined;
  // Counted when the rule says yes, not when the spell takes effect, so evaluating the rule twice
  // counts twice.
  if (humanAllyIds.has(ally.id)) world.ai.telemetry.incHero(hero.id, 'humanSynergies');
  return ON_THE_SPOT;
}

const HEAL_RADIUS = 840;
const PRESSED_RADIUS = 820;
const JUST_HURT_SEC = 1.5;

function findAllyInNeed({
  world,
  hero,
  allies,
  visibleEnemies,
  humanAllyIds,
}: SpellSituation): Unit | undefined {
  // Takes the first match in list order, not the weakest. An ally at 40% health qualifies only if
  // its id is in humanAllyIds.
  return allies.find(
    (ally) =>
      ally !== hero &&
      ally.alive &&
      !isOutOfPlay(ally) &&
      isWithin(ally, hero, HEAL_RADIUS) &&
      healthRatio(ally) < (humanAllyIds.has(ally.id) ? 0.42 : 0.35) &&
      (world.timeSec - ally.lastHeroDamageTakenAt <= JUST_HURT_SEC ||
        visibleEnemies.some((enemy) => enemy.alive && isWithin(enemy, ally, PRESSED_RADIUS))),
  );
}

// ---------------------------------------------------------------- ghost and clarity

function runFaster(situation: SpellSituation) {
  const { hero } = situation;
  if (hero.buffs.some(({ key }) => key === 's_ghost')) return undefined;
  if (!wantsToFlee(situation) && !wantsToChase(situation)) return undefined;
  return noticesRightMoment(situation, 0.55) ? ON_THE_SPOT : undefined;
}

function wantsToFlee({ seat, health, nearestDistance }: SpellSituation): boolean {
  // An enemy nearer than 110 rules this out. At 41% health a hero that is not retreating neither
  // flees nor chases, because chasing starts at 42%.
  return (seat.retreating || health < 0.4) && nearestDistance >= 110 && nearestDistance <= 860;
}

function wantsToChase({ seat, hero, target, health, enemyCount, order }: SpellSituation): boolean {
  if (seat.retreating || !target || health < 0.42) return false;
  const distance = dist(hero.x, hero.y, target.x, target.y);
  if (distance < 240 || distance > 1250) return false;
  return healthRatio(target) < 0.78 || enemyCount >= 2 || order === 'GROUP_FIGHT';
}

const FOUNTAIN_RADIUS = 1400;
const CLARITY_RADIUS = 580;
const LOW_MANA = 0.45;

function needsMana({ world, hero, allies, nearestDistance, order }: SpellSituation): boolean {
  // Neutral heroes must leave before the fountain is looked up by team.
  if (!usesMana(hero) || hero.team === 'neutral') return false;
  const { fountainHeals } = world.mode;
  const { x, y } = world.map.fountain[hero.team];
  if (fountainHeals && dist(hero.x, hero.y, x, y) <= FOUNTAIN_RADIUS) return false;
  const mana = manaRatio(hero);
  // Where the fountain does not heal, waiting for it is pointless, so the hero always counts as
  // busy.
  const isBusy = nearestDistance <= 1550 || order === 'GROUP_FIGHT' || order === 'LANING' || !fountainHeals;
  if (mana < 0.42 && isBusy) return true;
  if (mana >= 0.75) return false;
  const needy = allies.filter(
    (ally) =>
      ally !== hero &&
      ally.alive &&
      usesMana(ally) &&
      manaRatio(ally) < LOW_MANA &&
      isWithin(ally, hero, CLARITY_RADIUS),
  ).length;
  // At 70% own mana two needy allies are required, at 60% one is enough; from 75% upwards allies
  // no longer matter.
  return needy >= 2 || (mana < 0.62 && needy >= 1);
}

function usesMana({ resourceType, stats }: Unit): boolean {
  return resourceType === 'mana' && stats.maxMp > 0;
}

// ---------------------------------------------------------------- flash

/** Whether the hero can only escape with Flash. */
export function isFlashDue(situation: SpellSituation): boolean {
  const { world, seat, hero, target, tier, takeover, health } = situation;
  const { nearest, nearestDistance, enemyCount, friendCount } = situation;
  if (!canFlash(hero)) return false;
  // The draw comes last, so it uses up a random number only for a novice below 18% health, who
  // then passes about one time in four. Moving it would shift the later draws of the AI random
  // stream.
  if (!takeover && isNovice(tier) && (health >= 0.18 || world.rng.ai.next() >= 0.25)) return false;
  if (health >= (enemyCount >= 2 ? 0.34 : 0.28) || (target && canFinish(hero, target))) return false;
  // Ranged enemies threaten from farther away: range 600 gives 765, while range 125 stays at the
  // minimum of 540.
  const isClose = nearest !== undefined && nearestDistance <= Math.max(540, nearest.stats.range + 165);
  const isShotAt = isUnderTurretFire(situation);
  if (!isClose && !isShotAt) return false;
  return isHit(situation) || isShotAt || seat.retreating || enemyCount > friendCount;
}

function canFinish(hero: Unit, target: Unit): boolean {
  // With 100 ad and a target of 2000 maxHp the limit is max(140, 280) = 280 hp.
  if (target.hp > Math.max(1.4 * hero.stats.ad, 0.14 * target.stats.maxHp)) return false;
  return isInAttackRange(hero, target, 40);
}
