import { formIdOf } from '#battle/client/hero-skills';
import { getUnitSpellIds } from '#battle/client/hero-spells';
import { type Course, HeroWalk, type Hunt, STANDING } from '#battle/client/hero-walk';
import { PredictionGround } from '#battle/client/prediction-ground';
import { type PredictionScene, PredictionTargets } from '#battle/client/prediction-targets';
import { getItemDef } from '#core/catalogs/item-catalog';
import { distSq } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import { skillOfForm } from '#core/model/hero-definition';
import { FIRST_ITEM_SLOT, FIRST_SPELL_SLOT } from '#core/model/unit-command';
import {
  CHASE_REPLAN_DIST,
  findPathIntoReach,
  findPathTo,
  NEAREST_APPROACH,
  REACH_MARGIN,
} from '#core/navigation/path-follower';
import { ORDER_TRAVEL_SEC } from '#shared/input/early-taps';
import {
  AttackMoveFlags,
  AttackUnitFlags,
  MoveFlags,
  type WireCommand,
  type WireCommandOf,
} from '#shared/wire/command-record';
import { wireIndexToItemId } from '#shared/wire/id-tables';
import { WireCommandType } from '#shared/wire/wire-enums';

const MAX_PENDING_ORDERS = 120;
const NO_DIRECTION = 0.001;

/** An order not yet confirmed by the match, and its predicted effect. */
export interface PendingOrder {
  seq: number;
  sentAtMs: number;
  /** Absent if the hero's movement does not change. */
  course: Course | undefined;
  /** How long the hero stands still first. */
  holdMs: number;
}

type OrderEffect = Partial<Pick<PendingOrder, 'course' | 'holdMs'>>;

const STAND: OrderEffect = { course: STANDING };
const NOTHING: OrderEffect = {};

/**
 * Predicts the local hero of an online match as it will be when the player's latest orders have arrived at
 * the server. Orders take effect immediately; `HeroReconciliation` corrects the prediction with each frame.
 */
export class HeroPrediction {
  readonly ground = new PredictionGround();
  readonly targets: PredictionTargets;
  readonly walk: HeroWalk;
  readonly orders: PendingOrder[] = [];
  initialized = false;
  /** From the last step, in map units per second. */
  vx = 0;
  vy = 0;

  private readonly scene: PredictionScene;

  constructor(scene: PredictionScene) {
    this.scene = scene;
    this.targets = new PredictionTargets(scene);
    this.walk = new HeroWalk(this.ground, (hunt, x, y) => this.haltForEnemy(hunt, x, y));
  }

  reset(): void {
    this.initialized = false;
    this.orders.length = 0;
    this.walk.follow(STANDING);
    this.walk.hold(0);
    this.vx = 0;
    this.vy = 0;
  }

  // ---------------------------------------------------------------- orders

  /** Orders given while others still load are only obeyed when the match begins. */
  predictOrder(command: WireCommand): void {
    if (!this.initialized || this.scene.matchTimeSec === 0) return;
    const { course, holdMs = 0 } = this.effectOf(command);
    const order = { seq: command.seq, sentAtMs: this.walk.timeMs, course, holdMs };
    this.orders.push(order);
    if (this.orders.length > MAX_PENDING_ORDERS) this.orders.shift();
    this.begin(order);
  }

  /** Applies the order at the hero's current position and time. */
  begin({ course, holdMs }: PendingOrder): void {
    const { walk } = this;
    if (course) {
      walk.follow(course);
      if (walk.isHeldLoosely) walk.hold(0);
    }
    if (holdMs > 0) walk.hold(Math.max(walk.heldUntilMs, walk.timeMs + holdMs));
  }

  /** The match refused the order. */
  forgetOrder(seq: number): void {
    const index = this.orders.findLastIndex((order) => order.seq === (seq & 65535));
    if (index >= 0) this.orders.splice(index, 1);
  }

