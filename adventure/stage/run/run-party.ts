/*
 * Turns a hero, a loadout, the party's names and a chapter number into the starting records of a
 * run. The player has to be built first, because the allies' life and damage are derived from the
 * finished player record, after its rounding. The cauldron depends on the chapter alone. The
 * player's lists and rank tables are new objects, so changing them during the run leaves the
 * loadout and the constants as they were.
 */
import { stageSupplyPoint } from '#adventure/common/arena-geometry';
import { getKnownHeroDef } from '#adventure/common/known-heroes';
import { fixed2 } from '#adventure/common/run-arithmetic';
import type { StageAlly, StageCauldron, StageRunPlayer } from '#adventure/stage/run/run-records';
import type { StageLoadout } from '#adventure/stage/run/stage-loadout';
import { unspentSkillPoints } from '#adventure/world/characters/skill-points';
import { HERO_LEVEL_CAP } from '#core/combat/rewards';
import type { HeroData } from '#core/heroes/data/hero-data';
import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import { clamp } from '#core/kernel/geometry';
import { BALANCE_RULES } from '#core/model/balance-rules';
import { INVENTORY_SLOT_COUNT } from '#core/model/items';
import { DEFAULT_SPELLS, SMITE_CHARGES } from '#core/model/spells';
import { coreToMeters } from '#core/sessions/arena-scene';

/* The player's side at the start of a run. */

const MAX_ALLIES = 3;
/** The heroes of a player's companions, in the order in which they join. */
const ALLY_HEROES: readonly string[] = ['pk_jianxian', 'vagner', 'lyra'];
/** Heroes with at least this attack range, in map units, count as ranged. */
const RANGED_FROM = 320;
/**
 * The spells that a loadout may ask for. A single id outside this list makes chooseSpells drop the
 * whole choice.
 */
const STAGE_SPELLS = [
  ...DEFAULT_SPELLS,
  's_heal',
  's_ghost',
  's_cleanse',
  's_exhaust',
  's_barrier',
  's_smite',
];

/** Each stat is taken from the loadout, otherwise from the hero's kit or base data. */
export function createPlayer(hero: HeroData, loadout: StageLoadout): StageRunPlayer {
  // Undefined for a hero missing from the registry; the hero's own fields then fill in for life,
  // damage, speed and range.
  const base = sharedHeroRegistry.get(hero.id)?.baseStats;
  // Rounding down comes before the limits, so 3.7 gives level 3 and 0.5 gives first 0 and then 1.
  const level = clamp(Math.floor(loadout.level ?? 1), 1, HERO_LEVEL_CAP);
  const { skillRanks } = loadout;
  const spells = chooseSpells(loadout.spells);
  const rangeType = loadout.rangeType ?? base?.rangeType;
  const maxHp = Math.round(loadout.maxHp ?? base?.hp ?? hero.baseHp);
  // A loadout's speed and range are already in metres. Only the hero's figures are in map units
  // and need converting.
  const speed = loadout.moveSpeedMps ?? fixed2(coreToMeters(base?.ms ?? hero.moveSpeed));
  const range = loadout.attackRangeM ?? coreToMeters(base?.range ?? hero.attackRange);
  // Without ranks in the loadout, each skill starts at rank 1 with no points left, whatever the
  // level. The minimum speed of 2.5 and range of 1.5 also apply to loadout values. If no range
  // type is known, the hero's own range in map units decides, not the loadout's range.
  return {
    heroId: hero.id,
    gold: 0,
    xp: 0,
    nextXp: 0,
    mp: 0,
    maxMp: 0,
    items: Array(INVENTORY_SLOT_COUNT).fill(null),
    itemCooldowns: Array(INVENTORY_SLOT_COUNT).fill(0),
    inShopZone: false,
    canUndo: false,
    recalling: false,
    shopMessageZh: '',
    level,
    skillRanks: skillRanks ? { ...skillRanks } : { Q: 1, W: 1, E: 1, R: 1 },
    skillPoints: skillRanks ? unspentSkillPoints({ level, skillRanks }) : 0,
    spells,
    spellCooldowns: [0, 0],
    smiteCharges: spells.includes('s_smite') ? SMITE_CHARGES : 0,
    isRanged: rangeType ? rangeType === 'ranged' : hero.attackRange >= RANGED_FROM,
    x: stageSupplyPoint.x,
    z: stageSupplyPoint.z,
    facing: Math.PI,
    hp: maxHp,
    maxHp,
    shield: 0,
    ad: Math.round(loadout.ad ?? base?.ad ?? hero.baseAd),
    speed: Math.max(2.5, speed),
    attackRange: fixed2(Math.max(1.5, range)),
    attackCooldown: 0,
    dodgeCooldown: 0,
    invulnTimer: 0,
    stunTimer: 0,
    lifesteal: Math.max(0, loadout.lifesteal ?? 0),
    cdr: clamp(loadout.cdr ?? 0, 0, BALANCE_RULES.cdrCap),
    cooldowns: { Q: 0, W: 0, E: 0, R: 0 },
    damageTaken: 0,
    kills: 0,
  };
}

/**
 * Uses the first two wanted spells if they differ and all wanted ids are allowed, even those after
 * the second. Otherwise, as for a missing list or the same spell twice, the defaults apply. The
 * slice also makes a copy, so the player never holds the shared constant.
 */
function chooseSpells(wanted: readonly string[] = []): string[] {
  const isPair = wanted.length >= 2 && wanted[0] !== wanted[1];
  return (isPair && wanted.every((id) => STAGE_SPELLS.includes(id)) ? wanted : DEFAULT_SPELLS).slice(0, 2);
}

/** The first name in the party is the player's. */
export function createAllies(partyNames: readonly string[], player: StageRunPlayer): StageAlly[] {
  const maxHp = Math.round(player.maxHp * 0.9);
  // Index 0 is the first companion, not the player, so three companions get the ids ally_1 to
  // ally_3 and stand at x = -4.5, 0 and 4.5.
  return partyNames.slice(1, 1 + MAX_ALLIES).map((name, index) => {
    // The remainder keeps the lookup inside the list should MAX_ALLIES ever exceed its length.
    const hero = getKnownHeroDef(ALLY_HEROES[index % ALLY_HEROES.length]!);
    return {
      id: `ally_${index + 1}`,
      name,
      heroId: hero.id,
      x: (index - 1) * 4.5,
      z: 13.5,
      facing: Math.PI,
      hp: maxHp,
      maxHp,
      ad: Math.round(player.ad * 0.62),
      attackRange: hero.attackRange >= RANGED_FROM ? 8 : 3.8,
      attackCooldown: 0.4,
      skillCooldown: 0.6,
      stunTimer: 0,
      alive: true,
    };
  });
}

/**
 * Each chapter after the first adds 35% of the base value, without compounding: chapter 3 gives
 * 1600 * 1.7 = 2720. Chapters below 1 count as 1.
 */
export function createCauldron(chapter: number): StageCauldron {
  const maxHp = Math.round(1600 * (1 + Math.max(0, chapter - 1) * 0.35));
  return { x: 0, z: 0, hp: maxHp, maxHp, radius: 1.8 };
}
