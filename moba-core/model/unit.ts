import type { PrdCritState } from '#core/kernel/critical-roll';
import type { AutoAttackState } from '#core/model/auto-attacks';
import type { ResourceType, SkillKey, Team, UnitKind, Vec2, WorldIds } from '#core/model/basics';
import type { BuffEntry } from '#core/model/buffs';
import type { CcEntry } from '#core/model/crowd-control';
import type { DamageCredit, HelpCredit, ShieldEntry } from '#core/model/damage';
import type { HeroDefinition, SkillDefinition } from '#core/model/hero-definition';
import type { InscriptionPage, InscriptionStats } from '#core/model/inscriptions';
import type { InventoryItem, InventorySlots, ShopUndoEntry } from '#core/model/items';
import type { MinionData } from '#core/model/minions';
import type { MonsterData } from '#core/model/monsters';
import type { RunePage, RuneState } from '#core/model/runes';
import type { CastState, ChannelState, DashMotion, DisplaceMotion } from '#core/model/skills';
import type { AttackMoveCommand, BufferedCommand, MoveCommand, PendingCast } from '#core/model/unit-command';
import type { UnitBaseStats, UnitStats } from '#core/model/unit-stats';

/**
 * The one record of everything that stands on the map: heroes, minions, monsters, structures, wards,
 * summons and flags. Rules read and write its fields directly. Units refer to each other by id.
 * Times are seconds of match time, distances map units, angles radians.
 */
export interface Unit {
  // Identity; never changes after creation.
  readonly id: number;
  readonly kind: UnitKind;
  readonly team: Team;
  name: string;
  playerId?: string;
  heroId?: string;
  heroDef?: HeroDefinition;
  /** Owner of a ward, summon or flag: its damage and kills count for that unit. */
  ownerId?: number;
  /** The world's id counters. */
  readonly ids: WorldIds;

  // Position and motion.
  x: number;
  y: number;
  /** Height above the ground while airborne. */
  z: number;
  /** Velocity of the last movement step; 0 when still. */
  vx: number;
  vy: number;
  facing: number;

  // Body.
  radius: number;
  /** Radius against walls and barriers. */
  terrainRadius: number;
  /** Pushes between units go by inverse mass; infinite mass never moves. */
  mass: number;

  // Vision.
  /** 0 outside bushes. */
  bushId: number;
  prevBushId: number;
  enteredBushAt: number;
  /** 0 low ground, 1 default, 2 the bases' high ground. */
  visionLayer: number;
  visionRadius: number;
  bushAttackRevealUntil: number;
  bushAttackRevealPos: Vec2 | null;
  visionScore: number;

  // Health and resource.
  alive: boolean;
  hp: number;
  mp: number;
  resourceType: ResourceType;
  respawnAt: number;

  // Level, gold and score.
  level: number;
  xp: number;
  skillPoints: number;
  gold: number;
  totalGoldEarned: number;
  cs: number;
  kills: number;
  deaths: number;
  assists: number;
  killStreak: number;
  deathStreak: number;

  // Stats.
  baseStats: UnitBaseStats;
  stats: UnitStats;
  /** Raised by whatever changes items, buffs, crowd control, level or form. */
  dirtyStats: boolean;
  form: string;
  /** Counts stat recomputations; the inspector keys explanations by it. */
  statRevision: number;
  /** Inscription page that `cachedInscriptionStats` sums up. */
  cachedInscriptionRef?: InscriptionPage;
  cachedInscriptionStats?: InscriptionStats;

  // Crowd control, shields and buffs.
  ccs: CcEntry[];
  /** OR of the flags of all entries in `ccs`; readers test this word only. */
  ccMask: number;
  frostStacks: number;
  frostExpireAt: number;
  frostImmuneUntil: number;
  shields: ShieldEntry[];
  buffs: BuffEntry[];

