import type { AttackInstance } from '#core/model/auto-attacks';
import type { PlayTeam, SkillKey, Team, Vec2, WorldIds } from '#core/model/basics';
import type { GroundPointPolicy, SkillDefinition } from '#core/model/hero-definition';
import type { SkillSlotState, Unit } from '#core/model/unit';

// Records for casts, channels, motions, missiles, areas and ring walls. Times are seconds of match time,
// distances are map units, angles are radians.

// ---------------------------------------------------------------- casts

/** The target of a cast; all fields are optional. */
export interface CastTarget {
  targetId?: number | undefined;
  targetPos?: Vec2 | undefined;
  targetPos2?: Vec2 | undefined;
  angle?: number | undefined;
}

export type CastPhase = 'windup' | 'recovery';

/** A unit's current cast (`Unit.castState`), or null. */
export interface CastState {
  /** Index of the skill slot, 0 to 3 for Q, W, E and R. */
  slot: number;
  skillId: string;
  def: SkillDefinition;
  skill: SkillSlotState;
  phase: CastPhase;
  /** When the current phase began. */
  startTime: number;
  commitTime: number;
  /** End of the current phase as shown by clients. */
  endTime: number;
  recoveryEndTime: number;
  /** Time from which a move or attack order cancels the recovery; infinite if never. */
  moveCancelableAt: number;
  /** Slots whose casts may cancel the recovery. */
  skillCancelableBy?: readonly SkillKey[] | undefined;
  targetId?: number | undefined;
  targetPos?: Vec2 | undefined;
  targetPos2?: Vec2 | undefined;
  angle: number;
  /** Whether the windup continues after Flash. */
  flashBufferable: boolean;
  groundPointPolicy: GroundPointPolicy;
  cancelable: boolean;
}

/** Takes a skill's cost and starts its cooldown. */
export type PayCost = (unit: Unit, skill: SkillSlotState) => void;

export type SkillReadyCode = 'E_NOT_LEARNED' | 'E_COOLDOWN' | 'E_NO_RESOURCE' | 'E_STATE' | 'OK';

// ---------------------------------------------------------------- channels

export type ChannelKind = 'recall' | 'teleport' | 'ability';

/** "cc": by crowd control or a revive; "cancel": by the unit itself. */
export type ChannelInterruptReason = 'cc' | 'damage' | 'move' | 'cancel' | 'dead';

/** A unit's current channel (`Unit.channelState`). */
export interface ChannelState {
  kind: ChannelKind;
  startTime: number;
  endTime: number;
  interruptibleByMove?: boolean;
  interruptibleBySilence?: boolean;
  interruptibleByDamage?: boolean;
  onComplete?: () => void;
  onInterrupt?: (reason: ChannelInterruptReason) => void;
}

// ---------------------------------------------------------------- motions

/** Terrain that a motion can cross: none, thin walls only, or all static walls and structures. */
export type TerrainPass = 'none' | 'thin' | 'all';

/** What happens to a running dash when the unit uses Flash. */
export type DashFlash = 'terminate' | 'forbid' | 'continue';

/** Receives a new point that it may keep. */
export type PointHook = (point: Vec2) => void;

export interface DashSpec {
  sourceSkillId?: string;
  targetX: number;
  targetY: number;
  /** The dash follows this unit. */
  targetUnitId?: number | undefined;
  speed: number;
  /** The dash stops this far before its destination; 10 by default. */
  stopDist?: number;
  /** Half width of the path in which units count as hit; the unit's radius by default. */
  corridorHalfWidth?: number;
  ignoresTerrain?: TerrainPass;
  ignoresUnitCollision?: boolean;
  unstoppable?: boolean;
  dashFlash?: DashFlash;
  /** Called once for each enemy in the path. */
  onPathHit?: ((unit: Unit) => void) | undefined;
  /** The dash ended at its destination, at a wall or because of Flash. */
  onArrive?: PointHook | undefined;
  /** The dash lost its target or was stopped by crowd control. */
  onInterrupted?: PointHook | undefined;
  /** A wall stopped the dash; called before `onArrive`. */
  onWallCollide?: PointHook | undefined;
}

