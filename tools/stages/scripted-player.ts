import { stageArenaPillars } from '#adventure/common/arena-geometry';
import { advanced, directionTo, facingVector, groundDistance } from '#adventure/common/ground-geometry';
import { advisedWares, nextPurchase } from '#adventure/common/shop-shelves';
import type { StageInput } from '#adventure/stage/run/input-trace';
import type { StageEnemy } from '#adventure/stage/run/run-records';
import { allyDanger } from '#adventure/stage/run/run-telegraphs';
import type { StageRun } from '#adventure/stage/run/stage-run';
import { canRankUpSkill } from '#core/combat/skill-ranks';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { SKILL_KEYS, type SkillKey, TICK_DT } from '#core/model/basics';
import type { ScenePoint } from '#core/sessions/arena-scene';
import { steerBehindPillar } from './pillar-cover';

/*
 * A fair player that knows only what the screen shows and acts only through the input. It shops, dodges,
 * casts and keeps its distance.
 */

export const ANYWHERE = 100;
const HEADINGS = Array.from({ length: 16 }, (_, step) => facingVector((step * Math.PI) / 8));
type DamageProfile = ReturnType<typeof getBotHeroProfile>['damageProfile'];

/** Minimum number of ticks between two presses of a button. */
const PRESS_EVERY = 6;
const SHOPPING_TICKS = 30;
/** A step between two strikes takes less, unless a pillar is in the way. */
const SIDESTEP_TICKS = 30;
const FLASH_M = 4;
const LAST_MOMENT_SEC = 0.15;
const FIT_SHARE = 0.4;
const AT_CAULDRON_M = 6;
const DRAWN_M = 4.5;

/**
 * For a second try: whoever fought in the open takes cover, whoever hid fights in the open, and guards of the
 * cauldron buy other items.
 */
export function chooseOtherwise(run: StageRun): StageInput {
  return chooseInput(run, true);
}

export function chooseInput(run: StageRun, hasLost = false): StageInput {
  const upkeep = { buyItemId: chooseWare(run, hasLost), levelUpSkill: chooseLevelUp(run) };
  if (run.nativeDrill) return { ...upkeep, ...drill(run) };
  if (run.cauldron) return { ...upkeep, ...guard(run) };
  return { ...upkeep, ...(needsCover(run, hasLost) ? fightFromCover(run) : fight(run)) };
}

/** All beasts strike physically, so armour helps whoever must stand next to them. */
const FIGHTERS_WISHES: Partial<Record<DamageProfile, readonly string[]>> = {
  ad: ['i_boot_tabi', 'i_hydra', 'i_rand', 'i_ga', 'i_bt'],
  tank: ['i_boot_tabi', 'i_sun', 'i_hydra', 'i_rand', 'i_thorn'],
};

const STRIKERS_ITEMS = ['i_hydra', 'i_boot_zerk', 'i_ie', 'i_hurricane', 'i_bt'];
const GUARDS_WISHES: typeof FIGHTERS_WISHES = {
  ad: STRIKERS_ITEMS,
  tank: STRIKERS_ITEMS,
  ap: ['i_luden', 'i_rab', 'i_boot_sorc', 'i_void', 'i_lich'],
};

function chooseWare(run: StageRun, hasLost: boolean): string | undefined {
  const { damageProfile } = getBotHeroProfile(run.player.heroId);
  const wishes = run.cauldron ? !hasLost && GUARDS_WISHES[damageProfile] : FIGHTERS_WISHES[damageProfile];
  return wishes ? buyNext(run, wishes) : buyAdvised(run);
}

/** Buys the items that the shop recommends, one after the other. */
export function buyAdvised(run: StageRun): string | undefined {
  return buyNext(
    run,
    advisedWares(run.player.heroId).map(({ id }) => id),
  );
}

function buyNext(run: StageRun, wishes: readonly string[]): string | undefined {
  const { inShopZone, items } = run.player;
  if (!inShopZone || run.tickCount >= SHOPPING_TICKS) return undefined;
  return nextPurchase(wishes, items, (id) => run.quoteItem(id).canBuy);
}

export function chooseLevelUp({ player }: StageRun): SkillKey | undefined {
  if (player.skillPoints === 0) return undefined;
  const order: SkillKey[] = ['R', ...getBotHeroProfile(player.heroId).skillOrder];
  return order.find((key) => canRankUpSkill(player.level, SKILL_KEYS.indexOf(key), player.skillRanks[key]));
}

// ---------------------------------------------------------------- a fight

/**
 * From the second chapter on, ranged heroes fight from behind a pillar. The others only rest there.
 */
