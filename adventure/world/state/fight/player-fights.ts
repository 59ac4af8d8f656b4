import type { MobSpecies, RegionId } from '#adventure/world/catalog/region-records';
import { worldRegions } from '#adventure/world/catalog/regions';
import { createMob } from '#adventure/world/state/bodies';
import type { WorldMob, WorldPlayer } from '#adventure/world/state/world-records';
import type { WorldState } from '#adventure/world/state/world-state';

const SHADOW: Omit<MobSpecies, 'nameZh' | 'nameEn' | 'level' | 'hp'> = {
  modelId: 'player',
  modelScale: 1,
  ad: 0,
  radius: 0.5,
  attackRange: 0,
  moveSpeed: 0,
  color: '#fb7185',
  expReward: 0,
  stoneReward: 0,
  dropMaterial: 'spirit_herb',
};

/**
 * For this time after a hit by another player, only the server decides about the hero's health: the device can
 * neither heal it nor let it die, and another hero or build does not help either.
 */
export const PLAYER_FIGHT_SEC = 8;

/** The share of health left to a hero who fights with another player. */
export function fightHealthOf({ player, simTimeSec, struckByPlayerAtSec }: WorldState): number | undefined {
  const isInFight = player.alive && simTimeSec - struckByPlayerAtSec < PLAYER_FIGHT_SEC;
  return isInFight ? player.hp / player.maxHp : undefined;
}

const STUN = { leastSec: 0.4, share: 0.6 };

/** Players stun each other for a shorter time than beasts. */
export function playerStunSec(usualSec: number): number {
  return Math.max(STUN.leastSec, STUN.share * usualSec);
}

/** Outlaws carry a red name, and players in karma mode can attack nobody else. */
export function isOutlaw({ pkMode, sinValue }: Pick<WorldPlayer, 'pkMode' | 'sinValue'>): boolean {
  return pkMode === 'free' || sinValue > 0;
}

/** Whether the region and the attacker's mode allow a fight. */
export function mayAttack(
  regionId: RegionId,
  { pkMode }: Pick<WorldPlayer, 'pkMode'>,
  other: Pick<WorldPlayer, 'pkMode' | 'sinValue'>,
): boolean {
  if (worldRegions[regionId].pvpRule === 'safe') return false;
  return pkMode === 'free' || (pkMode === 'karma' && isOutlaw(other));
}

/**
 * Represents another player as a mob during a step of the attacker's world, so that all skills affect players by the
 * normal rules.
 */
export function shadowOfPlayer(
  regionId: RegionId,
  {
    hp,
    maxHp,
    name,
    ...place
  }: Pick<WorldMob, 'id' | 'x' | 'z' | 'level' | 'hp' | 'maxHp'> & { name: string },
): WorldMob {
  const { id, x, z, level } = place;
  const shadow = createMob(regionId, { ...SHADOW, id, x, z, level, hp: maxHp, nameZh: name, nameEn: name });
  return Object.assign(shadow, { hp, isHero: true });
}
