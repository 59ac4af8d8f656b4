import { isFiniteNumber, readCount, readNumber, readSeconds } from '#adventure/common/stored-values';
import { MATERIAL_IDS, type MaterialStock } from '#adventure/world/catalog/economy';
import { regionsByMob } from '#adventure/world/catalog/regions';
import { createMob, markPlayerDead, placeMob } from '#adventure/world/state/bodies';
import { type Detonation, showDetonation } from '#adventure/world/state/fight/hazards';
import { payForKill } from '#adventure/world/state/fight/kill-pay';
import {
  actionCore,
  copyCombatState,
  pushCooldowns,
  resetCombat,
} from '#adventure/world/state/fight/live-sandbox';
import { alertPassive, noteHit, stunPlayer } from '#adventure/world/state/fight/player-damage';
import { fightHealthOf } from '#adventure/world/state/fight/player-fights';
import { type WorldShield, worldShield } from '#adventure/world/state/fight/sandbox-mirror';
import {
  AGGRO_STATES,
  type GatherNode,
  type WorldMob,
  type WorldPlayer,
} from '#adventure/world/state/world-records';
import type { WorldState } from '#adventure/world/state/world-state';
import { getItemDef } from '#core/catalogs/item-catalog';
import { applyCc, removeCcByKey } from '#core/combat/crowd-control-effects';
import { tryReviveProtection } from '#core/combat/revive';
import { clamp } from '#core/kernel/geometry';

/*
 * Applies messages of the world server. They are untrusted: only known fields and finite numbers are
 * copied.
 */

export interface ServerMob extends Pick<WorldMob, 'id'>, Partial<Omit<WorldMob, 'id'>> {
  /** For dead mobs: whether the player has helped to kill it. */
  hasShare?: boolean;
  /** Changes whenever the mob appears again. */
  life?: number;
}
export type ServerGatherNode = Pick<GatherNode, 'id'> & Partial<GatherNode>;

/** The state of the player's hero after an action, as determined by the server. */
export interface ServerCombatEffect {
  regionId: string;
  heroId: string;
  spells: readonly string[];
  items: readonly (string | null)[];
  hp: number;
  mp: number;
  spellCooldowns: readonly number[];
  smiteCharges: number;
  smiteChargeTimer: number;
  itemSlotCooldowns: readonly number[];
  stasisSec: number;
  shields: readonly WorldShield[];
  wounds?: number;
  /** In a fight with other players: the time since their last hit. Only the server then decides about the health. */
  struckSec?: number;
}

export interface ServerMobHit {
  /** The mob that has struck. */
  sourceId?: string;
  damage?: number;
  targetHp: number;
  /**
   * The health that all hits reported by this server have taken from the player. With it, changes of health that
   * only this device knows of are kept.
   */
  wounds?: number;
  targetMaxHp?: number;
  /** The hit was deadly, but the hero revives. */
  isRevived?: boolean;
  respawnSec?: number;
  shields?: readonly WorldShield[];
}

export interface ServerBossHit extends Pick<ServerMobHit, 'isRevived' | 'respawnSec' | 'shields' | 'wounds'> {
  remainingHp: number;
  maxHp: number;
  damage: number;
  cc: string;
  ccDuration: number;
}

export interface ServerProgressPatch {
  spiritStones?: number;
  sinValue?: number;
  materials?: Partial<MaterialStock>;
}

const MOB_NUMBERS = [
  'x',
  'y',
  'z',
  'facing',
  'hp',
  'maxHp',
  'respawnTimer',
  'attackCooldown',
  'specialCooldown',
  'stunTimer',
  'slowTimer',
  'knockupTimer',
] as const;
const DEFAULT_RESPAWN_SEC = 5;
const STASIS_KEY = 'i_qiankun_stasis';

/** Sets whether the server controls the attacks of the region's elite mobs and boss. */
export function setOnline(state: WorldState, isOnline: boolean): void {
  if (state.activeQuestDrill) return;
  if (isOnline && !state.onlineAuthoritative) {
    state.telegraphs = state.telegraphs.filter(({ sourceId }) => {
      const mob = regionMob(state, sourceId);
      return !mob?.isElite && !mob?.isWorldBoss;
    });
  }
  state.onlineAuthoritative = isOnline;
}

/** The list only contains mobs near the player, so missing ones are not changed. */
export function applyServerMobs(state: WorldState, records: readonly ServerMob[]): void {
  if (state.activeQuestDrill) return;
  for (const record of records) {
    const mob = regionMob(state, record.id);
    if (!mob) {
      const prize = record.hasShare && mobLeftBehind(state, record.id);
      if (prize) reportLife(state, prize, record);
      continue;
    }
    for (const field of MOB_NUMBERS) mob[field] = readNumber(record[field], mob[field]);
    if (typeof record.alive === 'boolean') reportLife(state, mob, record);
    mob.life = record.life ?? mob.life;
    mob.aggroState = AGGRO_STATES.find((known) => known === record.aggroState) ?? mob.aggroState;
    if (isFiniteNumber(record.y)) state.aoi.upsert(mob);
    else placeMob(state, mob, mob);
  }
}

