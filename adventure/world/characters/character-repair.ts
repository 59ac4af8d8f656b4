/*
 * Turns stored data of any shape into valid characters, quest progress and rosters. importRoster
 * separates known from unknown heroes and passes the known ones to migrateStoredCharacter, which
 * notes vanished items and leaves all other fields to sanitizeWorldCharacter. That function starts
 * from a fresh character and takes over a stored value only if it can be read, limiting it where a
 * range applies. The level is settled first, because experience, skill ranks and equipment are
 * checked against it. Whether the items may be worn together is not decided here.
 */
import {
  deepCopy,
  isFiniteNumber,
  mapValues,
  readCount,
  readNumber,
  readSeconds,
  readText,
  readTexts,
  readWhole,
} from '#adventure/common/stored-values';
import { type QuestProgress, worldQuests } from '#adventure/world/catalog/quests';
import { isRegionId } from '#adventure/world/catalog/region-records';
import { type BuildPreset, PRESET_LIMITS } from '#adventure/world/characters/build-defaults';
import { levelAllowsRank, perSkill, spentSkillPoints } from '#adventure/world/characters/skill-points';
import {
  createWorldCharacter,
  levelExpSpan,
  levelStartExp,
  type QuarantinedItem,
  type SavedCooldowns,
  type WorldCharacter,
} from '#adventure/world/characters/world-character';
import { getItemDef } from '#core/catalogs/item-catalog';
import { RUNE_KEYSTONES } from '#core/catalogs/rune-catalog';
import { SUMMONER_SPELL_RUNTIME } from '#core/catalogs/spell-catalog';
import { HERO_LEVEL_CAP } from '#core/combat/rewards';
import { ULTIMATE_LEVELS } from '#core/combat/skill-ranks';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { BotHeroProfiles } from '#core/heroes/profiles/bot-hero-profiles';
import { clamp } from '#core/kernel/geometry';
import { SKILL_KEYS, type SkillKey } from '#core/model/basics';
import { INVENTORY_SLOT_COUNT } from '#core/model/items';
import { type EquipmentState, restoreEquipmentState } from '#core/sessions/equipment-state';
import { fieldsOf, isRecord, listOf } from '#shared/text/outside-values';

export interface CharacterMigrationResult {
  character: WorldCharacter;
  /** Only contains items removed by this migration. */
  quarantinedItems: QuarantinedItem[];
  /**
   * True only if items were removed; a corrected level or spell does not count.
   */
  hadDifferences: boolean;
}

export interface StoredRoster {
  playable: Record<string, WorldCharacter>;
  /** Heroes unknown to this version, kept unchanged and written back when saving. */
  retired: Record<string, unknown>;
}

const GOLD_CAP = 500_000;
const BOUNTY_GOLD = { min: 150, max: 2000 };

export function importRoster(stored: unknown, nowMs = 0): StoredRoster {
  const entries = Object.entries(fieldsOf(stored));
  // Every entry lands in exactly one of the two groups, depending on whether the hero is in
  // HERO_DATA_TABLE. The retired part is copied deeply, so it shares no objects with the input.
  return {
    playable: Object.fromEntries(
      entries
        .filter(([heroId]) => HERO_DATA_TABLE.has(heroId))
        .map(([heroId, value]) => [heroId, migrateStoredCharacter(value, heroId, nowMs).character]),
    ),
    retired: deepCopy(Object.fromEntries(entries.filter(([heroId]) => !HERO_DATA_TABLE.has(heroId)))),
  };
}

/** Repairs a character and stores items that no longer exist separately, so that they can be refunded. */
export function migrateStoredCharacter(stored: unknown, heroId: string, nowMs = 0): CharacterMigrationResult {
  // Reads the raw items, because sanitizeWorldCharacter replaces unknown ids with null and they
  // could no longer be named. For ['i_ga', 'gone'], the result is one entry with slot 1. Empty
  // slots and values that are not strings are skipped.
  const quarantinedItems = listOf(fieldsOf(stored).items)
    .slice(0, INVENTORY_SLOT_COUNT)
    .flatMap((itemId, slot): QuarantinedItem[] =>
      typeof itemId === 'string' && itemId && !getItemDef(itemId)
        ? [{ slot, itemId, reason: 'unmapped_legacy_item_id' }]
        : [],
    );
  const character = sanitizeWorldCharacter(stored, heroId, nowMs);
  const hadDifferences = quarantinedItems.length > 0;
  // Items from earlier migrations are kept in front of the new ones. Once the result is saved, the
  // slot holds null, so the next load does not add the same item again.
  if (hadDifferences)
    character.quarantinedItems = [...(character.quarantinedItems ?? []), ...quarantinedItems];
  return { character, quarantinedItems, hadDifferences };
}