/** A unit's current dash (`Unit.activeDash`). */
export interface DashMotion {
  id: number;
  sourceSkillId: string | undefined;
  startX: number;
  startY: number;
  targetX: number;
  targetY: number;
  targetUnitId: number | undefined;
  speed: number;
  stopDist: number;
  corridorHalfWidth: number;
  ignoresTerrain: TerrainPass;
  ignoresUnitCollision: boolean;
  unstoppable: boolean;
  dashFlash: DashFlash;
  /** Units for which `onPathHit` was already called. */
  hitSet: Set<number>;
  onPathHit: ((unit: Unit) => void) | undefined;
  onArrive: PointHook | undefined;
  onInterrupted: PointHook | undefined;
  onWallCollide: PointHook | undefined;
  /** For "thin" dashes: whether the wall ahead may be crossed; undefined until checked. */
  thinWallCrossAllowed: boolean | undefined;
  /** For "all" dashes: whether the landing point has been checked. */
  landingResolved: boolean;
}

export type DisplaceMode = 'knockup' | 'knockback' | 'pull';

export interface DisplaceSpec {
  mode: DisplaceMode;
  /** Duration of the crowd control; calculated from distance and speed by default. */
  durationSec?: number;
  distance?: number;
  speed?: number;
  dirX?: number;
  dirY?: number;
  sourceId?: number | undefined;
  /** Whether a spell shield can block it. */
  fromEnemyAbility?: boolean;
  ignoresTerrain?: TerrainPass;
  /** If positive, `onUnitCollide` is called for units on the way. */
  collideRadius?: number;
  onWallCollide?: PointHook | undefined;
  onUnitCollide?: ((unit: Unit) => void) | undefined;
  onComplete?: PointHook | undefined;
}

/** A unit's current displacement (`Unit.activeDisplace`). */
export interface DisplaceMotion {
  id: number;
  sourceId: number | undefined;
  mode: DisplaceMode;
  dirX: number;
  dirY: number;
  speed: number;
  remainingDist: number;
  ignoresTerrain: TerrainPass;
  collideRadius: number;
  /** Units already reported; contains the displaced unit from the start. */
  hitSet: Set<number>;
  onWallCollide: PointHook | undefined;
  onUnitCollide: ((unit: Unit) => void) | undefined;
  onComplete: PointHook | undefined;
}

export interface BlinkResult {
  ok: boolean;
  landedPos: Vec2;
}

// ---------------------------------------------------------------- missiles

/** "line" missiles fly straight, "boomerang" ones return to their owner. */
export type MissileKind = 'line' | 'homing' | 'boomerang';

/** "all" means every unit except the owner; "ally" includes the owner. */
export type TargetFilter = 'enemy' | 'enemyHero' | 'ally' | 'all';

export interface MissileSpec {
  ownerId: number;
  /** Target filters and barriers use this team, not the owner's. */
  team: Team;
  /** Identifies the missile; clients choose its appearance by it. */
  key: string;
  kind: MissileKind;
  x: number;
  y: number;
  /** Any length; defaults to the direction of the target, or the one in which the owner faces. */
  dirX?: number;
  dirY?: number;
  targetId?: number | undefined;
  speed: number;
  /** 0 or less means unlimited for homing missiles. */
  maxDist: number;
  radius: number;
  pierce?: boolean;
  /** Whether enemy barriers stop it; true by default. */
  blockable?: boolean;
  targetFilter?: TargetFilter;
  canDamageStructures?: boolean;
  attackInstance?: AttackInstance | undefined;
  isTurretShot?: boolean;
  onHit?: ((unit: Unit, missile: Missile) => void) | undefined;
  onExpire?: ((missile: Missile) => void) | undefined;
  onBlocked?: ((missile: Missile) => void) | undefined;
}

/** A missile in flight. */
export interface Missile {
  id: number;
  ownerId: number;
  team: Team;
  key: string;
  kind: MissileKind;
  x: number;
  y: number;
  vx: number;
  vy: number;
  dirX: number;
  dirY: number;
  targetId: number | undefined;
  speed: number;
  maxDist: number;
  /** Distance flown so far, not counting the way back. */
  traveled: number;
  radius: number;
  pierce: boolean;
  blockable: boolean;
  targetFilter: TargetFilter;
  canDamageStructures: boolean;
  /** Whether a boomerang is on its way back. */
  returning: boolean;
  /** Set to false to remove the missile without an event. */
  alive: boolean;
  /** Units already hit or pierced. */
  hitSet: Set<number>;
  revealedToBlue: boolean;
  revealedToRed: boolean;
  attackInstance: AttackInstance | undefined;
  isTurretShot: boolean | undefined;
  onHit: ((unit: Unit, missile: Missile) => void) | undefined;
  onExpire: ((missile: Missile) => void) | undefined;
  onBlocked: ((missile: Missile) => void) | undefined;
}

