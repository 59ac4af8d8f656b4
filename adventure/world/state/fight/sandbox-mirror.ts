import { facingTo, groundDistance } from '#adventure/common/ground-geometry';
import { clampMobPoint, findLivingMob, placeMob, placePlayer } from '#adventure/world/state/bodies';
import { mobRank } from '#adventure/world/state/fight/mob-ranks';
import { addStylePoints } from '#adventure/world/state/fight/style';
import type { WorldMob } from '#adventure/world/state/world-records';
import type { WorldState } from '#adventure/world/state/world-state';
import { applyBuff } from '#core/content/buffs/apply-buff';
import { removeBuffByKey } from '#core/heroes/kits/kit-buffs';
import { CC_DEFINITIONS } from '#core/model/crowd-control';
import type { ShieldEntry } from '#core/model/damage';
import type { Unit } from '#core/model/unit';
import type { CombatSandbox, SceneEnemySpec } from '#core/sessions/combat-sandbox';

/* Copies the world's units to the sandbox before a tick, and their changes back afterwards. */

const LEAST_MOVE = { hero: 0.001, mob: 0.01 };
const FLIGHT_BUFF_KEY = 'world_flight';

const RESISTANCES = {
  dummy: { armor: 60, mr: 60 },
  boss: { armor: 75, mr: 65 },
  elite: { armor: 45, mr: 38 },
  normal: { armor: 22, mr: 18 },
};

export function prepareCombat(state: WorldState, sandbox: CombatSandbox): void {
  const { player, enemyIds } = state;
  const { hero, world } = sandbox;
  const isCarried = hero.activeDash || hero.activeDisplace;
  if (!isCarried && groundDistance(player, sandbox.getHeroScenePos()) > LEAST_MOVE.hero)
    sandbox.setHeroPosition(player.x, player.z);
  // Flights and rolls lead farther out than feet can stand, from where nobody could walk back.
  if (!isCarried && !player.flying && !world.navGrid.isWalkable(hero.x, hero.y)) {
    const { x, y } = world.navGrid.clampToWalkable(hero.x, hero.y);
    world.setUnitPosition(hero.id, x, y);
  }
  if (player.shield > 0 && hero.shields.length === 0)
    hero.shields.push(worldShield(sandbox, { amount: player.shield, key: 'world_guard' }));
  // Flying players do not collide with units on the ground.
  if (player.flying)
    applyBuff(hero, { key: FLIGHT_BUFF_KEY, sourceId: hero.id, now: world.timeSec, ghosted: true });
  else removeBuffByKey(hero, FLIGHT_BUFF_KEY);

  let living = 0;
  for (const mob of state.mobs) {
    if (!mob.alive) continue;
    upsertWorldMobEnemy(sandbox, mob);
    enemyIds.add(mob.id);
    living++;
  }
  if (enemyIds.size === living) return;
  for (const id of enemyIds) {
    if (findLivingMob(state, id)) continue;
    sandbox.removeEnemy(id);
    enemyIds.delete(id);
  }
}

/** A shield created by the world or its server instead of the sandbox. */
export interface WorldShield {
  amount: number;
  key?: string;
  /** Absent for shields that do not end. */
  remainingSec?: number;
}

export function worldShield(
  { hero, world }: CombatSandbox,
  { amount, key, remainingSec = Infinity }: WorldShield,
): ShieldEntry {
  return {
    id: -1,
    sourceId: hero.id,
    key,
    type: 'universal',
    amount,
    maxAmount: amount,
    createdAt: world.timeSec,
    expireAt: world.timeSec + remainingSec,
  };
}

/**
 * The mob's position and health override those of its copy. Cheap for mobs that do not move, which are most
 * of them.
 */
function upsertWorldMobEnemy(sandbox: CombatSandbox, mob: WorldMob): void {
  let enemy = sandbox.enemy(mob.id);
  if (enemy && (!enemy.alive || enemy.baseStats.hp !== mob.maxHp)) {
    sandbox.removeEnemy(mob.id);
    enemy = undefined;
  }
  if (!enemy || groundDistance(mob, sandbox.coreToScene(enemy.x, enemy.y)) > LEAST_MOVE.hero)
    enemy = sandbox.upsertEnemy(enemySpecOf(mob));
  const { armor, mr } = RESISTANCES[mob.isTrainingDummy ? 'dummy' : mobRank(mob)];
  setResistances(sandbox, enemy, { armor: mob.armor ?? armor, mr: mob.mr ?? mr });
  if (enemy.alive) enemy.hp = Math.min(enemy.stats.maxHp, mob.hp);
}

/** Those of other players change during a fight. */
function setResistances(
  { world }: CombatSandbox,
  enemy: Unit,
  { armor, mr }: { armor: number; mr: number },
): void {
  const { baseStats } = enemy;
  if (baseStats.armor === armor && baseStats.mr === mr) return;
  Object.assign(baseStats, { armor, mr });
  world.recalcUnitStats(enemy);
}

function enemySpecOf(mob: WorldMob): SceneEnemySpec {
  const { id, x, z, hp, maxHp, ad, level, isElite } = mob;
  const lesserTag = mob.isHero ? 'enemy_hero_shadow' : 'monster';
  return {
    id,
    x,
    z,
    hp,
    maxHp,
    ad,
    level,
    isElite,
    name: mob.nameZh,
    radiusM: mob.radius,
    tag: mob.isWorldBoss ? 'boss' : lesserTag,
  };
}

/** Moves the player to the position of the sandbox's hero, within the region. */
export function applyCombatPosition({ player }: WorldState, sandbox: CombatSandbox): void {
  const point = sandbox.getHeroScenePos();
  const { analogDir, moveWaypoints, activeDash } = sandbox.hero;
  const isUnderWay = analogDir || activeDash || moveWaypoints.length > 0;
  if (isUnderWay && groundDistance(player, point) > LEAST_MOVE.hero) player.facing = facingTo(player, point);
  placePlayer(player, point);
}

/** Copies displacements and crowd control by the hero's skills to the mobs. */
export function takeBackMobs(state: WorldState, sandbox: CombatSandbox): void {
  for (const mob of state.mobs) {
    const enemy = mob.alive ? sandbox.enemy(mob.id) : undefined;
    if (!enemy?.alive) continue;
    const point = sandbox.coreToScene(enemy.x, enemy.y);
    if (groundDistance(mob, point) > LEAST_MOVE.mob) placeMob(state, mob, clampMobPoint(state, mob, point));
    for (const cc of enemy.ccs) {
      const left = cc.expiresAt - sandbox.world.timeSec;
      const { blocksMove, blocksAttack, blocksCast } = CC_DEFINITIONS[cc.type];
      if (cc.type === 'slow') mob.slowTimer = Math.max(mob.slowTimer, left);
      if (!blocksMove && !(blocksAttack && blocksCast)) continue;
      mob.stunTimer = Math.max(mob.stunTimer, left);
      if (!state.seenControl.has(cc)) interruptSpecial(state, mob);
      state.seenControl.add(cc);
    }
  }
}

function interruptSpecial(state: WorldState, mob: WorldMob): void {
  const index = state.telegraphs.findIndex(({ fromPlayer, sourceId }) => !fromPlayer && sourceId === mob.id);
  if (index < 0) return;
  state.telegraphs.splice(index, 1);
  state.style.interruptCount++;
  addStylePoints(state, 95, '打断施法', '#6AD0B4');
}
