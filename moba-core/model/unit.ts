import type { PrdCritState } from '#core/kernel/critical-roll';
import type { AutoAttackState } from '#core/model/auto-attacks';
import type { ResourceType, SkillKey, Team, UnitKind, Vec2, WorldIds } from '#core/model/basics';
import type { BuffEntry } from '#core/model/buffs';
import type { CcEntry } from '#core/model/crowd-control';
import type { CustomState } from '#core/model/custom-state';
import type { DamageCredit, HelpCredit, ShieldEntry } from '#core/model/damage';
import type { HeroDefinition, SkillDefinition } from '#core/model/hero-definition';
import type { InscriptionPage, InscriptionStats } from '#core/model/inscriptions';
import type { InventoryItem, InventorySlots, ShopUndoEntry } from '#core/model/items';
import type { TurretLane, TurretTier } from '#core/model/map-layout';
import type { MinionData } from '#core/model/minions';
import type { MonsterData } from '#core/model/monsters';
import type { RunePage, RuneState } from '#core/model/runes';
import type { CastState, ChannelState, DashMotion, DisplaceMotion } from '#core/model/skills';
import type { AttackMoveCommand, BufferedCommand, MoveCommand, PendingCast } from '#core/model/unit-command';
import type { UnitBaseStats, UnitStats } from '#core/model/unit-stats';

/**
 * The record for everything on the map: heroes, minions, monsters, structures, wards, summoned units and
 * flags. Rules read and write its fields directly. Units refer to each other by id. Times are seconds of
 * match time, distances are map units, angles are radians.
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
  /** Owner of a ward, summoned unit or flag, who is credited with its damage and kills. */
  ownerId?: number;
  /** The world's id counters. */
  readonly ids: WorldIds;

  // Position and motion.
  x: number;
  y: number;
  /** Height above the ground while airborne. */
  z: number;
  /** Velocity of the last step; 0 when standing still. */
  vx: number;
  vy: number;
  facing: number;

  // Body.
  radius: number;
  /** Radius for collisions with walls and barriers. */
  terrainRadius: number;
  /** Heavier units are pushed less; infinite mass means that the unit never moves. */
  mass: number;

  // Vision.
  /** 0 outside bushes. */
  bushId: number;
  prevBushId: number;
  enteredBushAt: number;
  /** 0 low ground, 1 normal, 2 raised ground of the bases. */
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
  /** Must be set by everything that changes items, buffs, crowd control, level or form. */
  dirtyStats: boolean;
  form: string;
  /** Number of stat recomputations; identifies explanations in the inspector. */
  statRevision: number;
  /** The page for which `cachedInscriptionStats` was calculated. */
  cachedInscriptionRef?: InscriptionPage;
  cachedInscriptionStats?: InscriptionStats;

  // Crowd control, shields and buffs.
  ccs: CcEntry[];
  /** All flags of the entries in `ccs` combined; most code only checks this. */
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
  /** Orders to carry out after the current movement. */
  moveQueue: (MoveCommand | AttackMoveCommand)[];
  /** Direction of joystick movement; null when following a path. */
  analogDir: Vec2 | null;
  /** The path must be recalculated before the next step. */
  pathDirty: boolean;
  activeDash: DashMotion | null;
  activeDisplace: DisplaceMotion | null;
  pendingSnapOutOfWall?: boolean;
  jumpTarget: boolean;
  /** Whether the unit can be targeted by orders, attacks and skills. */
  selectable: boolean;

  // Casts, channels and waiting orders.
  skills: Record<SkillKey, SkillSlotState> | null;
  castState: CastState | null;
  channelState: ChannelState | null;
  /** The first of `bufferedCmds`. */
  bufferedCmd: BufferedCommand | null;
  bufferedCmds: BufferedCommand[];
  doublecastWindowUntil: number;
  /** A cast that starts when its target is in range. */
  pendingCast?: PendingCast | null;

  autoAttack: AutoAttackState;

  // Inventory.
  inventory: InventorySlots;
  trinket: InventoryItem | null;
  undoStack: ShopUndoEntry[];
  soldQuestItemLocked: boolean;
  leftFountainSinceRespawn: boolean;
  /** Cached unique item passives; only valid while `dirtyStats` is false. */
  activeUniquePassives?: Set<string>;

  // Runes and summoner spells.
  runePage: RunePage | null;
  runeState: RuneState | null;
  spells: SummonerSpellSlot[] | null;

  /** State of individual hero kits and systems. */
  customState: CustomState;

  // State of single kinds.
  turretData?: TurretData;
  inhibitorData?: InhibitorData;
  wardData?: WardData;
  summonData?: SummonData;
  monsterData?: MonsterData;
  minionData?: MinionData;

  /** Position of the last update of bush and vision layer; infinite before the first one. */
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
  /** Temporarily replaced by a recast or another form. */
  def: SkillDefinition;
  /** 0 = not learned. */
  rank: number;
  cooldownRemaining: number;
  charges: number;
  /** 0 for skills without charges. */
  maxCharges: number;
  chargeTimer: number;
  /** Cooldowns of other forms' skills by skill id. */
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
  /** For the Dash Mark spell: the marked unit, and the time until which the second cast is possible. */
  markTargetId?: number;
  markExpireAt?: number;
}

export interface TurretData {
  mapId: string;
  lane: TurretLane;
  tier: TurretTier;
  /** Base values to which the increase over time is added. */
  baseArmor: number;
  baseMr: number;
  baseAd: number;
  currentTargetId: number | null;
  consecutiveHeroId: number | null;
  consecutiveHeroHits: number;
  lastAttackTime: number;
  /** Whether heroes deal reduced damage because no minions are near. */
  backdoorActive: boolean;
  /** Whether damage is halved early in the match. */
  fortified: boolean;
  platesRemaining: number;
  platesFallen: boolean;
  /** 0 to 3; increases with consecutive shots at heroes. */
  heatLevel?: number;
  heatDecayAt?: number;
  /** When it chose its current target; absent without one. */
  targetLockedAt?: number | undefined;
  /** Temporary resistances after several heroes broke a plate together. */
  tempBulwarkStacks?: TurretBulwarkStack[];
  /** Heroes that harmed an allied hero in range, in order. */
  diveAggroQueue?: DiveAggroEntry[];
}

export interface TurretBulwarkStack {
  expireAt: number;
  /** Added to both armor and magic resistance. */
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
  /** Enemy heroes that revealed the ward; each one gets vision score when it is destroyed. */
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
  /** State of a siege pioneer, managed by its own rules. Its presence identifies the unit as one. */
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
  /**
   * "enemy_hero_shadow" and "ally" create heroes; "monster", "minion" and "summon" create units of that
   * kind; anything else creates a turret.
   */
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
  customState?: CustomState;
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
