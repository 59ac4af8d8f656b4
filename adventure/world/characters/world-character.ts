/*
 * Defines the saved form of a hero and creates new ones, either with default values or from a
 * template. Defaults for spells, keystone and presets come from build-defaults, and the position
 * comes from the region's spawn point. Templates start from such a default character and change it
 * step by step, setting the level before spending skill points. The remaining functions translate
 * between levels and total experience by means of one threshold table.
 */
import { resolveKnownHeroId } from '#adventure/common/known-heroes';
import type { QuestProgress } from '#adventure/world/catalog/quests';
import { DEFAULT_REGION, type RegionId } from '#adventure/world/catalog/region-records';
import { worldRegions } from '#adventure/world/catalog/regions';
import {
  type BuildPreset,
  defaultBuildPresets,
  defaultKeystone,
  defaultSummonerSpells,
} from '#adventure/world/characters/build-defaults';
import { levelCharacterSkill, perSkill } from '#adventure/world/characters/skill-points';
import { getItemDef } from '#core/catalogs/item-catalog';
import { HERO_LEVEL_CAP, HERO_XP_THRESHOLDS } from '#core/combat/rewards';
import { clamp } from '#core/kernel/geometry';
import type { SkillKey } from '#core/model/basics';
import { ECONOMY_CONFIG } from '#core/model/economy-config';
import { INVENTORY_SLOT_COUNT } from '#core/model/items';
import type { EquipmentState } from '#core/sessions/equipment-state';

export interface FightCounters {
  kills: number;
  deaths: number;
  duelWins: number;
  duelLosses: number;
  killStreak: number;
  bestKillStreak: number;
  /** Gold for killing this hero. */
  bountyGold: number;
}

/** The saved state of one hero, as plain JSON. */
export interface WorldCharacter extends FightCounters {
  heroId: string;
  level: number;
  /** Total experience since level 1. */
  exp: number;
  gold: number;
  skillRanks: Record<SkillKey, number>;
  /**
   * The index is the slot and null marks an empty one, so removing an item must not shift the
   * others.
   */
  items: (string | null)[];
  equipment?: EquipmentState;
  spells: [string, string];
  keystone: string;
  presets: BuildPreset[];
  region: RegionId;
  x: number;
  z: number;
  stageStars: number;
  /** Ids of the last won stages that have been paid to the hero. */
  paidRuns?: string[];
  quests: Record<string, QuestProgress>;
  /**
   * Missing if no cooldowns have been stored for this hero.
   */
  savedCooldowns?: SavedCooldowns;
  quarantinedItems?: QuarantinedItem[];
  updatedAt: number;
}

/** Remaining cooldowns in seconds when the player changed to another hero. */
export interface SavedCooldowns {
  abilities?: Record<SkillKey, number>;
  respawnTimer: number;
  spells?: [number, number];
  smiteCharges?: number;
  smiteChargeTimer?: number;
  items?: Record<string, number>;
  gaCooldown: number;
  bansheeCooldown: number;
}

/** An item removed from its slot, stored so that it can be refunded. */
export interface QuarantinedItem {
  slot: number;
  itemId: string;
  reason: 'unmapped_legacy_item_id' | 'invalid_combat_inventory';
}

export interface CharacterTemplate {
  readonly level: number;
  readonly gold?: number;
  readonly spells?: readonly [string, string];
  /**
   * Order matters: each entry tries to spend one point on that skill.
   */
  readonly skillPlan?: readonly SkillKey[];
  readonly items?: readonly string[];
}

export const BASE_BOUNTY_GOLD = 300;

export function createWorldCharacter(
  requestedId: string,
  region = DEFAULT_REGION,
  nowMs = 0,
): WorldCharacter {
  // The resolved id may differ from the requested one. All defaults below use it, so that they
  // belong to the hero that is actually created.
  const heroId = resolveKnownHeroId(requestedId);
  // The spread of the spawn point supplies x and z. Ranks, items and quests are new objects for
  // each character and may be changed freely.
  return {
    heroId,
    level: 1,
    exp: 0,
    gold: ECONOMY_CONFIG.startGold,
    skillRanks: perSkill(() => 0),
    items: Array.from({ length: INVENTORY_SLOT_COUNT }, () => null),
    spells: defaultSummonerSpells(heroId),
    keystone: defaultKeystone(heroId),
    presets: defaultBuildPresets(heroId),
    region,
    ...worldRegions[region].spawnPoint,
    kills: 0,
    deaths: 0,
    duelWins: 0,
    duelLosses: 0,
    killStreak: 0,
    bestKillStreak: 0,
    bountyGold: BASE_BOUNTY_GOLD,
    stageStars: 0,
    quests: {},
    updatedAt: nowMs,
  };
}

/** Skills that the level does not allow and unknown items are ignored. */
export function createCharacterFromTemplate(heroId: string, template: CharacterTemplate): WorldCharacter {
  const character = createWorldCharacter(heroId);
  const { spells, gold = character.gold, skillPlan = [], items = [] } = template;
  // Unknown ids are removed before slots are assigned, so later items move up: ['gone', 'i_ga']
  // puts i_ga into slot 0. Items beyond the last slot are dropped.
  const knownItems = items.filter((itemId) => getItemDef(itemId));
  // Must come before the skill plan, since at level 1 there would be only one point to spend.
  character.level = clamp(template.level, 1, HERO_LEVEL_CAP);
  // Experience has to match the new level; the 0 of the default character belongs to level 1.
  character.exp = levelStartExp(character.level);
  character.gold = Math.max(0, Math.floor(gold));
  character.items = character.items.map((_, slot) => knownItems[slot] ?? null);
  // Two equal spells are not a valid choice, so the hero keeps its defaults.
  if (spells && spells[0] !== spells[1]) character.spells = [...spells];
  // Entries that are refused return false and have no effect, so a plan may be longer than the
  // level allows.
  for (const key of skillPlan) levelCharacterSkill(character, key);
  return character;
}

export function fightCountersOf(holder: FightCounters): FightCounters {
  // Naming the fields leaves out everything else when a whole WorldCharacter is passed. The result
  // is a separate object, so later fights do not change it.
  const { kills, deaths, duelWins, duelLosses, killStreak, bestKillStreak, bountyGold } = holder;
  return { kills, deaths, duelWins, duelLosses, killStreak, bestKillStreak, bountyGold };
}

export function levelStartExp(level: number): number {
  // Levels start at 1 and the table at 0. The level must be within the table, because the
  // assertion hides an undefined result.
  return HERO_XP_THRESHOLDS[level - 1]!;
}

/** Experience between this level and the next; 0 at the maximum level. */
export function levelExpSpan(level: number): number {
  // The check comes first because the maximum level has no next level to measure against.
  return level >= HERO_LEVEL_CAP ? 0 : levelStartExp(level + 1) - levelStartExp(level);
}

export function expToNextLevel(level: number): number {
  // Never below 1, so that progress can be divided by it even at the maximum level.
  return Math.max(1, levelExpSpan(level));
}

/** Returns 1 at the maximum level. */
export function levelExpProgress({ level, exp }: Pick<WorldCharacter, 'level' | 'exp'>) {
  // Counts from the start of the level, so 10 points above it give 10. At the maximum level, 1 of
  // 1 shows a full bar. Experience below the level's start counts as 0.
  const current = level >= HERO_LEVEL_CAP ? 1 : Math.max(0, exp - levelStartExp(level));
  return { current, needed: expToNextLevel(level) };
}
