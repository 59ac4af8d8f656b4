import type { AttackInstance } from '#core/model/auto-attacks';
import type { PlayTeam, SkillKey, Team, Vec2, WorldIds } from '#core/model/basics';
import type { GroundPointPolicy, SkillDefinition } from '#core/model/hero-definition';
import type { SkillSlotState, Unit } from '#core/model/unit';

// Records of the skill primitives: casts, channels, motions, missiles, areas and ring walls.
// Times are seconds of match time, distances map units, angles radians.

// ---------------------------------------------------------------- casts

/** What a cast is aimed at; every field may be left out. */
export interface CastTarget {
  targetId?: number | undefined;
  targetPos?: Vec2 | undefined;
  targetPos2?: Vec2 | undefined;
  angle?: number | undefined;
}

export type CastPhase = 'windup' | 'recovery';

/** The running cast of a unit (`Unit.castState`); null while it casts nothing. */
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
  /** End of the current phase as clients show it. */
  endTime: number;
  recoveryEndTime: number;
  /** From here on a move or attack order may end the recovery; infinite when it never may. */
  moveCancelableAt: number;
  /** Casts of these slots may cut the recovery short. */
  skillCancelableBy?: readonly SkillKey[] | undefined;
  targetId?: number | undefined;
  targetPos?: Vec2 | undefined;
  targetPos2?: Vec2 | undefined;
  angle: number;
  /** A flash leaves this windup in place. */
  flashBufferable: boolean;
  groundPointPolicy: GroundPointPolicy;
  cancelable: boolean;
}

/** Takes the cost of a committed skill and starts its cooldown. */
export type PayCost = (unit: Unit, skill: SkillSlotState) => void;

export type SkillReadyCode = 'E_NOT_LEARNED' | 'E_COOLDOWN' | 'E_NO_RESOURCE' | 'E_STATE' | 'OK';

// ---------------------------------------------------------------- channels

export type ChannelKind = 'recall' | 'teleport' | 'ability';

/** "cc": crowd control or a revive; "cancel": given up by the unit's own doing. */
export type ChannelInterruptReason = 'cc' | 'damage' | 'move' | 'cancel' | 'dead';

/** The running channel of a unit (`Unit.channelState`). */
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

/** Which terrain a motion passes: none, thin walls only, or every static wall and structure. */
export type TerrainPass = 'none' | 'thin' | 'all';

/** What a flash does to a running dash. */
export type DashFlash = 'terminate' | 'forbid' | 'continue';

/** Receives a fresh point that the hook may keep. */
export type PointHook = (point: Vec2) => void;

export interface DashSpec {
  sourceSkillId?: string;
  targetX: number;
  targetY: number;
  /** The dash chases this unit; its destination follows the unit every tick. */
  targetUnitId?: number | undefined;
  speed: number;
  /** The dash ends this far short of its destination; 10 when absent. */
  stopDist?: number;
  /** Half width of the corridor for `onPathHit`; the unit's radius when absent. */
  corridorHalfWidth?: number;
  ignoresTerrain?: TerrainPass;
  ignoresUnitCollision?: boolean;
  unstoppable?: boolean;
  dashFlash?: DashFlash;
  /** Called once for every enemy unit crossed. */
  onPathHit?: ((unit: Unit) => void) | undefined;
  /** The dash ended at its destination, at a wall, or by a terminating flash. */
  onArrive?: PointHook | undefined;
  /** The dash lost its target unit or was broken by crowd control. */
  onInterrupted?: PointHook | undefined;
  /** A wall stopped the dash; `onArrive` follows. */
  onWallCollide?: PointHook | undefined;
}

/** The running dash of a unit (`Unit.activeDash`). */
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
  /** Units already reported to `onPathHit`. */
  hitSet: Set<number>;
  onPathHit: ((unit: Unit) => void) | undefined;
  onArrive: PointHook | undefined;
  onInterrupted: PointHook | undefined;
  onWallCollide: PointHook | undefined;
  /** "thin" dashes only: whether the wall ahead may be crossed; undefined until resolved. */
  thinWallCrossAllowed: boolean | undefined;
  /** "all" dashes only: whether the landing point has been settled. */
  landingResolved: boolean;
}

export type DisplaceMode = 'knockup' | 'knockback' | 'pull';

