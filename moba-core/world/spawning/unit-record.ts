/*
 * Builds the full starting record of a unit from its spawn options and the identity its world
 * gives it. Base stats come first, because the derived stats, body radius, terrain radius and
 * vision radius are all read from them, and starting health and mana are then taken from the
 * derived stats. The record starts with dirtyStats set, so a later upkeep step recalculates its
 * stats. Nothing here registers the unit; the caller must do that.
 */
import { createAutoAttackState } from '#core/combat/auto-attacks';
import { copyBaseStats, createUnitStats } from '#core/combat/stat-growth';
import { createPrdCritState } from '#core/kernel/critical-roll';
import { fixRecordLayout } from '#core/kernel/record-shape';
import type { UnitKind, WorldIds } from '#core/model/basics';
import { INVENTORY_SLOT_COUNT } from '#core/model/items';
import type { Unit, UnitCreateOptions } from '#core/model/unit';
import { HERO_VISION_RADIUS } from '#core/vision/vision-config';

/**
 * Start value for times of past events and for some end times. It lies far before time zero, so a
 * unit created at the start of a match does not look as if it had just fought, healed or been
 * revealed.
 */
const LONG_AGO = -999;
/**
 * Upper limit for the terrain radius when the base stats give none: a body of 60 gets 35, while a
 * body of 20 keeps 20.
 */
const LARGEST_TERRAIN_RADIUS = 35;
const DEFAULT_BODY_RADIUS = 35;

/**
 * Fields that start as whole numbers, handed to fixRecordLayout with the record. Gold is absent
 * because passive income adds a tenth of a ten-second amount, which can be a fraction.
 */
const UNIT_COUNTS: readonly (keyof Unit)[] = [
  'id',
  'bushId',
  'prevBushId',
  'visionLayer',
  'level',
  'skillPoints',
  'cs',
  'kills',
  'deaths',
  'assists',
  'killStreak',
  'deathStreak',
  'statRevision',
  'ccMask',
  'frostStacks',
];

/** The parts of a new unit that depend on its world. */
export interface UnitOrigin {
  id: number;
  matchSeed: number;
  ids: WorldIds;
}

/** A new unit record that is not in any list yet. All units start like this. */
export function createUnitRecord(options: UnitCreateOptions, origin: UnitOrigin): Unit {
  const { kind, heroDef } = options;
  const baseStats = copyBaseStats(options.baseStats);
  const stats = createUnitStats(baseStats);
  const radius = baseStats.collisionRadius ?? DEFAULT_BODY_RADIUS;
  // Optional fields are written out even when undefined, so the records share the same keys in the
  // same order; a new field of Unit belongs here too. The infinite visCachedX and visCachedY make
  // the first movement check succeed, so a moving unit gets its bush and vision layer on its first
  // pass.
  const unit: Unit = {
    id: origin.id,
    ids: origin.ids,
    kind,
    team: options.team,
    name: options.name,
    playerId: options.playerId,
    heroId: heroDef?.id,
    heroDef,
    ownerId: options.ownerId,
    x: options.x,
    y: options.y,
    z: 0,
    vx: 0,
    vy: 0,
    facing: options.team === 'red' ? Math.PI : 0,
    radius,
    terrainRadius: baseStats.terrainRadius ?? Math.min(LARGEST_TERRAIN_RADIUS, radius),
    mass: options.mass ?? defaultMass(kind),
    bushId: 0,
    prevBushId: 0,
    enteredBushAt: LONG_AGO,
    visionLayer: 1,
    visionRadius: baseStats.visionRadius ?? (kind === 'hero' ? HERO_VISION_RADIUS : 0),
    bushAttackRevealUntil: LONG_AGO,
    bushAttackRevealPos: null,
    visionScore: 0,
    alive: true,
    hp: stats.maxHp,
    mp: stats.maxMp,
    resourceType: options.resourceType ?? 'none',
    respawnAt: 0,
    level: 1,
    xp: 0,
    skillPoints: 0,
    gold: 0,
    totalGoldEarned: 0,
    cs: 0,
    kills: 0,
    deaths: 0,
    assists: 0,
    killStreak: 0,
    deathStreak: 0,
    baseStats,
    stats,
    dirtyStats: true,
    form: heroDef?.defaultForm ?? 'default',
    statRevision: 0,
    cachedInscriptionRef: undefined,
    cachedInscriptionStats: undefined,
    ccs: [],
    ccMask: 0,
    frostStacks: 0,
    frostExpireAt: 0,
    frostImmuneUntil: 0,
    shields: [],
    buffs: [],
    prdCrit: createPrdCritState(origin.matchSeed, origin.id),
    lastCombatAt: LONG_AGO,
    lastHeroDamageTakenAt: LONG_AGO,
    lastHeroDamageDealtAt: LONG_AGO,
    lastDamagedAt: LONG_AGO,
    lastHealSpellAt: LONG_AGO,
    spellShieldCooldown: 0,
    gaCooldown: 0,
    spellbladeCooldown: 0,
    spellbladeReadyUntil: 0,
    lifelineCooldown: 0,
    ludenCooldown: 0,
    gloryStacks: 0,
    tearManaStacks: 0,
    energizeStacks: 0,
    recentDamageCredits: [],
    recentHelpCredits: [],
    moveWaypoints: [],
    moveQueue: [],
    analogDir: null,
    pathDirty: false,
    activeDash: null,
    activeDisplace: null,
    pendingSnapOutOfWall: false,
    jumpTarget: options.jumpTarget ?? false,
    selectable: options.selectable ?? true,
    skills: null,
    castState: null,
    channelState: null,
    bufferedCmd: null,
    bufferedCmds: [],
    doublecastWindowUntil: LONG_AGO,
    pendingCast: null,
    autoAttack: createAutoAttackState(),
    inventory: new Array(INVENTORY_SLOT_COUNT).fill(null),
    trinket: null,
    undoStack: [],
    soldQuestItemLocked: false,
    leftFountainSinceRespawn: false,
    activeUniquePassives: undefined,
    runePage: null,
    runeState: null,
    spells: null,
    customState: {},
    turretData: undefined,
    inhibitorData: undefined,
    wardData: undefined,
    summonData: undefined,
    monsterData: undefined,
    minionData: undefined,
    visCachedX: Infinity,
    visCachedY: Infinity,
  };
  return fixRecordLayout(unit, UNIT_COUNTS);
}

/**
 * Used only when the options give no mass. Kinds other than hero and minion get infinite mass, so
 * a spawner that wants a movable monster or summon must pass a finite one.
 */
function defaultMass(kind: UnitKind): number {
  if (kind === 'hero') return 3;
  return kind === 'minion' ? 1 : Number.POSITIVE_INFINITY;
}
