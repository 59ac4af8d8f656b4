import type { GameClient } from '#client/game-client/game-client';
import { OrderFeedback } from '#client/game-client/orders/order-feedback';
import { OrderRefusals } from '#client/game-client/orders/order-refusals';
import { PendingShopCommands } from '#client/game-client/orders/pending-shop-commands';
import { isTargetable } from '#client/targeting/unit-order';
import { SKILL_KEYS } from '#core/model/basics';
import type { CmdAck, WireOrder } from '#shared/wire/command-record';
import { CmdRejectCode, WireCommandType } from '#shared/wire/wire-enums';

const { Move, Stop, Hold, AttackUnit, Cast, LevelUp } = WireCommandType;

/**
 * Orders are sent through this class, except emotes and the steps of the stick. It also receives refusals. The
 * player immediately sees that an order was given; its result follows with the next frames.
 */
export class CommandDispatch {
  readonly feedback: OrderFeedback;
  readonly pendingShop = new PendingShopCommands();
  readonly refusals: OrderRefusals;
  private isSending = false;
  private readonly earlyAcks: CmdAck[] = [];
  /** The numbers of attacks on units that could be attacked as far as the player saw. */
  private readonly fairAttacks = new Set<number>();
  /** The slot of each skill that was to be raised, by the order's number. */
  private readonly rankUps = new Map<number, number>();

  constructor(private readonly client: GameClient) {
    this.feedback = new OrderFeedback(client);
    this.refusals = new OrderRefusals(client);
  }

  /** Returns the order's sequence number. The first of a match is 0. */
  send(order: WireOrder): number {
    const { audio, platform, prediction, session } = this.client;
    const { type } = order;
    const nowMs = platform.now();
    audio.unlock();
    if (type === Move || type === Stop || type === Hold) prediction.withdrawAttack();
    this.client.touch.hands.note(order);
    this.feedback.show(order, nowMs);

    const before = session.getSelfHeroHudDetail();
    this.isSending = true;
    try {
      const seq = session.sendCommand(order);
      if (order.type === AttackUnit) prediction.tryPredictLocalAttackVisual(order.targetId, seq, nowMs);
      // After a reconnection, the numbers begin again.
      if (order.type === LevelUp) this.rankUps.set(seq, order.slot);
      else this.rankUps.delete(seq);
      if (this.isFairAttack(order)) this.fairAttacks.add(seq);
      else this.fairAttacks.delete(seq);
      if (order.type === Cast && order.slot < SKILL_KEYS.length) {
        prediction.tryPredictLocalSkillCastVisual(order, seq, nowMs);
      }
      if (this.pendingShop.remember(order, before, { seq, sentAtMs: nowMs })) {
        this.client.forceHudPublishNextFrame = true;
      }
      return seq;
    } finally {
      this.isSending = false;
      for (const ack of this.earlyAcks.splice(0)) this.takeAck(ack);
    }
  }

  takeAck(ack: CmdAck): void {
    const { seq, code } = ack;
    if (code === CmdRejectCode.Ok) return;
    // A host on this thread may refuse the order during the call, so it must be recorded first.
    if (this.isSending) {
      this.earlyAcks.push(ack);
      return;
    }
    this.client.prediction.withdrawOrder(seq);
    // Whoever holds the attack button has just killed the target, and would be blamed after every last hit.
    if (code === CmdRejectCode.NoTarget && this.fairAttacks.has(seq)) return;
    this.refusals.show(code, this.pendingShop.take(seq), this.rankUps.get(seq));
  }

  private isFairAttack(order: WireOrder): boolean {
    const target = order.type === AttackUnit ? this.client.latestUnitById.get(order.targetId) : undefined;
    return target?.alive === true && !target.turretInvulnerable && isTargetable(target);
  }
}