/** A line segment that stops missiles of other teams but not units. */
export interface LineBarrier {
  id: number;
  ownerId: number;
  team: Team;
  ax: number;
  ay: number;
  bx: number;
  by: number;
  expireAt: number;
}

// ---------------------------------------------------------------- areas

/** The position is the tip of a cone, and the middle of a rectangle's near edge. */
export type AreaShape = 'circle' | 'ring' | 'cone' | 'rect';

export interface AreaSpec {
  ownerId: number;
  team: Team;
  /**
   * Identifies the area. Clients choose its appearance by it. Only if it ends in "_r" or "_r_zone", as for an
   * ultimate, bots leave the area while it burns.
   */
  key: string;
  shape: AreaShape;
  x: number;
  y: number;
  dirX?: number;
  dirY?: number;
  radius: number;
  innerRadius?: number;
  /** Length of a rectangle; the radius by default. */
  length?: number;
  /** Half width of a rectangle; the radius by default. */
  halfWidth?: number;
  /** Full angle of a cone; a right angle by default. */
  coneAngleRad?: number;
  delaySec?: number;
  /** Duration, not counting the delay before it starts. */
  durationSec: number;
  /** Interval of `onTick`. */
  tickIntervalSec: number;
  followOwner?: boolean;
  targetFilter?: TargetFilter;
  canDamageStructures?: boolean;
  /** The list is only valid during the call. */
  onTick?: ((units: readonly Unit[], area: AreaEffect) => void) | undefined;
  onEnter?: ((unit: Unit, area: AreaEffect) => void) | undefined;
  onExit?: ((unit: Unit, area: AreaEffect) => void) | undefined;
  onExpire?: ((area: AreaEffect) => void) | undefined;
}

/** Key of a health relic's area; followed by the relic's id. */
export const RELIC_PULSE_KEY = 'aram_relic_pulse';

/** An active area on the ground. */
export interface AreaEffect {
  id: number;
  ownerId: number;
  team: Team;
  key: string;
  shape: AreaShape;
  x: number;
  y: number;
  dirX: number;
  dirY: number;
  radius: number;
  innerRadius: number;
  length: number;
  halfWidth: number;
  cosHalfAngle: number;
  startAt: number;
  expireAt: number;
  tickInterval: number;
  nextTickAt: number;
  followOwner: boolean;
  targetFilter: TargetFilter;
  canDamageStructures: boolean;
  /** Ids of the units inside, in the order in which they entered. */
  insideSet: Set<number>;
  alive: boolean;
  onTick: ((units: readonly Unit[], area: AreaEffect) => void) | undefined;
  onEnter: ((unit: Unit, area: AreaEffect) => void) | undefined;
  onExit: ((unit: Unit, area: AreaEffect) => void) | undefined;
  onExpire: ((area: AreaEffect) => void) | undefined;
  /** If set, the area ends with this cast of its owner. */
  windup: CastState | undefined;
}

// ---------------------------------------------------------------- ring walls

/** The units blocked by a ring wall. */
export type BlockedTeam = PlayTeam | 'all';

export interface TerrainRingWallSpec {
  cx: number;
  cy: number;
  /** Inner radius of the wall. */
  innerR: number;
  thickness: number;
  blockedTeam: BlockedTeam;
  ownerId: number;
  team: Team;
  key: string;
  durationSec: number;
  /** Distance from the centre to which units caught inside the wall are moved. */
  ejectInwardRadius?: number;
}

/** A temporary ring-shaped wall that traps units inside. */
export interface TerrainRingWall {
  id: number;
  navObstacleId: number;
  ownerId: number;
  team: Team;
  blockedTeam: BlockedTeam;
  key: string;
  cx: number;
  cy: number;
  innerR: number;
  thickness: number;
  expireAt: number;
}

// ---------------------------------------------------------------- the world's primitives

/** All active motions, missiles, areas and walls of one world; implemented by `SkillPrimitives`. */
export interface PrimitiveRecords {
  readonly missiles: Missile[];
  readonly areas: AreaEffect[];
  readonly barriers: LineBarrier[];
  readonly terrainWalls: TerrainRingWall[];
  // Temporary list for the functions that advance them; has no meaning between calls.
  readonly queryScratch: Unit[];
  readonly areaMatchedScratch: Unit[];
  readonly areaCurrentIdsScratch: Set<number>;
  /** The world's counters for new ids. */
  readonly ids: WorldIds;
}

/** Healing and shielding skills with at least this range reach allies anywhere on the map. */
export const GLOBAL_RANGE = 10_000;