/**
 * A mob rewards everyone who has hit it, once for each of its lives. The server reports an end again on each arrival
 * until a save contains its receipt.
 */
function reportLife(state: WorldState, mob: WorldMob, { alive = true, hasShare, life }: ServerMob): void {
  const isNews = mob.alive !== alive;
  const wasStruck = state.struckMobs.has(mob.id);
  if (isNews) {
    mob.alive = alive;
    state.struckMobs.delete(mob.id);
    if (alive && mob.isWorldBoss) state.bossDamage.clear();
  }
  if (alive) {
    // It has only died on this device, without a connection. The server will report its end, too.
    if (life !== undefined) state.paidLives.delete(life);
    return;
  }
  const ended = life ?? mob.life;
  const isPaid = ended === undefined ? !isNews : state.paidLives.has(ended);
  if (isPaid || !(hasShare ?? (isNews && wasStruck))) return;
  if (ended !== undefined) state.paidLives.add(ended);
  payForKill(state, mob);
}

/** A mob of another region, which the player has left before the server could report the mob's end. */
function mobLeftBehind({ player }: WorldState, id: string): WorldMob | undefined {
  const region = regionsByMob.get(id);
  const spawn = region?.spawns.find((candidate) => candidate.id === id);
  return spawn && createMob(player.region, { ...spawn, x: player.x, z: player.z });
}

export function applyServerBoss(
  state: WorldState,
  { hp, maxHp, alive }: Pick<WorldMob, 'hp' | 'maxHp' | 'alive'>,
): void {
  const boss = state.mobs.find(({ isWorldBoss }) => isWorldBoss);
  if (boss) applyServerMobs(state, [{ id: boss.id, hp, maxHp, alive }]);
}

export function applyServerGatherNodes(state: WorldState, records: readonly ServerGatherNode[]): void {
  if (state.activeQuestDrill) return;
  for (const { id, available, respawnTimer } of records) {
    const node = state.gatherNodes.find((candidate) => candidate.id === id);
    if (!node) continue;
    if (typeof available === 'boolean') node.available = available;
    node.respawnTimer = readNumber(respawnTimer, node.available ? 0 : node.respawnTimer || node.respawnSec);
  }
}

export function applyServerCombatEffect(state: WorldState, effect: ServerCombatEffect): void {
  const { player } = state;
  if (!state.onlineAuthoritative || !player.alive || !isAboutThisBuild(player, effect)) return;
  if (!isFiniteNumber(effect.hp) || !isFiniteNumber(effect.mp)) return;
  if (effect.hp <= 0) {
    applyServerMobImpact(state, { targetHp: 0 });
    return;
  }
  if (isFiniteNumber(effect.struckSec)) {
    state.struckByPlayerAtSec = state.simTimeSec - effect.struckSec;
    player.hp = Math.min(player.maxHp, effect.hp);
  }
  // This server follows the device's hero, and has already reported its own hits.
  if (effect.wounds !== undefined) return;
  player.hp = effect.hp;
  player.mp = Math.max(0, effect.mp);
  player.spellCooldowns = [readSeconds(effect.spellCooldowns[0]), readSeconds(effect.spellCooldowns[1])];
  if (player.spells.includes('s_smite')) {
    player.smiteCharges = readCount(effect.smiteCharges);
    player.smiteChargeTimer = readSeconds(effect.smiteChargeTimer);
  }
  const sandbox = actionCore(state);
  const { hero, world } = sandbox;
  pushCooldowns(state);
  for (const [slot, held] of hero.inventory.entries()) {
    if (held && getItemDef(held.itemId)?.active)
      held.cooldownRemaining = readSeconds(effect.itemSlotCooldowns[slot]);
  }
  if (removeCcByKey(hero, STASIS_KEY)) player.invulnTimer = 0;
  const duration = readSeconds(effect.stasisSec);
  if (duration > 0)
    applyCc(hero, { type: 'stasis', sourceId: hero.id, duration, key: STASIS_KEY }, world.timeSec);
  applyServerShields(state, effect.shields);
  copyCombatState(state, sandbox);
}

function isAboutThisBuild(
  player: WorldPlayer,
  { heroId, regionId, spells, items }: ServerCombatEffect,
): boolean {
  return (
    heroId === player.heroId &&
    regionId === player.region &&
    spells.every((id, index) => id === player.spells[index]) &&
    items.every((id, slot) => id === player.items[slot])
  );
}

