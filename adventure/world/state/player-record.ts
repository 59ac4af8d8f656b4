/*
 * Turns stored or newly made characters into the live player record. createPlayer joins the
 * belongings and session defaults with heroOnArrival, which places the hero on the ground of the
 * region, derives stats through heroSheetOf and brings back saved timers through
 * restoreAbilityTimers. Going the other way in time, characterOfBareSave and startingQuests build
 * the character and its quests from a save's loose fields, so they have to run before a player can
 * be made from that character.
 */
import { readCount, readNumber, readWhole } from '#adventure/common/stored-values';
import { type QuestProgress, regionStartQuests } from '#adventure/world/catalog/quests';
import { getRealmTitle } from '#adventure/world/catalog/ranks';
import { isRegionId } from '#adventure/world/catalog/region-records';
import { repairQuests, sanitizeWorldCharacter } from '#adventure/world/characters/character-repair';
import {
  type CharacterCombatStats,
  computeCharacterStats,
} from '#adventure/world/characters/character-sandbox';
import { autoSpendSkillPoints, perSkill, unspentSkillPoints } from '#adventure/world/characters/skill-points';
import {
  createWorldCharacter,
  fightCountersOf,
  levelExpProgress,
  type WorldCharacter,
} from '#adventure/world/characters/world-character';
import {
  type Belongings,
  type HeroSheet,
  type HeroTimers,
  NEVER_SEC,
  type WorldPlayer,
} from '#adventure/world/state/world-records';
import type { StoredSave } from '#adventure/world/state/world-save';
import { clampToRegion } from '#adventure/world/terrain/region-terrain';
import { HERO_LEVEL_CAP } from '#core/combat/rewards';
import { clamp } from '#core/kernel/geometry';
import { fieldsOf } from '#shared/text/outside-values';

const FULL_SMITE_CHARGES = 2;

/**
 * Later keys win in this literal: the hero's data overrides belongings of the same name, and the
 * resets at the end override both. That is why bonuses from elixirs and the equipped artifact
 * start empty here, whatever was spread in before.
 */
export function createPlayer(name: string, character: WorldCharacter, belongings: Belongings): WorldPlayer {
  return {
    id: 'local_cultivator',
    name,
    ...belongings,
    ...heroOnArrival(character),
    facing: Math.PI,
    lastCombatAtSec: NEVER_SEC,
    flightSpeedMult: 1,
    dodgeCooldown: 0,
    invulnTimer: 0,
    speedBuffTimer: 0,
    speedBuffPct: 0,
    pkMode: 'peace',
    bonusAttack: 0,
    bonusMaxHp: 0,
    equippedArtifactId: null,
    activeTargetId: null,
  };
}

/**
 * The player's data that depends on the hero. Heroes that were dead when the player changed hero are still
 * dead.
 */
export function heroOnArrival(character: WorldCharacter) {
  const { heroId, region } = character;
  // The stored position may lie outside the region, so only the clamped x and z are used. y and
  // groundY get the same height, which matches flying being false and flightAlt being 0.
  const { x, z, groundY } = clampToRegion(region, character.x, character.z);
  const sheet = heroSheetOf(character, computeCharacterStats(character));
  // The timers have to be known before the record is built, because timers.alive decides whether
  // hp starts at the full maxHp or at 0.
  const timers = restoreAbilityTimers(character);
  return {
    heroId,
    region,
    x,
    y: groundY,
    z,
    groundY,
    ...sheet,
    ...timers,
    ...fightCountersOf(character),
    hp: timers.alive ? sheet.maxHp : 0,
    mp: sheet.maxMp,
    shield: 0,
    flying: false,
    flightAlt: 0,
    attackCooldown: 0,
    recasts: {},
    cannonStance: false,
    empoweredNextHit: false,
    stasisTimer: 0,
    stunTimer: 0,
    gatheringNodeId: null,
    gatherProgress: 0,
  } satisfies Partial<WorldPlayer>;
}

/**
 * exp and expToNext are the progress within the level as levelExpProgress gives it, not the
 * character's own exp field. Items, skill ranks and spells are copied, so a later change to the
 * sheet does not reach into the roster character; whoever changes a build has to update both.
 */