  private effectOf(command: WireCommand): OrderEffect {
    switch (command.type) {
      case WireCommandType.Move:
        return this.moveEffect(command);
      case WireCommandType.AttackMove: {
        if ((command.flags & AttackMoveFlags.QUEUE) !== 0 && this.isUnderway) return NOTHING;
        const hunt = { championsOnly: (command.flags & AttackMoveFlags.CHAMPIONS_ONLY) !== 0 };
        return { course: { ...this.wayTo(command.x, command.y), hunt } };
      }
      case WireCommandType.AttackUnit:
        return this.attackEffect(command);
      case WireCommandType.Stop:
      case WireCommandType.Hold:
      case WireCommandType.Recall:
        return STAND;
      case WireCommandType.Cast:
        return this.castEffect(command);
      default:
        return NOTHING;
    }
  }

  /** Whether a queued order has to wait. A chase is replaced instead, as in the match. */
  private get isUnderway(): boolean {
    const { waypoints, course } = this.walk;
    return waypoints.length > 0 && course.hunt?.targetId === undefined;
  }

  private moveEffect({ x, y, flags }: WireCommandOf<typeof WireCommandType.Move>): OrderEffect {
    const { walk } = this;
    if ((flags & MoveFlags.QUEUE) !== 0 && this.isUnderway) return NOTHING;
    if ((flags & MoveFlags.ANALOG) === 0) return { course: this.wayTo(x, y) };
    const dx = x - walk.x;
    const dy = y - walk.y;
    const length = Math.sqrt(dx * dx + dy * dy);
    return length > NO_DIRECTION
      ? { course: { ...STANDING, stick: { x: dx / length, y: dy / length } } }
      : STAND;
  }

  /** The path that the match will choose. */
  private wayTo(x: number, y: number): Course {
    const { walk } = this;
    const { course, waypoints } = walk;
    const route = findPathTo(walk, { x, y }, this.ground);
    if (route === waypoints) return course.hunt ? { ...course, hunt: null } : course;
    return { route, from: { x: walk.x, y: walk.y }, stick: null, hunt: null };
  }

  private attackEffect({ targetId, flags }: WireCommandOf<typeof WireCommandType.AttackUnit>): OrderEffect {
    const target = this.targets.resolve(targetId);
    if (!target) return STAND;
    if ((flags & AttackUnitFlags.NO_CHASE) !== 0) {
      return this.isInAttackReach(target) ? { course: { ...STANDING, hunt: { targetId } } } : STAND;
    }
    return { course: this.chase(targetId, target, this.attackReach(target.r) - REACH_MARGIN) };
  }

  /** The path into range of a unit; empty if already in range. */
  private chase(targetId: number, target: Readonly<Vec2>, reach: number): Course {
    const { walk, ground } = this;
    const from = { x: walk.x, y: walk.y };
    const anchor = { x: target.x, y: target.y };
    const route = ground.navGrid
      ? findPathIntoReach(ground.navGrid, from, anchor, Math.max(NEAREST_APPROACH, reach), ground.team)
      : [anchor];
    return { route, from, stick: null, hunt: { targetId, anchor } };
  }

  // ---------------------------------------------------------------- casts

  private castEffect({ slot }: WireCommandOf<typeof WireCommandType.Cast>): OrderEffect {
    if (slot >= FIRST_ITEM_SLOT) return this.itemEffect(slot - FIRST_ITEM_SLOT);
    if (slot < FIRST_SPELL_SLOT) return this.skillEffect(slot);
    const { localHeroId, roster } = this.scene;
    const spellId = getUnitSpellIds(roster.get(localHeroId))[slot - FIRST_SPELL_SLOT];
    return spellId === 's_tp' || spellId === 's_flash' ? STAND : NOTHING;
  }

