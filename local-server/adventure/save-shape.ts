/*
 * Checks a saved world and cuts it down to the fields that are known here. Fields described
 * through record become undefined if they are invalid, and the rest of the save survives; those in
 * NEEDED have no such fallback and fail the whole save. The nesting therefore decides how much one
 * bad value costs: it takes the nearest field with a fallback with it, including all that this
 * field contains.
 */
import * as v from 'valibot';
import type { WorldCharacter } from '#adventure/world/characters/world-character';
import { RECEIPTS_KEPT, type WorldSave } from '#adventure/world/state/world-save';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { INVENTORY_SLOT_COUNT } from '#core/model/items';
import type { EquipmentState } from '#core/sessions/equipment-state';
import { HERO_ID, ID, list, text, wholeNumber } from '../frame/shapes';

/*
 * What a saved world can contain. The game repairs every save that it reads, so fields that it cannot have
 * written are simply left out.
 */

/** More than anybody can gather. */
const COUNT = wholeNumber(0, 1e9);
/** Includes times in milliseconds. */
const FIGURE = v.pipe(v.number(), v.minValue(-1e13), v.maxValue(1e13));
const PLACE = { region: ID, x: FIGURE, z: FIGURE };
const IDS = list(ID, 100);
/**
 * A null keeps an empty slot in its place, so that the items after it do not move up.
 */
const SLOTS = list(v.nullable(ID), INVENTORY_SLOT_COUNT);

/**
 * The entries have no fallback of their own. One invalid value or a 101st key fails the whole map,
 * and a record around it then drops the map as one field.
 */
function byId<Entry extends v.GenericSchema>(entry: Entry) {
  return v.pipe(v.record(ID, entry), v.maxEntries(100));
}

/** An object of which only these fields are kept, and only if they are valid. */
function record<Field extends string>(fields: Record<Field, v.GenericSchema>) {
  // Here optional accepts a missing field and fallback replaces an invalid one. A quest whose
  // kills are a word loses its kills but keeps its questId.
  const entries = Object.entries<v.GenericSchema>(fields).map(([name, shape]) => [
    name,
    v.fallback(v.optional(shape), undefined),
  ]);
  // Object.fromEntries forgets the names of the fields, so the cast restores them for the
  // compiler. Keys that are not listed are removed by v.object.
  return v.object(Object.fromEntries(entries) as Record<Field, v.GenericSchema>);
}

const QUESTS = byId(record({ questId: ID, kills: FIGURE, completed: v.boolean(), claimed: v.boolean() }));
/**
 * A bad field inside an item does not fail the item, but a value that is neither null nor an
 * object fails the list of slots around it.
 */
const HELD_ITEM = v.nullable(
  record({
    itemId: ID,
    stacks: FIGURE,
    cooldownRemaining: FIGURE,
    enchantId: ID,
    charges: FIGURE,
    chargeTimer: FIGURE,
    questGold: FIGURE,
  }),
);

/**
 * Because the keys of WorldCharacter are named as the type, the compiler demands a shape for each
 * of them. Otherwise a field added to the game's type would silently be cut from every stored
 * hero.
 */
const HERO = record<keyof WorldCharacter>({
  ...PLACE,
  heroId: ID,
  level: FIGURE,
  exp: FIGURE,
  gold: FIGURE,
  skillRanks: byId(FIGURE),
  items: SLOTS,
  equipment: record<keyof EquipmentState>({
    slots: list(HELD_ITEM, INVENTORY_SLOT_COUNT),
    trinket: HELD_ITEM,
    tearManaStacks: FIGURE,
  }),
  spells: list(ID, 2),
  keystone: ID,
  presets: list(record({ name: text(64), items: list(ID, INVENTORY_SLOT_COUNT) }), 3),
  kills: FIGURE,
  deaths: FIGURE,
  duelWins: FIGURE,
  duelLosses: FIGURE,
  killStreak: FIGURE,
  bestKillStreak: FIGURE,
  bountyGold: FIGURE,
  stageStars: FIGURE,
  paidRuns: IDS,
  quests: QUESTS,
  savedCooldowns: record({
    abilities: byId(FIGURE),
    respawnTimer: FIGURE,
    spells: list(FIGURE, 2),
    smiteCharges: FIGURE,
    smiteChargeTimer: FIGURE,
    items: byId(FIGURE),
    gaCooldown: FIGURE,
    bansheeCooldown: FIGURE,
  }),
  quarantinedItems: list(record({ slot: FIGURE, itemId: ID, reason: ID }), 50),
  updatedAt: FIGURE,
});

/** Heroes that do not exist in this version are not added to those stored. */
export const HEROES = v.pipe(
  v.record(v.string(), v.unknown()),
  v.transform((heroes) =>
    Object.fromEntries(Object.entries(heroes).filter(([id]) => HERO_DATA_TABLE.has(id))),
  ),
  v.record(v.string(), HERO),
);

/** The server uses these itself, so it refuses a save without them. */
const NEEDED = {
  version: v.literal(3),
  heroId: HERO_ID,
  cultivationLevel: wholeNumber(1, 99),
  spiritStones: COUNT,
  materials: byId(COUNT),
  roster: HEROES,
  oneTimeClaims: v.optional(list(text(256), 10_000)),
  paidLives: v.optional(list(wholeNumber(), RECEIPTS_KEPT)),
};

/**
 * Both groups are spread into one object, and the type excludes the keys of NEEDED from the
 * lenient group, so that no needed field gets a fallback by accident. A save with an invalid
 * sinValue only loses that value, but one with an invalid number of spiritStones is refused. The
 * two optional fields in NEEDED may be missing, yet not invalid.
 */
export const WORLD_SAVE = v.object({
  ...record<Exclude<keyof WorldSave, keyof typeof NEEDED>>({
    ...PLACE,
    revision: FIGURE,
    schemaVersion: FIGURE,
    dailyKey: ID,
    exp: FIGURE,
    quests: QUESTS,
    bonusAttack: FIGURE,
    bonusMaxHp: FIGURE,
    equippedArtifactId: v.nullable(ID),
    sinValue: FIGURE,
    craftedItems: byId(FIGURE),
    equippedTitleId: ID,
    unlockedTitles: IDS,
    duelWinStreak: FIGURE,
    bestDuelWinStreak: FIGURE,
    bountyActivePoints: FIGURE,
    claimedBountyChests: list(FIGURE, 20),
    sect: record({
      sectId: ID,
      nameZh: text(64),
      nameEn: text(64),
      level: FIGURE,
      contribution: FIGURE,
      nextLevelReq: FIGURE,
      sanctuaryRegion: ID,
      sanctuaryX: FIGURE,
      sanctuaryZ: FIGURE,
      members: list(record({ name: text(64), roleZh: text(64), roleEn: text(64), level: FIGURE }), 50),
    }),
    bounties: list(record({ id: ID, progress: FIGURE, claimed: v.boolean() }), 50),
    heroMastery: byId(
      record({ points: FIGURE, combosCompleted: FIGURE, bestStyleRank: ID, bestDojoDps: FIGURE }),
    ),
    activityHighScores: byId(FIGURE),
  }).entries,
  ...NEEDED,
});