export function applyServerMobImpact(state: WorldState, hit: ServerMobHit): void {
  const { player } = state;
  if (!state.onlineAuthoritative || !isFiniteNumber(hit.targetHp)) return;
  if (!player.alive) {
    ignoreServerHit(state, hit);
    return;
  }
  if (isFiniteNumber(hit.targetMaxHp) && hit.targetMaxHp > 0) player.maxHp = hit.targetMaxHp;
  sufferHit(state, hit, { byPlayer: false });
  if (player.hp > 0) return;
  markPlayerDead(player, readNumber(hit.respawnSec, DEFAULT_RESPAWN_SEC));
  resetCombat(state);
}

/** The server may strike before it hears of a stasis, and a revive there must also be one here. */
function sufferHit(state: WorldState, hit: ServerMobHit, { byPlayer }: { byPlayer: boolean }): void {
  const { player } = state;
  noteHit(state, { byPlayer });
  const hp = healthAfter(state, hit);
  const isDeadly = hp <= 0 || hit.isRevived;
  const isSafe = hit.targetHp > 0 && (player.stasisTimer > 0 || (isDeadly && reviveHero(state)));
  // The server reports the deaths by other players separately.
  if (!isSafe) player.hp = clamp(hp, byPlayer ? 1 : 0, player.maxHp);
  const { sourceId, damage = 0 } = hit;
  if (sourceId && !isSafe && player.hp > 0) alertPassive(state, sourceId, damage);
  if (hit.shields) applyServerShields(state, hit.shields);
}

/** Returns whether the hero had something that revives him. */
function reviveHero(state: WorldState): boolean {
  const sandbox = actionCore(state);
  const isSaved = tryReviveProtection(sandbox.hero, sandbox.world);
  if (isSaved) copyCombatState(state, sandbox);
  return isSaved;
}

function healthAfter(state: WorldState, { targetHp, wounds }: ServerMobHit): number {
  if (!isFiniteNumber(wounds)) return targetHp;
  const lost = Math.max(0, wounds - state.heardWounds);
  state.heardWounds = wounds;
  if (fightHealthOf(state) !== undefined) return targetHp;
  return targetHp > 0 ? state.player.hp - lost : 0;
}

/** For a hit that does not count on this device. Otherwise the next one would include its damage. */
export function ignoreServerHit(state: WorldState, { wounds }: Pick<ServerMobHit, 'wounds'>): void {
  state.heardWounds = wounds ?? state.heardWounds;
}

export function applyServerPvpHit(state: WorldState, hit: ServerMobHit): void {
  if (state.player.alive) sufferHit(state, hit, { byPlayer: true });
  else ignoreServerHit(state, hit);
}

/** Attacks are displayed whether they have hit the player or not. */
export function applyServerBossImpact(state: WorldState, warning: Detonation, hit?: ServerBossHit): void {
  const { player } = state;
  if (!state.onlineAuthoritative) return;
  showDetonation(state, warning);
  if (!hit) return;
  const wasAlive = player.alive;
  const { sourceId } = warning;
  applyServerMobImpact(state, { ...hit, sourceId, targetHp: hit.remainingHp, targetMaxHp: hit.maxHp });
  if (wasAlive && hit.damage > 0)
    state.pushEventAbove(player, 1.8, {
      kind: 'damage',
      value: hit.damage,
      targetId: player.id,
      color: '#fb7185',
    });
  const stunSec = readSeconds(hit.ccDuration);
  if (!player.alive || player.stasisTimer > 0 || stunSec === 0) return;
  stunPlayer(state, stunSec, sourceId);
  state.pushEventAbove(player, 2.2, {
    kind: 'cc',
    label: hit.cc === 'knockup' ? '击飞' : '眩晕',
    color: '#fde047',
  });
}

export function applyServerShields(state: WorldState, shields: readonly WorldShield[]): void {
  const sandbox = actionCore(state);
  const sound = shields.filter(
    ({ amount, remainingSec = 1 }) => Number.isFinite(amount) && amount > 0 && remainingSec > 0,
  );
  sandbox.hero.shields = sound.map((shield) => worldShield(sandbox, shield));
  state.player.shield = sound.reduce((total, { amount }) => total + amount, 0);
}

/** Level and experience cannot be changed by the server. */
export function applyServerProgressPatch(state: WorldState, patch: ServerProgressPatch): void {
  const { player } = state.drillOrigin ?? state;
  player.spiritStones = Math.max(0, readNumber(patch.spiritStones, player.spiritStones));
  player.sinValue = readNumber(patch.sinValue, player.sinValue);
  for (const id of MATERIAL_IDS)
    player.materials[id] = Math.max(0, readNumber(patch.materials?.[id], player.materials[id]));
}

function regionMob({ mobs }: WorldState, id: string): WorldMob | undefined {
  return mobs.find((mob) => mob.id === id && !mob.activityTag);
}