function needsCover({ player, stage, enemies, timeSec }: StageRun, hasLost: boolean): boolean {
  const foes = enemies.filter(({ alive }) => alive);
  if (foes.every(({ kind }) => kind === 'archer')) return false;
  if (player.isRanged) return stage.chapter > 1 !== hasLost;
  const health = player.hp / player.maxHp;
  const isRested = health > 0.97 || (foes.length === 1 && health > 0.2);
  const isLate = timeSec > stage.timeLimitSec - 25;
  const isHard = stage.chapter > 1 && !hasLost;
  return isHard && !isRested && !isLate && !foes.some(({ stunTimer }) => stunTimer > 0.3);
}

function fightFromCover(run: StageRun): StageInput {
  const target = chooseTarget(run);
  if (!target || isCasting(run)) return {};
  return (
    flashOut(run) ?? {
      attack: true,
      targetId: target.id,
      ...steerBehindPillar(run),
      ...pressInCover(run, target),
    }
  );
}

/** A dash to the target would lead out of the cover, but one on the spot hurts whoever is close. */
function pressInCover(run: StageRun, target: StageEnemy): StageInput | undefined {
  const press = choosePress(run, target);
  const skill = press?.castSkill && run.skills[press.castSkill];
  if (skill?.kind !== 'dash') return press;
  const isNear = groundDistance(run.player, target) <= skill.radiusM + target.radius;
  return isNear ? { ...press, aimX: run.player.x, aimZ: run.player.z } : undefined;
}

/** Goes out to meet beasts, because those much nearer to the hero than to the cauldron attack him instead. */
function guard(run: StageRun): StageInput {
  const { player } = run;
  const target = chooseTarget(run);
  if (!target || isCasting(run)) return {};
  const leap = flashOut(run);
  if (leap) return leap;
  const way = findEscape(run);
  if (way) return steer(way);
  const toCauldron = groundDistance(target, run.cauldron!);
  const isFit = player.hp > FIT_SHARE * player.maxHp;
  const isToMeet =
    isFit && toCauldron > AT_CAULDRON_M && groundDistance(player, target) + DRAWN_M > toCauldron;
  const toTarget = directionTo(player, target);
  const heading = isToMeet ? toTarget : sidestep(run, toTarget);
  return { attack: true, targetId: target.id, ...(heading && steer(heading)), ...choosePress(run, target) };
}

export function isCasting({ combat }: StageRun): boolean {
  return Boolean(combat?.hero.pendingCast || combat?.hero.channelState || combat?.hero.castState);
}

function fight(run: StageRun): StageInput {
  const { player } = run;
  const target = chooseTarget(run);
  if (!target) return {};
  const leap = flashOut(run);
  if (leap) return leap;
  const way = findEscape(run);
  if (way) return { ...steer(way), dodge: true };
  // The first stage's test requires dodging two lunges of the wolf, so the wolf must stay alive until then.
  const isLearning = run.isFirstLesson && run.examEvasionSuccess < 2 && player.hp > player.maxHp / 3;
  const hasWolf = run.enemies.some(({ alive, kind }) => alive && kind === 'imp');
  if (isLearning && run.spawnedWaves === 2 && hasWolf) return {};

  const cover = findBaitingPlace(run, target);
  const toTarget = directionTo(player, target);
  const isOutOfReach = !run.usesCoreCombat && groundDistance(player, target) > player.attackRange + 1;
  const heading = cover ? directionTo(player, cover) : isOutOfReach ? toTarget : sidestep(run, toTarget);
  const press = isLearning ? undefined : choosePress(run, target);
  // An attack order would interrupt a cast in progress.
  if (isCasting(run)) return {};
  return { attack: true, targetId: target.id, ...(heading && steer(heading)), ...press };
}

/** The weakest of all enemies that are about as close as the nearest. */
function chooseTarget(run: StageRun): StageEnemy | undefined {
  const nearest = run.findNearestEnemy(ANYWHERE);
  if (!nearest) return undefined;
  const reach = Math.max(run.player.attackRange, groundDistance(run.player, nearest) + 1);
  const near = run.enemies.filter((enemy) => enemy.alive && groundDistance(run.player, enemy) <= reach);
  return near.reduce((weakest, enemy) => (enemy.hp < weakest.hp ? enemy : weakest));
}

/**
 * A way out of the marked areas, if there is time; outside of them, a direction that does not lead into one.
 */
function findEscape(run: StageRun): ScenePoint | undefined {
  const { player, telegraphs } = run;
  if (allyDanger(run, player) < -0.4) return undefined;
  const seconds = Math.min(...telegraphs.map(({ duration, elapsed }) => duration - elapsed + TICK_DT));
  const dangerAlong = (heading: ScenePoint) =>
    allyDanger(run, run.clampToArena(advanced(player, heading, player.speed * seconds), 1));
  const best = HEADINGS.reduce((safest, heading) =>
    dangerAlong(heading) < dangerAlong(safest) ? heading : safest,
  );
  return dangerAlong(best) < (hasFlash(run) ? FLASH_M : 0) ? best : undefined;
}

