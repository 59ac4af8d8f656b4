import type { GameClient } from '#client/game-client/game-client';
import { PLAY_TEAMS } from '#core/model/basics';
import { MONSTER_TEMPLATE_VISUALS } from '#shared/wire/template-visuals';
import { MinionSubtype } from '#shared/wire/wire-enums';

export const STRUCTURE_ASSETS = [
  'tower_celestial_blue',
  'tower_celestial_red',
  'inhibitor_crystal_blue',
  'inhibitor_crystal_red',
  'nexus_citadel_blue',
  'nexus_citadel_red',
];

const { Melee, Ranged, Cannon, SuperMelee, Healer, Vanguard, SuperRanged, Mage, Warlord } = MinionSubtype;
/** In the order in which they appear in a match. */
const FIRST_MINIONS = [Melee, Ranged];
const LATER_MINIONS = [Cannon, Mage, SuperMelee];
const RARE_MINIONS = [Healer, Vanguard, SuperRanged, Warlord];
const EPIC_ASSET = /^(drake_|herald_|boss_)/;

export interface BattleAssets {
  /** Needed for the first frame. Each asset is listed once. */
  blocking: string[];
  /** May load while the match runs. May contain duplicates, also of the blocking list. */
  deferred: string[];
  heroIds: string[];
  /** Hero id of the player's hero. */
  localHeroId: string | undefined;
}

/** The models that a connected battle needs. */
export function listBattleAssets({
  session,
  units,
  modeId,
  platform,
  latestUnits,
}: GameClient): BattleAssets {
  const heroes = session.getAllMatchHeroes(latestUnits).filter(({ heroId }) => heroId);
  const local = heroes.filter(({ id }) => id === session.getLocalHeroId());
  const assetsOf = (some: typeof heroes): string[] =>
    some.map(
      ({ id, heroId, skinId }) =>
        units.resolveHeroAssetSpec(heroId, units.getResolvedHeroSkinId(id, skinId)).assetId,
    );
  const minionsOf = (subTypes: readonly number[]): string[] =>
    PLAY_TEAMS.flatMap((team) =>
      subTypes.map((subType) => units.resolveMinionAssetSpec({ subType, team }).assetId),
    );

  const blocking = [...assetsOf(local), ...STRUCTURE_ASSETS, ...assetsOf(heroes)];
  const deferred: string[] = [];
  if (modeId !== 'royale') {
    const monsters = MONSTER_TEMPLATE_VISUALS.flatMap((visual) => visual?.assetId ?? []);
    blocking.push(...minionsOf(FIRST_MINIONS));
    // In mini-games, loading a model during the match causes a stutter.
    (platform.isMiniGame ? blocking : deferred).push(
      ...monsters.filter((assetId) => !EPIC_ASSET.test(assetId)),
    );
    deferred.push(...minionsOf(platform.isMiniGame ? LATER_MINIONS : [...LATER_MINIONS, ...RARE_MINIONS]));
    deferred.push(...monsters.filter((assetId) => EPIC_ASSET.test(assetId)));
  }
  return {
    blocking: [...new Set(blocking)],
    deferred,
    heroIds: [...new Set(heroes.flatMap(({ heroId }) => heroId ?? []))],
    localHeroId: local[0]?.heroId,
  };
}
