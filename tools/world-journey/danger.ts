import { facingVector } from '#adventure/common/ground-geometry';
import { worldRegionList } from '#adventure/world/catalog/regions';
import { isInsideTelegraph } from '#adventure/world/state/fight/telegraph-area';
import { WorldPlayerState } from '#adventure/world/state/world-player-state';
import { STICK_AT_REST, type WorldMob, type WorldStepInput } from '#adventure/world/state/world-records';
import { clampToRegion } from '#adventure/world/terrain/region-terrain';
import { hypot } from '#core/kernel/deterministic-math';
import { Traveller } from './traveller';

/** "stands" ignores all warnings, "dodges" leaves marked areas as quickly as a person reacts. */
export type Manner = 'stands' | 'dodges';

export interface Duel {
  hasWon: boolean;
  seconds: number;
  /** Share of health that is left. */
  health: number;
  /** The largest share of his health that a marked attack has cost the player. */
  heaviestBlow: number;
}

const REACTION_SEC = 0.45;
const LONGEST_SEC = 120;
/** What everybody can afford after the first quests. */
const PURSE = { spiritStones: 200 };

/** A new player of this level, with usual equipment, fights a single mob until one of them is dead. */
export function fightMob(
  heroId: string,
  { level, mobId, manner }: { level: number; mobId: string; manner: Manner },
): Duel {
  const region = worldRegionList.find(({ spawns }) => spawns.some(({ id }) => id === mobId))!;
  const save = { heroId, ...PURSE, roster: { [heroId]: { level, region: region.id } } };
  const world = new WorldPlayerState({ save, now: () => 0 });
  world.applyPresetSmartBuy(0);
  world.craftRecipe('frost_sword');
  for (const slot of SKILL_ORDER) while (world.levelUpSkill(slot));
  const foe = world.mobs.find(({ id }) => id === mobId)!;
  world.mobs = [foe];
  world.teleportTo(region.id, foe.x, foe.z + 9);
  const traveller = new Traveller(world);
  let heaviestBlow = 0;
  while (world.player.alive && foe.alive && world.simTimeSec < LONGEST_SEC) {
    const isDue = world.telegraphs.some(({ elapsed, duration }) => elapsed + 1 / 30 >= duration);
    const { hp } = world.player;
    const flight = manner === 'dodges' && escapeFrom(world, foe);
    world.step({ ...(flight || traveller.hunt(() => true)), toggleFlight: false });
    if (isDue) heaviestBlow = Math.max(heaviestBlow, (hp - world.player.hp) / world.player.maxHp);
    world.drainCombatEvents();
  }
  const { alive, hp, maxHp } = world.player;
  return { hasWon: !foe.alive && alive, seconds: world.simTimeSec, health: hp / maxHp, heaviestBlow };
}

const SKILL_ORDER = ['R', 'Q', 'W', 'E'] as const;

/** Rolls and then walks out of the area on the shortest open way, and waits outside until the attack is over. */
function escapeFrom({ player, telegraphs }: WorldPlayerState, foe: WorldMob): WorldStepInput | undefined {
  const threat = telegraphs.find(({ elapsed }) => elapsed >= REACTION_SEC);
  if (!threat) return undefined;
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
