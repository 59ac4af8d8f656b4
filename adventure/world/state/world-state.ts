import { resolveKnownHeroId } from '#adventure/common/known-heroes';
import type { PveCombatEvent, PveProjectile, PveTelegraph } from '#adventure/common/pve-records';
import { isFiniteNumber, mapValues, readText } from '#adventure/common/stored-values';
import { ACTIVITY_ROTATION_SEC } from '#adventure/world/catalog/activities';
import { createSeedAuctionListings } from '#adventure/world/catalog/auction-listings';
import type { BountyProgress } from '#adventure/world/catalog/bounties';
import { createSeedChatMessages, type WorldChatMessage } from '#adventure/world/catalog/chat-messages';
import type { QuestProgress } from '#adventure/world/catalog/quests';
import { getStyleRank } from '#adventure/world/catalog/ranks';
import type { WorldSect } from '#adventure/world/catalog/sects';
import { importRoster } from '#adventure/world/characters/character-repair';
import { WORLD_SEED } from '#adventure/world/characters/character-sandbox';
import type { WorldCharacter } from '#adventure/world/characters/world-character';
import { getWorldHeroProfile, type WorldHeroProfile } from '#adventure/world/heroes/world-hero-profile';
import type { HeroGains } from '#adventure/world/state/fight/hero-gains';
import { characterOfBareSave, createPlayer, startingQuests } from '#adventure/world/state/player-record';
import {
  type ActivitySummary,
  type BossDamageEntry,
  type GatherNode,
  type HeroMastery,
  NEVER_SEC,
  type QuestReplayDrill,
  type SkillCastNote,
  type StyleState,
  type WorldActivityRun,
  type WorldBanner,
  type WorldMob,
  type WorldPickup,
  type WorldPlayer,
  type WorldPoint,
} from '#adventure/world/state/world-records';
import {
  readBelongings,
  readBounties,
  readCounts,
  readMastery,
  readSaveMetadata,
  readSect,
  type StoredSave,
  type WorldSaveMetadata,
} from '#adventure/world/state/world-save';
import { AoiGrid } from '#adventure/world/terrain/aoi-grid';
import { Mulberry32Random } from '#core/kernel/random-streams';
import type { CcEntry } from '#core/model/crowd-control';
import { DEFAULT_HERO_ID } from '#core/model/hero-definition';
import type { ScenePoint } from '#core/sessions/arena-scene';
import type { CombatSandbox } from '#core/sessions/combat-sandbox';
import { fieldsOf, listOf } from '#shared/text/outside-values';

export interface WorldStateOptions {
  /** Used if the save has no active hero. */
  heroId?: string;
  playerName?: string;
  /** Parsed JSON. Invalid data is repaired. */
  save?: StoredSave | null;
  /** Taken over from an earlier state of the same player. */
  gains?: WorldState['gains'];
  /** The host's wall clock in milliseconds, for time stamps only. */
  now(): number;
}

const FLIGHT_LOCK_SEC = 3;
/** Older events are dropped if the host does not collect them. */
const MAX_WAITING_EVENTS = 1024;

type EventDetails = Omit<PveCombatEvent, 'id' | 'x' | 'y' | 'z'>;

/**
 * The complete state of the open world; the rules are functions that use it. All fields are plain and
 * public, so that a drill can exchange two states while hosts keep their references.
 */
export class WorldState {
  readonly now: () => number;
  player: WorldPlayer;
  heroProfile: WorldHeroProfile;
  heroRoster: Record<string, WorldCharacter>;
  /** Stored heroes that do not exist in this version. */
  retiredHeroes: Record<string, unknown>;
  saveMetadata: WorldSaveMetadata;

  // The region.
  mobs: WorldMob[] = [];
  aoi = new AoiGrid<WorldMob>(32);
  gatherNodes: GatherNode[] = [];
  projectiles: PveProjectile[] = [];
  telegraphs: PveTelegraph[] = [];
  pickups: WorldPickup[] = [];
  banner: WorldBanner | null = null;
  bossDamage = new Map<string, BossDamageEntry>();
  /** Whether the world server controls the region's mobs, resources and hits on the player. */
  onlineAuthoritative = false;
  /** Whether this is the server's own copy of a player, which decides when the region's mobs die. */
  isReferee = false;
  /** The region's mobs that the player has hit since they last appeared. */
  struckMobs = new Set<string>();
  /** The lives of mobs for whose end the player has been rewarded. */
  paidLives: Set<number>;
  /** The health that the server's hits have taken from the player, as far as they have been applied here. */
  heardWounds = 0;
  /** When the player has last been hit. */
  struckAtSec = NEVER_SEC;
  /** When another player has last hit this one. */
  struckByPlayerAtSec = NEVER_SEC;