  // Combat timers and item counters.
  prdCrit: PrdCritState;
  lastCombatAt: number;
  lastHeroDamageTakenAt: number;
  lastHeroDamageDealtAt: number;
  lastDamagedAt: number;
  lastHealSpellAt: number;
  spellShieldCooldown: number;
  gaCooldown: number;
  spellbladeCooldown: number;
  spellbladeReadyUntil: number;
  lifelineCooldown: number;
  ludenCooldown: number;
  gloryStacks: number;
  tearManaStacks: number;
  energizeStacks: number;
  recentDamageCredits: DamageCredit[];
  recentHelpCredits: HelpCredit[];

  // Movement orders.
  moveWaypoints: Vec2[];
  /** Orders to be followed when the way in progress ends. */
  moveQueue: (MoveCommand | AttackMoveCommand)[];
  /** Unit vector of stick steering; null when walking by path. */
  analogDir: Vec2 | null;
  /** The path must be computed again before walking on. */
  pathDirty: boolean;
  activeDash: DashMotion | null;
  activeDisplace: DisplaceMotion | null;
  pendingSnapOutOfWall?: boolean;
  jumpTarget: boolean;
  /** Whether orders, attacks and skills may pick the unit. */
  selectable: boolean;

  // Casts, channels and waiting orders.
  skills: Record<SkillKey, SkillSlotState> | null;
  castState: CastState | null;
  channelState: ChannelState | null;
  /** The first of `bufferedCmds`. */
  bufferedCmd: BufferedCommand | null;
  bufferedCmds: BufferedCommand[];
  doublecastWindowUntil: number;
  /** A cast that waits until its target comes in range. */
  pendingCast?: PendingCast | null;

  autoAttack: AutoAttackState;

  // Inventory.
  inventory: InventorySlots;
  trinket: InventoryItem | null;
  undoStack: ShopUndoEntry[];
  soldQuestItemLocked: boolean;
  leftFountainSinceRespawn: boolean;
  /** Cached unique item passives; valid while `dirtyStats` is clear. */
  activeUniquePassives?: Set<string>;

  // Runes and summoner spells.
  runePage: RunePage | null;
  runeState: RuneState | null;
  spells: SummonerSpellSlot[] | null;

  /** State of single kits and systems; each key belongs to one file. */
  // biome-ignore lint/suspicious/noExplicitAny: an open record by design
  customState: Record<string, any>;

  // State of single kinds.
  turretData?: TurretData;
  inhibitorData?: InhibitorData;
  wardData?: WardData;
  summonData?: SummonData;
  monsterData?: MonsterData;
  minionData?: MinionData;

  /** Position at which bush and sight layer were last refreshed; infinite before the first time. */
  visCachedX: number;
  visCachedY: number;
}

export interface UnitCreateOptions {
  kind: UnitKind;
  team: Team;
  name: string;
  x: number;
  y: number;
  baseStats: UnitBaseStats;
  mass?: number;
  resourceType?: ResourceType;
  playerId?: string;
  heroDef?: HeroDefinition;
  ownerId?: number;
  jumpTarget?: boolean;
  selectable?: boolean;
}

/** One of the four skills of a hero. */
export interface SkillSlotState {
  /** Replaced for a while by a recast or another form. */
  def: SkillDefinition;
  /** 0 = not learned. */
  rank: number;
  cooldownRemaining: number;
  charges: number;
  /** 0 for skills without charges. */
  maxCharges: number;
  chargeTimer: number;
  /** Cooldowns of the other forms' skills by skill id. */
  altCooldowns?: Map<string, number>;
  recastKey?: string | null;
  recastExpireAt?: number;
  recastFallbackCdEndAt?: number;
}

export interface SummonerSpellSlot {
  spellId: string;
  cooldownRemaining: number;
  charges?: number;
  maxCharges?: number;
  chargeTimer?: number;
  /** Dash Mark: the marked unit, and until when a second cast dashes to it. */
  markTargetId?: number;
  markExpireAt?: number;
}

export type TurretTier = 'T1' | 'T2' | 'T3' | 'nexus';
export type TurretLane = 'top' | 'mid' | 'bot' | 'nexus';

