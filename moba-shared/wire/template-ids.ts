import type { UnitKind } from '#core/model/basics';
import type { MinionType } from '#core/model/minions';
import type { MonsterType } from '#core/model/monsters';
import { RELIC_PULSE_KEY } from '#core/model/skills';
import type { DragonElement } from '#core/model/systems';
import { MinionSubtype } from '#shared/wire/wire-enums';

/** Conversion of content ids into the fields `templateIdx` and `subType` and the style of missiles. */

const MINION_WIRE_TYPES: Readonly<Record<MinionType, MinionSubtype>> = {
  melee: MinionSubtype.Melee,
  ranged: MinionSubtype.Ranged,
  cannon: MinionSubtype.Cannon,
  super: MinionSubtype.SuperMelee,
  healer: MinionSubtype.Healer,
  vanguard: MinionSubtype.Vanguard,
  super_ranged: MinionSubtype.SuperRanged,
  mage: MinionSubtype.Mage,
  warlord: MinionSubtype.Warlord,
};
const MINION_SUBTYPES: ReadonlyMap<string, MinionSubtype> = new Map(Object.entries(MINION_WIRE_TYPES));

/** The inverse function is `minionTypeFromSubtype`. */
export function minionSubtypeFromType(minionType: string | undefined): MinionSubtype {
  return MINION_SUBTYPES.get(minionType ?? '') ?? MinionSubtype.Melee;
}

/** Clients know monsters by these numbers, which are their rows in `MONSTER_TEMPLATE_VISUALS`. */
export const MONSTER_WIRE_IDS: Readonly<Record<MonsterType, number>> = {
  blue_main: 1,
  blue_small: 2,
  red_main: 3,
  red_small: 4,
  wolf_big: 5,
  wolf_small: 6,
  bird_big: 7,
  bird_small: 8,
  golem_big: 9,
  golem_small: 10,
  gromp: 11,
  crab: 12,
  dragon: 13,
  elder_dragon: 18,
  pioneer: 19,
  baron: 20,
};

export const DRAGON_WIRE_IDS: Readonly<Record<DragonElement, number>> = {
  fire: 13,
  mountain: 14,
  ocean: 15,
  cloud: 16,
  thunder: 17,
};

const MONSTERS: ReadonlyMap<string, number> = new Map(Object.entries(MONSTER_WIRE_IDS));
const DRAGONS: ReadonlyMap<string, number> = new Map(Object.entries(DRAGON_WIRE_IDS));

/** `templateIdx` of a monster; dragons differ by element. */
export function monsterTemplateWireId(monsterType: string, dragonElement?: string): number {
  const ofDragon = monsterType === 'dragon' ? DRAGONS.get(dragonElement ?? '') : undefined;
  return ofDragon ?? MONSTERS.get(monsterType) ?? 0;
}

const SUMMONS: ReadonlyMap<string, number> = new Map([
  ['siege_pioneer', 1],
  ['yangjian_flag', 2],
  ['spirit_fruit_plant', 3],
  ['spirit_fruit_orb', 4],
  ['summon_tibbers', 5],
  ['summon_vezore_shadow', 6],
  ['summon_qinglian_origin', 7],
  ['summon_shenji_trap', 8],
  ['summon_huanji_clone', 9],
  ['summon_qitian_decoy', 10],
  ['spirit_crystal', 11],
]);

/** `templateIdx` of a summon or flag. */
export function summonTemplateWireId(templateId: string | undefined, kind?: UnitKind): number {
  return kind === 'flag' ? 2 : (SUMMONS.get(templateId ?? '') ?? 0);
}

/** Matched against parts of an area's key; the first match counts. */
const ZONES_BY_PART: readonly (readonly [part: string, id: number])[] = [
  ['tangseng_e', 1],
  ['tieshan_q', 2],
  ['dapeng_e', 3],
  ['zhenyuan_r', 4],
  ['yangjian_e', 5],
  ['crab', 6],
  ['red_buff_slam', 10],
  ['blue_buff_pulse', 11],
  ['dragon_fire', 12],
  ['dragon_mountain', 13],
  ['dragon_ocean', 14],
  ['dragon_cloud', 15],
  ['dragon_thunder', 16],
  ['elder_dragon', 17],
  ['elder_astral', 17],
  ['pioneer_swipe', 18],
  ['baron_rift_spikes', 19],
  ['baron_acid_pool', 20],
  ['baron_tail_sweep', 21],
  ['dragon_wake_roar', 22],
  ['golem_boulder_slam', 23],
  ['i_redemption', 24],
  ['dragon_soul_fire_blast', 25],
  ['dragon_soul_thunder_burst', 26],
  ['dragon_soul_cloud_burst', 27],
  ['xuanzhu_w_pillar', 28],
  ['xuanzhu_r_cataclysm', 29],
  ['yufu_q_puddle', 30],
  ['qinglian_w_domain', 31],
  ['fuling_r_portal', 32],
  ['xuandun_r_fissure', 33],
  ['xuandun_r_slow', 33],
  ['ningxue_e_reveal', 34],
  ['huanji_w_pad', 35],
  ['huanji_r_pad', 35],
  [RELIC_PULSE_KEY, 43],
];

const ZONES_BY_KEY: ReadonlyMap<string, number> = new Map([
  ['vagner_e_zone', 36],
  ['vagner_r_origin', 37],
  ['lyra_e_web', 38],
  ['lyra_r_tapestry', 39],
  ['lyra_e_warning', 40],
  ['lyra_r_warning', 41],
]);

/** `subType` of a scanner zone, which has no area key. */
export const SCANNER_ZONE_SUBTYPE = 7;
/** `subType` of the marker for the target of a ground skill during its windup. */
export const CAST_ZONE_SUBTYPE = 42;
/** `subType` of a health relic that waits to be taken. */
export const RELIC_ZONE_SUBTYPE = 44;

/** `subType` of an area, which determines its appearance; 0 for areas without one. */
export function zoneVfxWireId(key: string): number {
  for (const [part, id] of ZONES_BY_PART) if (key.includes(part)) return id;
  return ZONES_BY_KEY.get(key) ?? 0;
}

const MISSILE_STYLES: ReadonlyMap<string, number> = new Map([
  ['ningxue_r_crystal_arrow', 1],
  ['shenji_r_ace', 1],
  ['shenji_r_bullet', 1],
  ['lyra_q_shuttle', 2],
  ['fuling_q_overload', 2],
  ['fuling_e_flux_orb', 2],
  ['huanji_q_sigil', 2],
  ['lyra_q_thread', 3],
  ['jiguan_q_claw', 3],
  ['huanji_e_chain', 3],
  ['zhenyue_q3_wave', 4],
  ['vezore_q_shuriken', 5],
  ['ningxue_w_arrow', 5],
  ['shenji_q_peacemaker', 5],
  ['shenji_q_shot', 5],
  ['shenji_e_net', 5],
  ['xuandun_q_bite', 5],
  ['ningxue_e_hawk', 6],
]);

/** Style of a skill missile, 0 to 6. */
export function missileKindWireId(key: string): number {
  if (key.endsWith('_r')) return 1;
  return MISSILE_STYLES.get(key) ?? (key.endsWith('_q') ? 5 : 0);
}