/** Creates a valid character from any stored data. */
export function sanitizeWorldCharacter(stored: unknown, heroId: string, nowMs = 0): WorldCharacter {
  const fresh = createWorldCharacter(heroId, undefined, nowMs);
  // Data that is not a record has nothing worth keeping, so the hero starts anew.
  if (!isRecord(stored)) return fresh;
  const level = clamp(readWhole(stored.level, 1), 1, HERO_LEVEL_CAP);
  const leastExp = levelStartExp(level);
  // Going through the fresh slots fixes the length: a short stored list is filled up with null and
  // a long one is cut off.
  const items = fresh.items
    .map((_, slot) => readText(listOf(stored.items)[slot], ''))
    .map((id) => (getItemDef(id) ? id : null));
  // The limit is applied before the repair, so a broken entry among the first three still takes a
  // place and becomes a preset with default values.
  const presets = listOf(stored.presets).slice(0, PRESET_LIMITS.count).map(repairPreset);
  // Experience is kept between the start of the level and one point below the next, so it can
  // never contradict the level. At the maximum level the span is 0 and only the starting value
  // remains. Quests are merely copied here; repairQuests does their filtering.
  return {
    heroId: fresh.heroId,
    level,
    exp: clamp(readWhole(stored.exp, leastExp), leastExp, leastExp + Math.max(0, levelExpSpan(level) - 1)),
    gold: clamp(readWhole(stored.gold, fresh.gold), 0, GOLD_CAP),
    skillRanks: repairRanks(fieldsOf(stored.skillRanks), fresh.heroId, level),
    items,
    equipment: restoreEquipmentState(stored.equipment as EquipmentState | undefined, items, level),
    spells: repairSpells(listOf(stored.spells), fresh.spells),
    keystone: RUNE_KEYSTONES.find(({ id }) => id === stored.keystone)?.id ?? fresh.keystone,
    presets: presets.length > 0 ? presets : fresh.presets,
    region: isRegionId(stored.region) ? stored.region : fresh.region,
    x: readNumber(stored.x, fresh.x),
    z: readNumber(stored.z, fresh.z),
    kills: readCount(stored.kills),
    deaths: readCount(stored.deaths),
    duelWins: readCount(stored.duelWins),
    duelLosses: readCount(stored.duelLosses),
    killStreak: readCount(stored.killStreak),
    bestKillStreak: readCount(stored.bestKillStreak),
    bountyGold: clamp(readWhole(stored.bountyGold, fresh.bountyGold), BOUNTY_GOLD.min, BOUNTY_GOLD.max),
    stageStars: readCount(stored.stageStars),
    paidRuns: Array.isArray(stored.paidRuns) ? readTexts(stored.paidRuns) : undefined,
    quests: { ...fieldsOf(stored.quests) } as WorldCharacter['quests'],
    savedCooldowns: isRecord(stored.savedCooldowns) ? repairCooldowns(stored.savedCooldowns) : undefined,
    quarantinedItems: Array.isArray(stored.quarantinedItems) ? [...stored.quarantinedItems] : undefined,
    updatedAt: readNumber(stored.updatedAt, nowMs),
  };
}

/** Keeps only the progress of existing quests. */
export function repairQuests(stored: unknown): Record<string, QuestProgress> {
  const quests: Record<string, QuestProgress> = {};
  for (const [questId, value] of Object.entries(fieldsOf(stored))) {
    if (!worldQuests.has(questId)) continue;
    const { kills, completed, claimed } = fieldsOf(value);
    // The id comes from the key, so an id inside the value cannot disagree with it. Flags must be
    // exactly true: the text 'true' or the number 1 counts as false.
    quests[questId] = {
      questId,
      kills: readCount(kills),
      completed: completed === true,
      claimed: claimed === true,
    };
  }
  return quests;
}