export interface TurretData {
  mapId: string;
  lane: TurretLane;
  tier: TurretTier;
  /** Values that the turret's growth over time starts from. */
  baseArmor: number;
  baseMr: number;
  baseAd: number;
  currentTargetId: number | null;
  consecutiveHeroId: number | null;
  consecutiveHeroHits: number;
  lastAttackTime: number;
  /** Damage of heroes is cut while no minions are near. */
  backdoorActive: boolean;
  /** Damage is halved early in the match. */
  fortified: boolean;
  platesRemaining: number;
  platesFallen: boolean;
  /** 0 to 3; rises with successive shots at heroes. */
  heatLevel?: number;
  heatDecayAt?: number;
  /** When it acquired its target; absent without one. */
  targetLockedAt?: number | undefined;
  /** Resistances for a while, after several heroes took a plate together. */
  tempBulwarkStacks?: TurretBulwarkStack[];
  /** Heroes that harmed an enemy hero in its reach, the first offender first. */
  diveAggroQueue?: DiveAggroEntry[];
}

export interface TurretBulwarkStack {
  expireAt: number;
  /** Added to armor and magic resist alike. */
  bonusRes: number;
}

export interface DiveAggroEntry {
  unitId: number;
  expiresAt: number;
}

export interface InhibitorData {
  mapId: string;
  lane: 'top' | 'mid' | 'bot';
  respawnAt: number;
}

export type WardKind = 'control' | 'farsight' | 'stealth';

export interface WardData {
  kind: WardKind;
  ownerId: number;
  placedAt: number;
  fadeInvisAt: number;
  expireAt: number;
  disabled: boolean;
  disabledByTeam: Team | null;
  /** Enemy heroes that revealed it; each earns vision score when it dies. */
  revealerIds: Set<number>;
  lastDamagedAt: number;
  lastEnemySeenAt: number;
  lastScoreAt: number;
  farsightPulseUntil?: number;
}

export interface SummonData {
  templateId: string;
  expireAt: number;
  isTrap?: boolean;
  trapArmedAt?: number;
  trapTriggerRadius?: number;
  onTrapTrigger?: (victim: Unit) => void;
  /** The siege pioneer's lane state, owned by its own rules; it marks the pioneer. */
  siegePioneer?: unknown;
}

export interface SpawnHeroOptions {
  playerId: string;
  team: 'blue' | 'red';
  heroId?: string;
  heroDef?: HeroDefinition;
  x?: number;
  y?: number;
  level?: number;
  gold?: number;
  spells?: readonly [string, string] | readonly string[];
  runePage?: RunePage;
}

export interface PveUnitSpawnOptions {
  /** "enemy_hero_shadow" and "ally" make heroes, "monster", "minion" and "summon" their kinds, others turrets. */
  tag: string;
  team: Team;
  name: string;
  x: number;
  y: number;
  baseStats: UnitBaseStats;
  resourceType?: ResourceType;
  mass?: number;
  playerId?: string;
  heroDef?: HeroDefinition;
  ownerId?: number;
  level?: number;
  selectable?: boolean;
  isTrainingDummy?: boolean;
  isBoss?: boolean;
  isElite?: boolean;
  customState?: Record<string, unknown>;
}

export interface SummonSpawnOptions {
  owner: Unit;
  kind: 'summon' | 'flag';
  templateId: string;
  x: number;
  y: number;
  hp: number;
  radius?: number;
  visionRadius?: number;
  durationSec?: number;
  isTrap?: boolean;
  trapArmDelaySec?: number;
  trapTriggerRadius?: number;
  onTrapTrigger?: (victim: Unit) => void;
  selectable?: boolean;
  jumpTarget?: boolean;
}

export interface LabTargetSpawnOptions {
  kind: UnitKind;
  team: Team;
  name: string;
  x: number;
  y: number;
  baseStats: UnitBaseStats;
  level?: number;
  turretData?: Partial<TurretData>;
  minionData?: Partial<MinionData>;
  monsterData?: Partial<MonsterData>;
}
