/*
 * Gathers named sets of models to be shown side by side, each with its own spacing. Heroes and
 * adventure enemies are derived from the game's tables when the module loads, so a new entry there
 * turns up here without an edit; the other sets are written out by hand.
 */
import { campaignStages } from '#adventure/stage/catalog/campaign-stages';
import { worldRegionList } from '#adventure/world/catalog/regions';
import { beastLooks, figureOf } from '#adventure/world-scene/actors/beast-looks';
import type { FallbackModelSpec } from '#client/assets/fallback/fallback-model';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';

/**
 * Only the asset id is required; entries such as `['sheep']` leave the spec and name out.
 */
export type Figure = readonly [assetId: string, spec?: FallbackModelSpec, name?: string];

export interface Lineup {
  figures: readonly Figure[];
  /** Distance between two figures in metres. */
  spacing: number;
}

/**
 * Teams alternate in table order, so index 0 is blue, 1 red, 2 blue again.
 */
export const HEROES: readonly Figure[] = [...HERO_DATA_TABLE.keys()].map((heroId, index) => [
  `hero_${heroId}`,
  { team: index % 2 === 0 ? 'blue' : 'red' },
]);

/**
 * Each name serves as the end of the asset id and as `subType`. Nine ranks for two teams make 18
 * figures, the blue ones first.
 */
const RANKS = ['melee', 'ranged', 'cannon', 'super', 'super_ranged', 'healer', 'vanguard', 'mage', 'warlord'];

/** The enemies that only adventures have. */
const ENEMIES = new Map(
  [
    ...worldRegionList.flatMap(({ spawns }) => spawns),
    ...campaignStages.flatMap(({ waves }) => waves.flatMap(({ enemies }) => enemies)),
  ].flatMap((enemy): [string, Figure][] => {
    const assetId = figureOf(enemy);
    // An enemy without a look is dropped as well. A missing size counts as 1, and a size of
    // exactly 2 still passes.
    const look = beastLooks.get(assetId);
    // Giants would hide the others.
    if (!look || (look.size ?? 1) > 2) return [];
    // The asset id is also the map key, so an enemy met in several places yields one figure. It
    // keeps the position of its first appearance but the look and name of its last, which favours
    // campaign stages over regions.
    return [[assetId, [assetId, { kind: 'monster', look }, enemy.nameEn]]];
  }),
);

export const LINEUPS: Readonly<Record<string, Lineup>> = {
  heroes: { figures: HEROES, spacing: 2 },
  minions: {
    figures: (['blue', 'red'] as const).flatMap((team) =>
      RANKS.map((subType): Figure => [`minion_${subType}`, { kind: 'minion', subType, team }]),
    ),
    spacing: 1.9,
  },
  monsters: {
    figures: [
      ['mob_blue_buff'],
      ['mob_red_buff'],
      ['mob_wolf'],
      ['mob_raptor'],
      ['mob_golem'],
      ['mob_toad'],
      ['mob_crab'],
      ['herald_rift', { kind: 'monster' }],
    ],
    spacing: 3.2,
  },
  enemies: { figures: [...ENEMIES.values()], spacing: 3 },
  dragons: {
    figures: [
      ['drake_fire'],
      ['drake_earth'],
      ['drake_water'],
      ['drake_wind'],
      ['drake_thunder'],
      ['drake_elder'],
      ['boss_baron'],
    ],
    spacing: 6.4,
  },
  structures: {
    figures: [
      ['tower_celestial_blue', { team: 'blue' }],
      ['inhibitor_crystal_blue', { team: 'blue' }],
      ['nexus_citadel_blue', { team: 'blue' }],
      ['tower_celestial_blue_ruin', { kind: 'turret', team: 'blue' }],
      ['inhibitor_crystal_blue_ruin', { team: 'blue' }],
      ['tower_celestial_red', { team: 'red' }],
      ['inhibitor_crystal_red', { team: 'red' }],
      ['nexus_citadel_red', { team: 'red' }],
      ['nexus_citadel_red_ruin', { kind: 'nexus', team: 'red' }],
      ['tower_celestial_red_ruin', { team: 'red' }],
    ],
    spacing: 6,
  },
  small: {
    figures: [
      ['ward_stealth', { team: 'blue' }],
      ['ward_control', { kind: 'ward', subType: 'control' }],
      ['prop_yangjian_flag', { kind: 'flag', team: 'red' }],
      ['sheep'],
      ['prop_spirit_fruit_plant'],
      ['prop_spirit_fruit_orb'],
      ['prop_spirit_crystal'],
      ['summon_qinglian_origin'],
      ['summon_shenji_trap'],
      ['summon_unknown', { team: 'blue' }],
    ],
    spacing: 2,
  },
};