/**
 * For areas too large to leave on foot; used only at the last moment, because walking may still be enough.
 */
function flashOut(run: StageRun): StageInput | undefined {
  const { player, telegraphs } = run;
  const isDue = telegraphs.some(({ duration, elapsed }) => duration - elapsed < LAST_MOMENT_SEC);
  if (!isDue || !hasFlash(run) || allyDanger(run, player) < 0) return undefined;
  const landing = (heading: ScenePoint) => run.clampToArena(advanced(player, heading, FLASH_M), 1);
  const best = HEADINGS.reduce((safest, heading) =>
    allyDanger(run, landing(heading)) < allyDanger(run, landing(safest)) ? heading : safest,
  );
  const { x: aimX, z: aimZ } = landing(best);
  if (allyDanger(run, { x: aimX, z: aimZ }) >= 0) return undefined;
  return { ...steer(best), castSpellSlot: player.spells.indexOf('s_flash') as 0 | 1, aimX, aimZ };
}

function hasFlash({ player }: StageRun): boolean {
  const slot = player.spells.indexOf('s_flash');
  return slot >= 0 && !player.spellCooldowns[slot];
}

/**
 * A place in front of a pillar, seen from a boss who may charge into it. In the lesson on baiting, the hero
 * waits there.
 */
function findBaitingPlace(run: StageRun, enemy: StageEnemy): ScenePoint | undefined {
  const isLesson = run.lesson?.primaryMetric === 'interrupt_rescue' && enemy.kind !== 'archer';
  if (!enemy.isBoss && !isLesson) return undefined;
  const away = (place: ScenePoint) => groundDistance(run.player, place);
  const pillar = stageArenaPillars.reduce((nearest, other) =>
    away(other) < away(nearest) ? other : nearest,
  );
  return away(pillar) > pillar.r + 4 ? pillar : undefined;
}

export function choosePress(run: StageRun, target: StageEnemy): StageInput | undefined {
  if (run.tickCount % PRESS_EVERY !== 0) return undefined;
  const { player } = run;
  const gap = groundDistance(player, target) - target.radius;
  const ready = SKILL_KEYS.filter((slot) => isReady(run, slot) && gap <= run.skills[slot].rangeM);
  const castSkill = ready[(run.tickCount / PRESS_EVERY) % ready.length];
  if (castSkill) return { castSkill, aimX: target.x, aimZ: target.z };
  if (player.hp > player.maxHp / 2) return undefined;
  const castSpellSlot = ([0, 1] as const).find(
    (slot) => player.spells[slot] !== 's_flash' && !player.spellCooldowns[slot],
  );
  return { castSpellSlot };
}

function isReady(run: StageRun, slot: SkillKey): boolean {
  const { skillRanks, cooldowns, mp } = run.player;
  return skillRanks[slot] > 0 && cooldowns[slot] <= 0 && run.skillManaCost(slot) <= mp;
}

// ---------------------------------------------------------------- a drill

/** Stays close to the target and uses the skills of the combo, each after the previous one has hit. */
function drill(run: StageRun): StageInput {
  const { player, spawnedWaves } = run;
  const target = run.enemies.at(-1)!;
  if (run.executionPos) return steer(directionTo(target, player));
  const steps = run.comboLesson!.segments[spawnedWaves - 1]!.steps.map(({ slot }) => slot);
  const recent = run.trialCasts.filter(
    ({ wave, tick }) => wave === spawnedWaves && run.tickCount - tick < 150,
  );
  const next = steps.find((step) => !recent.some(({ slot, hitTarget }) => slot === step && hitTarget));
  const isLastSegment = spawnedWaves === run.stage.waves.length;
  const isNear = groundDistance(player, target) <= player.attackRange + target.radius + 0.5;
  // A basic attack could kill the weakened target before the last skill hits.
  const approach = isLastSegment ? (isNear ? {} : steer(directionTo(player, target))) : { attack: true };
  const input = { ...approach, targetId: target.id };
  if (!next || next === 'A' || !isNear || run.tickCount - run.drillAnchor.tick < 30) return input;
  const isRestReady = steps.slice(steps.indexOf(next)).every((slot) => slot === 'A' || isReady(run, slot));
  return isRestReady ? { ...input, castSkill: next } : input;
}

function steer({ x, z }: ScenePoint): StageInput {
  return { moveX: x, moveZ: z };
}

function sidestep(run: StageRun, { x, z }: ScenePoint): ScenePoint | undefined {
  const isDue = run.awaitingOrbWalkMove && run.tickCount - run.lastAttackTick < SIDESTEP_TICKS;
  return isDue ? { x: -z, z: x } : undefined;
}