  /**
   * Only instant skills without a target let the hero keep walking. After all others, the frames determine
   * its movement.
   */
  private skillEffect(slot: number): OrderEffect {
    const { localHeroId, roster, decodeState } = this.scene;
    const hero = decodeState.entities.get(localHeroId);
    const rank = hero?.selfDetail?.skillLevels[slot] ?? 1;
    const cooldownDeci = hero?.selfDetail?.cooldownsDeci[slot] ?? 0;
    if (rank === 0 || cooldownDeci > 10 * ORDER_TRAVEL_SEC) return NOTHING;
    const def = roster.get(localHeroId)?.def;
    const skill = skillOfForm(def, formIdOf(def, hero?.subType ?? 0), slot);
    if (!skill) return STAND;

    const { castTime, targetType, isMobility, recovery = 0, moveCancelableAfter = recovery } = skill;
    if (castTime === 0 && !isMobility && (targetType === 'self' || targetType === 'none')) return NOTHING;
    return { course: STANDING, holdMs: (castTime + Math.min(recovery, moveCancelableAfter)) * 1000 };
  }

  private itemEffect(inventorySlot: number): OrderEffect {
    const { localHeroId, decodeState } = this.scene;
    const itemId = wireIndexToItemId(decodeState.entities.get(localHeroId)?.items[inventorySlot] ?? 0);
    return itemId && getItemDef(itemId)?.active?.id === 'act_stasis' ? STAND : NOTHING;
  }

  // ---------------------------------------------------------------- walking

  step(nowMs: number, dtSec: number): void {
    const { walk } = this;
    if (!this.initialized) return;
    this.renewChase();
    const { x, y } = walk;
    walk.timeMs = nowMs - dtSec * 1000;
    walk.walkUntil(nowMs);
    const hasTime = dtSec > 0.0001;
    this.vx = hasTime ? (walk.x - x) / dtSec : 0;
    this.vy = hasTime ? (walk.y - y) / dtSec : 0;
  }

  /** The match follows a target out of sight to where it was last seen, and further if it sees it again by then. */
  private renewChase(): void {
    const { course, isGoing } = this.walk;
    const { targetId, anchor, isLost } = course.hunt ?? NO_HUNT;
    if (!targetId || !anchor || (isLost && !isGoing)) return;
    const target = this.targets.resolve(targetId);
    const isAsBefore = target
      ? !isLost && distSq(target.x, target.y, anchor.x, anchor.y) <= CHASE_REPLAN_DIST * CHASE_REPLAN_DIST
      : isLost || this.scene.decodeState.entities.has(targetId);
    if (isAsBefore) return;
    // The pending order and the current movement share this record, so both are updated.
    Object.assign(
      course,
      target
        ? this.chase(targetId, target, this.attackReach(target.r) - REACH_MARGIN)
        : { ...this.wayTo(anchor.x, anchor.y), hunt: { targetId, anchor, isLost: true } },
    );
    this.walk.follow(course);
  }

  /** The same movement with a new path starting at the given point. */
  replanned(course: Course, x: number, y: number): Course {
    const { navGrid, team } = this.ground;
    const goal = course.route.at(-1);
    const route = goal && navGrid?.findPath(x, y, goal.x, goal.y, team);
    return route && route.length > 0 ? { ...course, route, from: { x, y } } : course;
  }

  private haltForEnemy(
    { targetId, championsOnly, isLost }: Hunt,
    x: number,
    y: number,
  ): Readonly<Vec2> | null {
    if (isLost) return null;
    if (targetId === undefined) return this.targets.nearestInReach(x, y, championsOnly === true) ?? null;
    const target = this.targets.resolve(targetId);
    // The hero also walks up to a target that cannot be attacked for a moment.
    if (!target) return this.scene.decodeState.entities.get(targetId)?.alive ? null : this.walk;
    const reach = this.attackReach(target.r);
    return distSq(target.x, target.y, x, y) <= reach * reach ? target : null;
  }

  private isInAttackReach({ x, y, r }: { x: number; y: number; r: number }): boolean {
    const reach = this.attackReach(r);
    return distSq(x, y, this.walk.x, this.walk.y) <= reach * reach;
  }

  /** From centre to centre. */
  private attackReach(targetRadius: number): number {
    return this.targets.attackRange + this.targets.selfRadius + targetRadius;
  }
}

const NO_HUNT: Hunt = {};
