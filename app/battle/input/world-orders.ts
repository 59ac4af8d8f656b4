/*
 * Turns clicks, held buttons and pings into commands for the game client. A click looks up the
 * ground point and the unit below the pointer, then ends in a move, an attack or an attack-move.
 * While the button is held, a timer repeats the move, and it relies on the place and time that
 * every move records.
 */
import type { PcInputController } from '#app/battle/input/pc-input-controller';
import type { Vec2 } from '#core/model/basics';
import { AttackMoveFlags, MoveFlags } from '#shared/wire/command-record';
import { isPickup } from '#shared/wire/template-visuals';
import { WireCommandType } from '#shared/wire/wire-enums';

const REPEAT_MS = 50;
/** Minimum interval for repeating an order while the pointer does not move. */
const RESTING_REPEAT_MS = 240;
const RESTING_DISTANCE = 14;
const ACTIVITY_INTERVAL_MS = 1000;

/** Gives orders for clicks on the ground and on units. */
export class WorldOrders {
  /**
   * Far off the map, so that the first repeated order counts as a new place.
   */
  private lastMove = { x: -99_999, y: -99_999, atMs: 0 };
  private lastActivityMs = -Infinity;
  private repeatTimer: ReturnType<typeof setInterval> | undefined;

  constructor(private readonly input: PcInputController) {}

  move({ x, y }: Vec2, queue: boolean): void {
    this.lastMove = { x, y, atMs: this.input.now() };
    this.input.engine.sendCommand({ type: WireCommandType.Move, x, y, flags: queue ? MoveFlags.QUEUE : 0 });
  }

  attack(targetId: number): void {
    this.input.engine.sendCommand({ type: WireCommandType.AttackUnit, targetId, flags: 0 });
  }

  attackMove({ x, y }: Vec2, queue: boolean): void {
    const { championsOnly, settings, engine } = this.input;
    // Without `attackMoveOnCursor`, the flag asks for the target nearest to the hero instead of
    // the one nearest to the cursor.
    const flags =
      (championsOnly ? AttackMoveFlags.CHAMPIONS_ONLY : 0) |
      (queue ? AttackMoveFlags.QUEUE : 0) |
      (settings.attackMoveOnCursor ? 0 : AttackMoveFlags.NEAREST_TO_SELF);
    engine.sendCommand({ type: WireCommandType.AttackMove, x, y, flags });
  }

  /**
   * Attacks the unit below the pointer or moves there, also to a fruit or crystal that lies between enemies. Returns the
   * order that was given.
   */
  rightClick(shift: boolean): 'none' | 'attack' | 'move' {
    // Without a ground point no order is given, not even an attack on a unit below the pointer.
    const { input } = this;
    const point = input.pointer.groundPoint();
    if (!point) return 'none';
    if (shift && input.settings.shiftRightClickAttackMove) {
      this.attackMoveClick(false);
      return 'attack';
    }
    const hero = input.engine.getLocalHeroRenderState();
    const reach = input.engine.session.getSelfHeroHudDetail()?.attackRange;
    // The range is counted from the hero's centre, so his radius is added. If the hero or his
    // attack range is unknown, it stays undefined and no unit is marked down for being far away.
    const target = input.pickAtPointer({
      filter: 'enemy',
      preferredUnitId: input.hoveredUnit?.id,
      origin: hero,
      maxRange: hero && reach !== undefined ? reach + hero.radius : undefined,
      withPickups: true,
    });
    // A pickup competes with the enemies around it, and if it wins, the click becomes a move to
    // the clicked point.
    if (target && !isPickup(target)) {
      this.attack(target.id);
      return 'attack';
    }
    this.move(point, shift);
    return 'move';
  }

  attackMoveClick(queue: boolean): void {
    const { input } = this;
    // Otherwise the next repeated move would follow this order and override it.
    this.stopRepeat();
    const point = input.pointer.groundPoint();
    if (!point) return;
    const target = input.pickAtPointer({ filter: 'enemy', strictDirectBody: true });
    if (target) this.attack(target.id);
    else this.attackMove(point, queue);
  }

  /** Makes the hero follow the pointer while the button is held. */
  startRepeat(): void {
    // A second timer would replace the handle of the first, which could then no longer be stopped.
    this.stopRepeat();
    this.repeatTimer = setInterval(() => this.repeatMove(), REPEAT_MS);
  }

  /** Whether the hero follows the pointer. */
  get isRepeating(): boolean {
    return this.repeatTimer !== undefined;
  }

  stopRepeat(): void {
    clearInterval(this.repeatTimer);
    // `isRepeating` reads this field, so clearing the timer alone would not be enough.
    this.repeatTimer = undefined;
  }

  private repeatMove(): void {
    const { input, lastMove } = this;
    // These cases end the repeating until it is started again, whereas a missing ground point
    // below only skips one turn.
    if (!input.mouse.isRightHeld() || input.isUiBlockingWorld() || input.isFreeCamera()) {
      this.stopRepeat();
      return;
    }
    const sinceMs = input.now() - lastMove.atMs;
    const point = input.pointer.groundPoint();
    // Timers may fire slightly early.
    if (!point || sinceMs < REPEAT_MS - 1) return;
    // Compared with the last order and not with the last turn, so slow movements add up. A point
    // 10 units away waits until 240 ms have passed, one 14 units away is sent at the next turn.
    const isResting = Math.hypot(point.x - lastMove.x, point.y - lastMove.y) < RESTING_DISTANCE;
    if (!isResting || sinceMs >= RESTING_REPEAT_MS) this.move(point, false);
  }

  /** Reports to the match that the player is active. */
  noteActivity(): void {
    const now = this.input.now();
    // The first call passes because the last time starts at minus infinity. After that, at most
    // one report per second is sent, however often this is called.
    if (this.input.ui.isSpectate || now - this.lastActivityMs < ACTIVITY_INTERVAL_MS) return;
    this.lastActivityMs = now;
    this.input.engine.sendCommand({ type: WireCommandType.Activity });
  }

  ping(pingType: number, { x, y }: Vec2): void {
    const { engine, callbacks } = this.input;
    engine.sendCommand({ type: WireCommandType.Ping, pingType, flags: 0, x, y, targetId: 0 });
    // Runs right after sending, without waiting for an answer from the match.
    callbacks.onLocalPing?.(pingType, x, y);
  }
}