  // Time and movement.
  simTimeSec = 0;
  timeOfDay = 0.28;
  rngState = WORLD_SEED;
  antiCheatClamps = 0;
  dashVelocity: ScenePoint = { x: 0, z: 0 };
  dashTimer = 0;

  // The fight.
  combat: CombatSandbox | undefined = undefined;
  /** By hero: what his next sandbox takes over. */
  gains: Map<string, HeroGains>;
  combatAccum = 0;
  enemyIds = new Set<string>();
  seenControl = new WeakSet<CcEntry>();
  lastSkillCast: SkillCastNote | null = null;
  lastSkillCastTime = NEVER_SEC;

  // Style.
  style: StyleState = {
    points: 0,
    ...getStyleRank(0),
    comboHits: 0,
    decayTimer: 0,
    fastQaCount: 0,
    perfectDodgeCount: 0,
    interruptCount: 0,
    skillFlashCount: 0,
    recentTokens: [],
    lastCallout: null,
  };
  recentTelegraphDodgeIds = new Set<string>();
  /** When each combo may score again. */
  recentComboCooldowns = new Map<string, number>();
  totalPerfectDodges = 0;
  totalFastQa = 0;

  // Progress.
  quests: Record<string, QuestProgress>;
  activeQuestDrill: QuestReplayDrill | null = null;
  /** The real state if this is the temporary copy of a drill. */
  drillOrigin: WorldState | null = null;
  bounties: BountyProgress[];
  heroMastery: Record<string, HeroMastery>;
  sect: WorldSect;
  chatMessages: WorldChatMessage[];
  auctionListings = createSeedAuctionListings();

  // Activities.
  activity: WorldActivityRun | null = null;
  lastActivitySummary: ActivitySummary | null = null;
  activityHighScores: Record<string, number>;
  nextRotationSec = ACTIVITY_ROTATION_SEC;
  nextRotationIdx = 0;
  activitySpawnTimer = 0;
  activityOrbTimer = 0;
  activityPatternStep = 0;
  dojoDamageSamples: { t: number; dmg: number }[] = [];
  lastDojoHitAtSec = NEVER_SEC;
  goblinStuckSec = 0;
  goblinLastPos: ScenePoint | null = null;

  combatEvents: PveCombatEvent[] = [];
  nextIdSeq = 1;
  nextEventSeq = 1;
  calloutSeq = 1;

  constructor({
    heroId = DEFAULT_HERO_ID,
    playerName = '九霄修士',
    save: given,
    gains = new Map(),
    now,
  }: WorldStateOptions) {
    const save = given ?? {};
    const activeId = resolveKnownHeroId(readText(save.heroId, heroId));
    const { playable, retired } = importRoster(save.roster, now());
    const character = playable[activeId] ?? characterOfBareSave(activeId, save, now());
    this.now = now;
    this.gains = gains;
    this.paidLives = new Set(listOf(save.paidLives).filter(isFiniteNumber));
    this.heroRoster = { ...playable, [activeId]: character };
    this.retiredHeroes = retired;
    this.saveMetadata = readSaveMetadata(save);
    this.heroProfile = getWorldHeroProfile(activeId);
    this.player = createPlayer(playerName, character, readBelongings(save));
    this.quests = startingQuests(character, save.quests);
    this.bounties = readBounties(save.bounties);
    this.heroMastery = mapValues(fieldsOf(save.heroMastery), readMastery);
    this.sect = readSect(save.sect, playerName, character.level);
    this.chatMessages = createSeedChatMessages(character.region, now());
    this.activityHighScores = readCounts(save.activityHighScores);
  }

  get dailyKey(): string | undefined {
    return this.saveMetadata.dailyKey;
  }

  /** Time until the player can fly again. */
  get flightLockSec(): number {
    return Math.max(0, FLIGHT_LOCK_SEC - (this.simTimeSec - this.player.lastCombatAtSec));
  }

  getActiveHeroChar(): WorldCharacter {
    return this.heroRoster[this.player.heroId]!;
  }

  /** Returns a random number in [0, 1). All random events of the world use this function. */
  rand(): number {
    const random = new Mulberry32Random(this.rngState);
    const draw = random.next();
    this.rngState = random.getState();
    return draw;
  }

  nextId(prefix: string): string {
    return `${prefix}_${this.nextIdSeq++}`;
  }

  pushEvent(event: Omit<PveCombatEvent, 'id'>): void {
    if (this.combatEvents.length >= MAX_WAITING_EVENTS) this.combatEvents.shift();
    this.combatEvents.push({ id: this.nextEventSeq++, ...event });
  }

  pushEventAbove({ x, y, z }: WorldPoint, height: number, details: EventDetails): void {
    this.pushEvent({ x, y: y + height, z, ...details });
  }

  drainCombatEvents(): PveCombatEvent[] {
    return this.combatEvents.splice(0);
  }
}
