import { advanced, directionTo, facingVector, groundDistance } from '#adventure/common/ground-geometry';
import type { RegionId, RegionMobSpawn } from '#adventure/world/catalog/region-records';
import { worldRegions } from '#adventure/world/catalog/regions';
import { isInsideTelegraph } from '#adventure/world/state/fight/telegraph-area';
import { WorldPlayerState } from '#adventure/world/state/world-player-state';
import { STICK_AT_REST, type WorldStepInput } from '#adventure/world/state/world-records';
import { clampToRegion } from '#adventure/world/terrain/region-terrain';
import { hypot } from '#core/kernel/deterministic-math';
import { Traveller } from './traveller';

/** "stands" ignores all warnings, "dodges" leaves marked areas as quickly as a person reacts. */
export type Manner = 'stands' | 'dodges';

export interface Fight {
  hasWon: boolean;
  /** The smallest share of his health that the hero has had. */
  health: number;
}

const REACTION_SEC = 0.45;
const LONGEST_SEC = 120;
/** Beasts at this distance fight together. */
const COMPANY_M = 9;
/** Out of sight of ordinary beasts. */
const ARRIVES_AT_M = 16;
/** What the quests of the first region pay. */
const BAG = { spiritStones: 420, materials: { star_iron: 2, spirit_herb: 1, jade_essence: 1 } };

/** The region's beasts, each with those that stand beside it. */
export function groupsOf(regionId: RegionId): RegionMobSpawn[][] {
  const left = [...worldRegions[regionId].spawns];
  const groups: RegionMobSpawn[][] = [];
  for (let first = left.shift(); first; first = left.shift()) {
    const group = [first];
    for (const mob of group)
      for (const other of left.filter((one) => groundDistance(one, mob) < COMPANY_M))
        group.push(...left.splice(left.indexOf(other), 1));
    groups.push(group);
  }
  return groups;
}

/** A hero of this level, with usual equipment, comes from the village and fights until he or the group is dead. */
export function fightGroup(
  heroId: string,
  {
    regionId,
    group,
    level,
    manner,
  }: { regionId: RegionId; group: RegionMobSpawn[]; level: number; manner: Manner },
): Fight {
  const save = { heroId, ...BAG, roster: { [heroId]: { level, region: regionId } } };
  const world = new WorldPlayerState({ save, now: () => 0 });
  world.applyPresetSmartBuy(0);
  world.craftRecipe(regionId === 'taoyuan' ? 'frost_sword' : 'taiji_charm');
  for (const slot of SKILL_ORDER) while (world.levelUpSkill(slot));
  const { spawnPoint } = worldRegions[regionId];
  const [first] = group.toSorted((a, b) => groundDistance(a, spawnPoint) - groundDistance(b, spawnPoint));
  const start = advanced(first!, directionTo(first!, spawnPoint), ARRIVES_AT_M);
  world.teleportTo(regionId, start.x, start.z);
  const traveller = new Traveller(world);
  const left = new Set(group.map(({ id }) => id));
  let health = 1;
  while (world.player.alive && left.size > 0 && world.simTimeSec < LONGEST_SEC) {
    const flight = manner === 'dodges' && escapeFrom(world);
    world.step({ ...(flight || traveller.hunt(({ id }) => left.has(id))), toggleFlight: false });
    for (const { id, alive } of world.mobs) if (!alive) left.delete(id);
    health = Math.min(health, world.player.hp / world.player.maxHp);
    world.drainCombatEvents();
  }
  return { hasWon: world.player.alive && left.size === 0, health };
}

const SKILL_ORDER = ['R', 'Q', 'W', 'E'] as const;

/** Rolls and then walks out of the area on the shortest open way, and waits outside until the attack is over. */
function escapeFrom({ player, telegraphs, mobs }: WorldPlayerState): WorldStepInput | undefined {
  const threat = telegraphs.find(({ elapsed }) => elapsed >= REACTION_SEC);
  const foe = mobs.find(({ id }) => id === threat?.sourceId);
  if (!threat || !foe) return undefined;
  if (!isInsideTelegraph(threat, player.x, player.z)) return { moveX: 0, moveZ: 0 };
  const ways = DIRECTIONS.flatMap(({ x, z }) => {
    const at = (pace: number) => ({ x: player.x + x * pace, z: player.z + z * pace });
    const isClosed = (pace: number) => clampToRegion(player.region, at(pace).x, at(pace).z).blocked;
    const paces = PACES.find((pace) => isClosed(pace) || !isInsideTelegraph(threat, at(pace).x, at(pace).z));
    if (!paces || isClosed(paces)) return [];
    const end = at(paces);
    // The mob is in the way, and returns home when it is led too far away.
    const passesFoe = x * (foe.x - player.x) + z * (foe.z - player.z) > 0;
    const isFar = hypot(end.x - foe.homeX, end.z - foe.homeZ) > LEASH;
    return { x, z, effort: paces + (passesFoe ? 1 : 0) + (isFar ? 2 : 0) };
  });
  const [way = STICK_AT_REST] = ways.sort((a, b) => a.effort - b.effort);
  return { moveX: way.x, moveZ: way.z, dodge: player.dodgeCooldown <= 0 };
}

const DIRECTIONS = Array.from({ length: 16 }, (_, index) => facingVector((index * Math.PI) / 8));
const LEASH = 22;
const PACES = [1, 2, 3, 4, 5, 6, 7, 8, 9];