export function heroSheetOf(character: WorldCharacter, mobaStats: CharacterCombatStats): HeroSheet {
  const { level, gold, keystone } = character;
  const { current, needed } = levelExpProgress(character);
  const realm = getRealmTitle(level);
  return {
    level,
    cultivationLevel: level,
    exp: current,
    expToNext: needed,
    realmTitleZh: realm.zh,
    realmTitleEn: realm.en,
    maxHp: mobaStats.maxHp,
    maxMp: mobaStats.maxMp,
    attackPower: mobaStats.ad,
    gold,
    items: [...character.items],
    skillRanks: { ...character.skillRanks },
    skillPoints: unspentSkillPoints(character),
    spells: [...character.spells],
    keystone,
    mobaStats,
  };
}

/**
 * Without saved cooldowns everything is ready: timers are 0, both smite charges are there and the
 * hero is alive. Being alive is not stored but follows from the respawn timer, so a saved 12 gives
 * alive = false and heroOnArrival then sets hp to 0.
 */
function restoreAbilityTimers({ savedCooldowns: saved, spells }: WorldCharacter): HeroTimers {
  const cooldowns = perSkill((key) => saved?.abilities?.[key] ?? 0);
  // Copied because the player's pair is reversed in place when spells swap slots, which would
  // otherwise change the saved cooldowns too.
  const spellCooldowns: [number, number] = [...(saved?.spells ?? [0, 0])];
  const respawnTimer = saved?.respawnTimer ?? 0;
  return {
    alive: respawnTimer <= 0,
    respawnTimer,
    cooldowns,
    skillCooldown: cooldowns.E,
    spellCooldowns,
    flashCooldown: flashCooldownOf({ spells, spellCooldowns }),
    smiteCharges: saved?.smiteCharges ?? FULL_SMITE_CHARGES,
    smiteChargeTimer: saved?.smiteChargeTimer ?? 0,
    itemCooldowns: { ...saved?.items },
    gaCooldown: saved?.gaCooldown ?? 0,
    bansheeCooldown: saved?.bansheeCooldown ?? 0,
  };
}

/**
 * Spells and cooldowns are matched by slot: with 's_flash' second and cooldowns [0, 45] the result
 * is 45. Without the spell, indexOf gives -1, the lookup is undefined and the result is 0.
 */
export function flashCooldownOf({
  spells,
  spellCooldowns,
}: Pick<WorldPlayer, 'spells' | 'spellCooldowns'>): number {
  return spellCooldowns[spells.indexOf('s_flash')] ?? 0;
}

/** Heroes without quests get those of an old save, otherwise the first quest of their region. */
export function startingQuests(
  character: WorldCharacter,
  savedQuests?: unknown,
): Record<string, QuestProgress> {
  // An empty record counts as having no quests, so the search moves on to the save's quests. The
  // character's own quests win if both have some.
  const stored = [character.quests, fieldsOf(savedQuests)].find((quests) => Object.keys(quests).length > 0);
  return repairQuests(stored ?? { [regionStartQuests[character.region]]: {} });
}

/** Creates the active hero from the save's other fields if it is missing in the roster. */
export function characterOfBareSave(heroId: string, save: StoredSave, nowMs: number): WorldCharacter {
  // An unknown region is passed as undefined, which leaves the choice of region to
  // createWorldCharacter.
  const character = createWorldCharacter(heroId, isRegionId(save.region) ? save.region : undefined, nowMs);
  character.level = clamp(readWhole(save.cultivationLevel, 1), 1, HERO_LEVEL_CAP);
  character.exp = readNumber(save.exp, 0);
  // The character's gold comes from the save's spiritStones here; gold, x and z fall back to what
  // the new character already has.
  character.gold = readCount(save.spiritStones, character.gold);
  character.x = readNumber(save.x, character.x);
  character.z = readNumber(save.z, character.z);
  // Needs the level set above, since the points to spend depend on it. Sanitizing comes last so
  // that it also covers the values read from the save and the skills chosen here.
  if (character.level > 1) autoSpendSkillPoints(character);
  return sanitizeWorldCharacter(character, heroId, nowMs);
}
