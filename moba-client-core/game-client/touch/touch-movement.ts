import type { GameClient } from '#client/game-client/game-client';
import { spellInSlot } from '#client/touch-hud/targeting/spell-control-specs';
import { clamp, distanceBetween } from '#core/kernel/geometry';
import { MAP_EXTENT } from '#core/map/layout-geometry';
import type { Vec2 } from '#core/model/basics';
import { LostRecall } from '#shared/input/lost-recall';
import { AttackUnitFlags, MoveFlags, type WireOrder } from '#shared/wire/command-record';
import { AnimState, CastTargetKind, WireCommandType } from '#shared/wire/wire-enums';

/** The joystick repeatedly sends the hero to a point at this distance. */
const LEAD = 800;
const INTERVAL_MS = { turning: 33, straight: 60 };
/** Cosine of the angle between the last direction and the new one. */
const STRAIGHT = 0.96;
const AFTER_COMBAT_ORDER_MS = 200;

const { Attack1, Attack2, Cast1, Cast2, Channel, Run } = AnimState;
const ACTING: ReadonlySet<AnimState> = new Set([Attack1, Attack2, Cast1, Cast2, Channel]);
const { Move, AttackUnit, AttackMove, Stop, Hold, Recall, Cast } = WireCommandType;

/**
 * Sends the joystick's continuous move orders, and the stop when it is released. Times are those of the
 * platform's clock.
 */
export class TouchMovement {
  /** Until then, the hero stays turned toward the target of its cast while it moves. */
  castFacingHoldUntilMs = 0;
  private lastSentDirection: Vec2 | null = null;
  private lastSentMs = -Infinity;
  /**
   * Whether the match still moves the hero in the last joystick direction, which it does until another
   * order.
   */
  private isSteered = false;
  private readonly lostRecall = new LostRecall();

  constructor(private readonly client: GameClient) {}

  /** The direction of the joystick, if it is deflected by at least this much. */
  heldDirection(leastMagnitude: number): Vec2 | undefined {
    const { dirX, dirY, magnitude } = this.client.mobileHud.getJoystickState();
    return magnitude > leastMagnitude ? { x: dirX, y: dirY } : undefined;
  }

  step(nowMs: number): void {
    const { dirX, dirY } = this.client.mobileHud.getJoystickState();
    if (dirX !== 0 || dirY !== 0) this.sendAnalogMove(dirX, dirY, nowMs);
    // The stop has waited for the end of a blow.
    else if (this.isSteered && this.client.getLocalHeroRenderState()?.animState === Run) this.stop(nowMs);
  }

  sendAnalogMove(dirX: number, dirY: number, nowMs: number): void {
    const length = Math.hypot(dirX, dirY);
    if (length < 0.01) return;
    const last = this.lastSentDirection;
    const { attacks, blow } = this.client.touch;
    const sameness = last ? (dirX * last.x + dirY * last.y) / length : -1;
    if (last) attacks.turn({ from: last, to: { x: dirX, y: dirY } });
    const intervalMs = sameness < STRAIGHT ? INTERVAL_MS.turning : INTERVAL_MS.straight;
    if (blow.isAwaited(nowMs) || nowMs - this.lastSentMs < intervalMs) return;
    const { session, units } = this.client;
    const hero = this.client.getLocalHeroRenderState();
    // Otherwise every move order of a dead hero would be refused with a message.
    if (!hero || this.client.isLocalHeroDead()) return;
    if (nowMs >= this.castFacingHoldUntilMs) units.clearLocalFacingOverride(hero.id);
    if (!last) this.client.camera.endGlance();
    const direction = { x: dirX / length, y: dirY / length };
    this.lastSentDirection = direction;
    this.lastSentMs = nowMs;
    this.isSteered = true;
    const x = clamp(hero.x + direction.x * LEAD, 1, MAP_EXTENT - 1);
    const y = clamp(hero.y + direction.y * LEAD, 1, MAP_EXTENT - 1);
    session.sendCommand({ type: Move, x, y, flags: MoveFlags.ANALOG });
  }

  /**
   * Stopping immediately would cancel an attack or cast, so it waits for their end, and is dropped if they
   * have already ended the movement.
   */
  stop(nowMs: number): void {
    this.lastSentDirection = null;
    const recalls = this.lostRecall.isMeant(nowMs);
    if (!recalls && this.isBusy(nowMs)) return;
    this.isSteered = false;
    this.client.touch.blow.forget();
    this.castFacingHoldUntilMs = 0;
    if (this.client.getLocalHeroRenderState()?.alive)
      this.client.sendCommand({ type: recalls ? Recall : Stop });
  }

  /** For a page that draws no more pictures: a stop that waits for the end of a blow is sent now, or never. */
  stopUnseen(): void {
    if (this.isSteered) this.client.sendCommand({ type: Stop });
  }

  noteOrder(order: WireOrder): void {
    if (this.leadsElsewhere(order)) this.isSteered = false;
    this.lostRecall.note(order.type === Recall, this.lastSentDirection !== null, this.client.platform.now());
  }

  /**
   * Whether the hero will not continue in its direction after this order. Attacks that do not follow the
   * target, and casts within range, let it walk on.
   */
  private leadsElsewhere(order: WireOrder): boolean {
    switch (order.type) {
      case Move:
      case AttackMove:
      case Stop:
      case Hold:
      case Recall:
        return true;
      case AttackUnit:
        return (order.flags & AttackUnitFlags.NO_CHASE) === 0;
      case Cast:
        return (
          order.target.kind === CastTargetKind.Unit && this.isOutOfReach(order.slot, order.target.targetId)
        );
      default:
        return false;
    }
  }

  /** In this case the match first moves the hero toward the target. */
  private isOutOfReach(slot: number, targetId: number): boolean {
    const { latestUnitById, mobileHud, session } = this.client;
    const hero = this.client.getLocalHeroRenderState();
    const target = latestUnitById.get(targetId);
    const spell = spellInSlot(mobileHud.localSpells, slot);
    const range = spell ? spell.range : session.getSelfHeroHudDetail()?.skillRanges[slot];
    return !!hero && !!target && range !== undefined && distanceBetween(hero, target) > range + target.radius;
  }

  private isBusy(nowMs: number): boolean {
    const { commands, prediction, touch } = this.client;
    const { lastCombatOrderAtMs } = commands;
    if (nowMs - lastCombatOrderAtMs <= AFTER_COMBAT_ORDER_MS || touch.blow.isAwaited(nowMs)) return true;
    if (touch.attacks.heldMode) return true;
    const hero = this.client.getLocalHeroRenderState();
    if (!hero || lastCombatOrderAtMs <= this.lastSentMs) return false;
    return ACTING.has(hero.animState) || hero.castRemainSec > 0 || prediction.isActionLive(nowMs);
  }
}
