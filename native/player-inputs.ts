import type { BattleClient } from '#battle/client/battle-client';
import type { Vec2 } from '#core/model/basics';
import { isHostActionKind, orderFor } from '#native/actions';
import { isCasting, OrderedBlow } from '#native/ordered-blow';
import type { WireOrder } from '#shared/wire/command-record';
import { AnimState, WireCommandType } from '#shared/wire/wire-enums';

type PlayerInput = [kind: string, x: number, y: number, n: number];

/** Inputs that end the joystick's control of the hero. */
const TAKES_OVER: ReadonlySet<string> = new Set(['stop', 'move', 'right_click']);
/** A thumb that leaves the joystick this soon after the tap on recall has only come too late. */
const AFTER_RECALL_MS = 500;
/** The match counts in ticks. */
const SEEN_SLACK_MS = 100;

/**
 * Decides when inputs become orders. The joystick repeats its orders all the time, and takes back nothing that the
 * player has ordered meanwhile.
 */
export class PlayerInputs {
  /** The direction in which the shell's joystick drives the hero. */
  private stick: Vec2 | undefined;
  private readonly blow = new OrderedBlow();
  /** What the joystick has said since the blow was ordered. */
  private waitingStick: PlayerInput | null = null;
  /** When a recall was tapped that the joystick takes back. */
  private lostRecallMs = -Infinity;
  /** An attack or skill that has found no target, but whose hero may be on his way to one. */
  private waitingTap: PlayerInput | null = null;
  /** When the player sees where his last skill or flash has taken the hero. */
  private castSeenMs = 0;

  constructor(private readonly client: BattleClient) {}

  /** The order to send now. */
  take(...[kind, x, y, n]: PlayerInput): WireOrder | undefined {
    const { blow, client } = this;
    const wasSteered = this.stick !== undefined;
    const hero = client.getLastInterpolatedUnit(client.getLocalHeroId());
    if (!hero || !isHostActionKind(kind)) return undefined;
    if (TAKES_OVER.has(kind)) this.stick = undefined;
    const input = {
      x,
      y,
      n,
      hero,
      stick: this.stick,
      units: client.sampler.latest,
      self: client.getSelfHeroHudDetail(),
    };
    const nowMs = client.platform.now();
    const recalls = kind === 'stop' && nowMs - this.lostRecallMs < AFTER_RECALL_MS;
    const order = orderFor(recalls ? 'recall' : kind, input);
    if (!order) {
      const mayArrive = isCasting(hero) || nowMs < this.castSeenMs;
      if (mayArrive && (kind === 'attack' || kind === 'cast')) this.waitingTap = [kind, x, y, n];
      return undefined;
    }
    if (kind === 'stick') this.stick = { x, y };
    else this.lostRecallMs = kind === 'recall' && wasSteered ? nowMs : -Infinity;

    const isFromStick = kind === 'stick' || (order.type === WireCommandType.Stop && wasSteered);
    if (isFromStick || !this.stick) this.waitingStick = null;
    if (isFromStick && blow.isAwaited(nowMs)) {
      this.waitingStick = [kind, x, y, n];
      return undefined;
    }
    if (order.type === WireCommandType.AttackUnit) blow.order(order.targetId, input, nowMs);
    if (order.type === WireCommandType.Cast)
      this.castSeenMs = nowMs + client.getRttMs() + client.getAdaptiveInterpDelayMs() + SEEN_SLACK_MS;
    return order;
  }

  /** Inputs that have waited until now. Called in every frame. */
  takeDue(): PlayerInput[] {
    const { blow, client, waitingStick, waitingTap } = this;
    const hero = client.getLastInterpolatedUnit(client.getLocalHeroId());
    if (!hero) return [];
    const due: PlayerInput[] = waitingTap ? [waitingTap] : [];
    this.waitingTap = null;
    const nowMs = client.platform.now();
    blow.step(hero, nowMs);
    if (waitingStick && !blow.isAwaited(nowMs)) {
      this.waitingStick = null;
      // The blow has ended the walk already, and a stop would end the attack.
      if (waitingStick[0] === 'stick' || hero.animState === AnimState.Run) due.push(waitingStick);
    }
    return due;
  }
}