export interface DisplaceSpec {
  mode: DisplaceMode;
  /** Length of the crowd control; derived from distance and speed when absent. */
  durationSec?: number;
  distance?: number;
  speed?: number;
  dirX?: number;
  dirY?: number;
  sourceId?: number | undefined;
  /** A spell shield answers to it. */
  fromEnemyAbility?: boolean;
  ignoresTerrain?: TerrainPass;
  /** Above 0 together with `onUnitCollide`, units met on the way are reported. */
  collideRadius?: number;
  onWallCollide?: PointHook | undefined;
  onUnitCollide?: ((unit: Unit) => void) | undefined;
  onComplete?: PointHook | undefined;
}

/** The running displacement of a unit (`Unit.activeDisplace`). */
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
  /** Units already reported; holds the displaced unit itself from the start. */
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

/** A "line" missile flies straight, a "boomerang" returns to its owner. */
export type MissileKind = 'line' | 'homing' | 'boomerang';

/** "all" takes every unit but the owner; "ally" includes the owner. */
export type TargetFilter = 'enemy' | 'enemyHero' | 'ally' | 'all';

export interface MissileSpec {
  ownerId: number;
  /** Filters and barriers go by this team, not by the owner's. */
  team: Team;
  /** What the missile is; clients pick its look from it. */
  key: string;
  kind: MissileKind;
  x: number;
  y: number;
  /** Need not be normalised; derived from the target or the owner's facing when absent. */
  dirX?: number;
  dirY?: number;
  targetId?: number | undefined;
  speed: number;
  /** For a homing missile 0 or less means unlimited. */
  maxDist: number;
  radius: number;
  pierce?: boolean;
  /** Enemy line barriers stop it; true when absent. */
  blockable?: boolean;
  targetFilter?: TargetFilter;
  canDamageStructures?: boolean;
  attackInstance?: AttackInstance | undefined;
  isTurretShot?: boolean;
  onHit?: ((unit: Unit, missile: Missile) => void) | undefined;
  onExpire?: ((missile: Missile) => void) | undefined;
  onBlocked?: ((missile: Missile) => void) | undefined;
}

/** One projectile in flight. */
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
  /** Path length flown outwards. */
  traveled: number;
  radius: number;
  pierce: boolean;
  blockable: boolean;
  targetFilter: TargetFilter;
  canDamageStructures: boolean;
  /** A boomerang on its way back. */
  returning: boolean;
  /** Anyone may clear it to take the missile away without an event. */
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

/** A segment that stops the blockable missiles of other teams; units pass it. */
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

/** A cone has its apex at the area's point, a rect the middle of its near edge. */
export type AreaShape = 'circle' | 'ring' | 'cone' | 'rect';

export interface AreaSpec {
  ownerId: number;
  team: Team;
  /** What the area is; clients pick its look from it. */
  key: string;
  shape: AreaShape;
  x: number;
  y: number;
  dirX?: number;
  dirY?: number;
  radius: number;
  innerRadius?: number;
  /** Length of a rect along its axis; the radius when absent. */
  length?: number;
  /** Half width of a rect; the radius when absent. */
  halfWidth?: number;
  /** Full opening angle of a cone; a right angle when absent. */
  coneAngleRad?: number;
  delaySec?: number;
  /** Life after the start. */
  durationSec: number;
  /** Beat of `onTick`. */
  tickIntervalSec: number;
  followOwner?: boolean;
  targetFilter?: TargetFilter;
  canDamageStructures?: boolean;
  /** The list is valid during the call only. */
  onTick?: ((units: readonly Unit[], area: AreaEffect) => void) | undefined;
  onEnter?: ((unit: Unit, area: AreaEffect) => void) | undefined;
  onExit?: ((unit: Unit, area: AreaEffect) => void) | undefined;
  onExpire?: ((area: AreaEffect) => void) | undefined;
}

/** One live area on the ground. */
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
  /** Set by the spawner: the area lives only while this is its owner's current cast. */
  windup: CastState | undefined;
}

// ---------------------------------------------------------------- ring walls

/** Whom a ring wall stops. */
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
  /** Distance from the centre at which units caught in the wall are put down. */
  ejectInwardRadius?: number;
}

/** A temporary ring of wall that pens in the units caught in it. */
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

/** What the skill primitives of one world hold; `SkillPrimitives` is the object that has it. */
export interface PrimitiveRecords {
  readonly missiles: Missile[];
  readonly areas: AreaEffect[];
  readonly barriers: LineBarrier[];
  readonly terrainWalls: TerrainRingWall[];
  // Scratch of the stepping operations; it means nothing between calls.
  readonly queryScratch: Unit[];
  readonly areaMatchedScratch: Unit[];
  readonly areaCurrentIdsScratch: Set<number>;
  /** The world's counters, from which every record takes its id. */
  readonly ids: WorldIds;
}