function repairRanks(stored: Readonly<Record<string, unknown>>, heroId: string, level: number) {
  // The learner holds the same skillRanks object that the loop raises, so each check sees the
  // ranks reached so far.
  const learner = { heroId, level, skillRanks: perSkill(() => 0) };
  const { skillRanks } = learner;
  for (const key of SKILL_KEYS) {
    const wanted = readCount(stored[key]);
    // Raises rank by rank until the stored value or the level's limit is reached. A stored Q of 5
    // at level 5 ends at 3, and a huge number ends just as early.
    while (skillRanks[key] < wanted && levelAllowsRank(learner, key)) skillRanks[key]++;
  }
  // The loop checks each skill separately, so the sum can still exceed the level, which is also
  // the number of points. In that case no stored rank is kept.
  return spentSkillPoints(skillRanks) <= level ? skillRanks : relearnRanks(heroId, level);
}

/** Learns the skills in the order used by the hero's bot. */
function relearnRanks(heroId: string, finalLevel: number): Record<SkillKey, number> {
  const order = BotHeroProfiles.get(heroId)?.skillOrder;
  const skillRanks = perSkill(() => 0);
  // Replays the level-ups one at a time, because a rank must be allowed at the level where it is
  // learned, not just at the final one.
  for (let level = 1; level <= finalLevel; level++) {
    // Where the bot's order has no entry, the point goes to R at the ultimate levels and otherwise
    // to Q.
    const key = order?.[level - 1] ?? (ULTIMATE_LEVELS.includes(level) ? 'R' : 'Q');
    // A point that cannot be used at its level is left unspent, so the result never has more ranks
    // than levels.
    if (levelAllowsRank({ heroId, level, skillRanks }, key)) skillRanks[key]++;
  }
  return skillRanks;
}

function repairSpells(stored: readonly unknown[], defaults: [string, string]): [string, string] {
  const spellAt = (index: 0 | 1) => {
    const id = readText(stored[index], '');
    // The snowball is refused even if the runtime table knows it. A missing or unknown spell takes
    // the default of its own slot, so an empty list gives both defaults.
    return id !== 's_snowball' && SUMMONER_SPELL_RUNTIME.has(id) ? id : defaults[index];
  };
  const first = spellAt(0);
  if (first !== spellAt(1)) return [first, spellAt(1)];
  // Replacing a spell by its default can create a pair. If s_flash is stored first and the second
  // spell is unknown with default s_flash, the result is s_flash and s_ignite. The first slot
  // keeps its spell.
  return [first, first === 's_flash' ? 's_ignite' : 's_flash'];
}

function repairPreset(stored: unknown): BuildPreset {
  const { name, items } = fieldsOf(stored);
  // Numbers are accepted as names, so 12 becomes '12'. Unknown items are removed before the cut to
  // six and therefore do not use up places.
  return {
    name: readText(isFiniteNumber(name) ? String(name) : name, '自定义方案').slice(
      0,
      PRESET_LIMITS.nameLength,
    ),
    items: readTexts(items)
      .filter((id) => getItemDef(id))
      .slice(0, PRESET_LIMITS.items),
  };
}

function repairCooldowns(stored: Readonly<Record<string, unknown>>): SavedCooldowns {
  const { abilities, spells, smiteCharges, smiteChargeTimer, items } = stored;
  // A missing group stays undefined, which differs from a group whose cooldowns are all zero.
  // Charges are rounded down and limited to 0 to 2, so 1.9 gives 1 and 9 gives 2.
  return {
    abilities: isRecord(abilities) ? perSkill((key) => readSeconds(abilities[key])) : undefined,
    respawnTimer: readSeconds(stored.respawnTimer),
    spells: Array.isArray(spells) ? [readSeconds(spells[0]), readSeconds(spells[1])] : undefined,
    smiteCharges: isFiniteNumber(smiteCharges) ? clamp(Math.floor(smiteCharges), 0, 2) : undefined,
    smiteChargeTimer: isFiniteNumber(smiteChargeTimer) ? Math.max(0, smiteChargeTimer) : undefined,
    items: isRecord(items) ? mapValues(items, readSeconds) : undefined,
    gaCooldown: readSeconds(stored.gaCooldown),
    bansheeCooldown: readSeconds(stored.bansheeCooldown),
  };
}
