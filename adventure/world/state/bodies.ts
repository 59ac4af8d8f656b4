import { placeAt } from '#adventure/common/ground-geometry';
import type { RegionId, RegionMobSpawn } from '#adventure/world/catalog/region-records';
import type { WorldMob, WorldPlayer } from '#adventure/world/state/world-records';
import type { WorldState } from '#adventure/world/state/world-state';
import { clampToRegion, PLAYER_RADIUS, sampleRegionHeight } from '#adventure/world/terrain/region-terrain';
import type { ScenePoint } from '#core/sessions/arena-scene';

/** Mobs may overlap obstacles by the rest of their radius. */
const MOB_CLAMP_SHARE = 0.6;

/** Moves the player to the nearest allowed position. Flying players can be above obstacles. */
export function placePlayer(player: WorldPlayer, { x, z }: ScenePoint): void {
  const ground = clampToRegion(player.region, x, z, PLAYER_RADIUS, player.flying);
  placeAt(player, ground);
  player.groundY = ground.groundY;
  player.y = ground.groundY + player.flightAlt;
}

/** Places the player on the ground immediately, after travelling or reviving. */
export function setPlayerDown(state: WorldState, point: ScenePoint): void {
  const { player } = state;
  player.flying = false;
  player.flightAlt = 0;
  state.dashTimer = 0;
  stopGathering(player);
  placePlayer(player, point);
}

export function refillPlayer(player: WorldPlayer): void {
  if (player.alive) player.hp = player.maxHp;
  player.mp = player.maxMp;
}

export function stopGathering(player: WorldPlayer): void {
  player.gatheringNodeId = null;
  player.gatherProgress = 0;
}

/** Ends flying, and prevents it for a while. */
export function enterCombat(state: WorldState): void {
  state.player.lastCombatAtSec = state.simTimeSec;
  state.player.flying = false;
}

export function markPlayerDead(player: WorldPlayer, respawnSec: number): void {
  player.alive = false;
  player.hp = 0;
  player.deaths++;
  player.killStreak = 0;
  player.respawnTimer = Math.max(1, respawnSec);
}

export function createMob(regionId: RegionId, spawn: RegionMobSpawn): WorldMob {
  const { x, z, hp, isElite = false, isWorldBoss = false } = spawn;
  return {
    ...spawn,
    isElite,
    isWorldBoss,
    y: sampleRegionHeight(regionId, x, z),
    facing: 0,
    homeX: x,
    homeZ: z,
    maxHp: hp,
    alive: true,
    respawnTimer: 0,
    attackCooldown: 0,
    specialCooldown: isWorldBoss ? 4.5 : 6,
    stunTimer: 0,
    slowTimer: 0,
    knockupTimer: 0,
    aggroState: 'idle',
  };
}

export function homeOf(mob: WorldMob): ScenePoint {
  return { x: mob.homeX, z: mob.homeZ };
}

export function findLivingMob({ mobs }: WorldState, id: unknown): WorldMob | undefined {
  return mobs.find((mob) => mob.id === id && mob.alive);
}

/** The nearest free position for this mob. */
export function clampMobPoint(state: WorldState, mob: WorldMob, { x, z }: ScenePoint): ScenePoint {
  return clampToRegion(state.player.region, x, z, mob.radius * MOB_CLAMP_SHARE);
}

/** Moves the mob exactly to this point and updates the grid. */
export function placeMob(state: WorldState, mob: WorldMob, point: ScenePoint): void {
  placeAt(mob, point);
  mob.y = sampleRegionHeight(state.player.region, mob.x, mob.z);
  state.aoi.upsert(mob);
}
