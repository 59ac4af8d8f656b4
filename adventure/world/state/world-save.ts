import {
  isFiniteNumber,
  mapValues,
  readCount,
  readNumber,
  readText,
  readTexts,
} from '#adventure/common/stored-values';
import { type BountyProgress, createDayBounties } from '#adventure/world/catalog/bounties';
import type { QuestProgress } from '#adventure/world/catalog/quests';
import { isStyleRank } from '#adventure/world/catalog/ranks';
import { isRegionId, type RegionId } from '#adventure/world/catalog/region-records';
import { createSeedSect, SECT_RULES, type WorldSect } from '#adventure/world/catalog/sects';
import { DEFAULT_TITLE, titlesById } from '#adventure/world/catalog/titles';
import type { WorldCharacter } from '#adventure/world/characters/world-character';
import type { Belongings, HeroMastery } from '#adventure/world/state/world-records';
import { clamp } from '#core/kernel/geometry';
import { fieldsOf, isRecord, listOf } from '#shared/text/outside-values';

/** More deaths than this are never waiting for a save. */
export const RECEIPTS_KEPT = 200;

export interface WorldSaveMetadata {
  /** The revision when the save was loaded. Writes use the revision of the save writer. */
  revision: number;
  schemaVersion: number;
  /** The day of the daily bounties. */
  dailyKey?: string;
  /** Keys of the rewards that the server has granted. */
  oneTimeClaims?: string[];
}

/** The saved state of the open world, as plain JSON. */
export interface WorldSave extends WorldSaveMetadata, Belongings {
  version: 3;
  /** Receipts: the last lives of mobs for whose end this save includes the reward. */
  paidLives: number[];
  /**
   * The active hero. Its position, level and quests are also stored here, for saves in which the roster does
   * not include it.
   */
  heroId: string;
  region: RegionId;
  x: number;
  z: number;
  cultivationLevel: number;
  exp: number;
  quests: Record<string, QuestProgress>;
  /** Heroes unknown to this version are not checked, so use `importRoster` to read the roster. */
  roster: Record<string, WorldCharacter>;
  bonusAttack: 0;
  bonusMaxHp: 0;
  equippedArtifactId: null;
  sect: WorldSect;
  bounties: BountyProgress[];
  heroMastery: Record<string, HeroMastery>;
  activityHighScores: Record<string, number>;
}

/** A parsed save, which may be old or damaged. */
export type StoredSave = { readonly [Field in keyof WorldSave]?: unknown };

/** Merges the two rosters stored on the server. The more recent record of each hero is used. */
export function joinRosters(rosterRecord: unknown, savedRoster: unknown): Record<string, unknown> {
  const changedAt = (character: unknown) => readNumber(fieldsOf(character).updatedAt, 0);
  const joined = new Map(Object.entries(fieldsOf(rosterRecord)));
  for (const [heroId, character] of Object.entries(fieldsOf(savedRoster))) {
    if (changedAt(character) >= changedAt(joined.get(heroId))) joined.set(heroId, character);
  }
  return Object.fromEntries(joined);
}

export function readSaveMetadata({
  revision,
  schemaVersion,
  dailyKey,
  oneTimeClaims,
}: StoredSave): WorldSaveMetadata {
  return {
    revision: readCount(revision),
    schemaVersion: readNumber(schemaVersion, 2),
    dailyKey: typeof dailyKey === 'string' ? dailyKey : undefined,
    oneTimeClaims: Array.isArray(oneTimeClaims) ? readTexts(oneTimeClaims) : undefined,
  };
}

export function readBelongings(save: StoredSave): Belongings {
  const { spirit_herb, demon_core, star_iron, jade_essence } = fieldsOf(save.materials);
  return {
    spiritStones: readCount(save.spiritStones),
    sinValue: readNumber(save.sinValue, 0),
    materials: {
      spirit_herb: readCount(spirit_herb, 3),
      demon_core: readCount(demon_core, 1),
      star_iron: readCount(star_iron, 2),
      jade_essence: readCount(jade_essence, 0),
    },
    craftedItems: readCounts(save.craftedItems),
    equippedTitleId: titlesById.get(readText(save.equippedTitleId, ''))?.id ?? DEFAULT_TITLE,
    unlockedTitles: [...new Set([DEFAULT_TITLE, ...readTexts(save.unlockedTitles)])],
    duelWinStreak: readCount(save.duelWinStreak),
    bestDuelWinStreak: readCount(save.bestDuelWinStreak),
    bountyActivePoints: readCount(save.bountyActivePoints),
    claimedBountyChests: listOf(save.claimedBountyChests).filter(isFiniteNumber),
  };
}

export function readCounts(stored: unknown): Record<string, number> {
  return mapValues(fieldsOf(stored), readCount);
}

export function readBounties(stored: unknown): BountyProgress[] {
  const records = listOf(stored).map(fieldsOf);
  return createDayBounties().map(({ id }) => {
    const record = records.find((candidate) => candidate.id === id);
    return { id, progress: readCount(record?.progress), claimed: record?.claimed === true };
  });
}

/** Without stored data, returns the initial mastery. */
export function readMastery(stored: unknown): HeroMastery {
  const { points, combosCompleted, bestStyleRank, bestDojoDps } = fieldsOf(stored);
  return {
    points: readCount(points),
    combosCompleted: readCount(combosCompleted),
    bestStyleRank: isStyleRank(bestStyleRank) ? bestStyleRank : 'D',
    bestDojoDps: readCount(bestDojoDps),
  };
}

export function readSect(stored: unknown, playerName: string, playerLevel: number): WorldSect {
  const sect = fieldsOf(stored);
  const seed = createSeedSect(readText(sect.sectId, 'kunlun'), playerName, playerLevel);
  const members = listOf(sect.members)
    .filter(isRecord)
    .map(({ name, roleZh, roleEn, level }) => ({
      name: readText(name, ''),
      roleZh: readText(roleZh, ''),
      roleEn: readText(roleEn, ''),
      level: readCount(level, 1),
    }));
  return {
    sectId: readText(sect.sectId, seed.sectId),
    nameZh: readText(sect.nameZh, seed.nameZh),
    nameEn: readText(sect.nameEn, seed.nameEn),
    level: clamp(readCount(sect.level), 1, SECT_RULES.maxLevel),
    contribution: readCount(sect.contribution),
    nextLevelReq: readCount(sect.nextLevelReq) || seed.nextLevelReq,
    sanctuaryRegion: isRegionId(sect.sanctuaryRegion) ? sect.sanctuaryRegion : seed.sanctuaryRegion,
    sanctuaryX: readNumber(sect.sanctuaryX, seed.sanctuaryX),
    sanctuaryZ: readNumber(sect.sanctuaryZ, seed.sanctuaryZ),
    members: members.length > 0 ? members : seed.members,
  };
}
