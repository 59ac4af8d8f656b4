import type { BattleClient } from '#battle/client/battle-client';
import { skillInSlot } from '#battle/client/hero-skills';
import { endsOwnWindup } from '#battle/client/own-blows';
import { isBusy, OrderedBlow, reaches } from '#client/touch-hud/targeting/ordered-blow';
import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import type { Vec2 } from '#core/model/basics';
import { isHostActionKind, orderFor } from '#native/actions';
import { type HostInput, isTap } from '#native/tapped-units';
import { givesUpBlow } from '#shared/input/early-taps';
import { LostRecall } from '#shared/input/lost-recall';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import type { WireOrder } from '#shared/wire/command-record';
import { AnimState, isAttackState, WireCommandType } from '#shared/wire/wire-enums';

type PlayerInput = [kind: string, x: number, y: number, n: number];

/** Inputs that end the joystick's control of the hero. */
const TAKES_OVER: ReadonlySet<string> = new Set(['stop', 'move', 'right_click']);
/** Orders after which the player no longer wants an attack that waits, nor the way of the joystick. */
const CHANGES_PLAN: ReadonlySet<WireCommandType> = new Set([
  WireCommandType.Move,
  WireCommandType.AttackMove,
  WireCommandType.Hold,
  WireCommandType.Recall,
]);
/** A shell whose joystick says nothing for this long only reports changes. */
const SILENCE_MS = 200;
/** The match replaces players who give no orders. Whoever holds the joystick still is there, too. */
const STEADY_MS = 10_000;

/**
 * Decides when inputs become orders. Joysticks that repeat theirs all the time take back nothing that the player has
 * ordered meanwhile. Those that only report changes also lead the hero on after a blow, a skill or a stun.
 */
export class PlayerInputs {
  /** The direction of the shell's joystick while it drives the hero. */
  private stick: Vec2 | undefined;
  /** The last one that the match was told. */
  private sentStick: Vec2 | undefined;
  /** When the joystick last spoke, or Infinity once the player has changed his plan. */
  private stickMs = Infinity;
  /** What the joystick has said since a blow was ordered. */
  private waitingStick: PlayerInput | null = null;
  /** By button: an attack that comes too early, or taps whose hero may be on his way to a target. */
  private readonly waitingTaps = new Map<string, { said: PlayerInput; isAimed: boolean }>();
  private readonly blow = new OrderedBlow();
  private readonly lostRecall = new LostRecall();

  constructor(private readonly client: BattleClient) {
    client.onEvent(({ event }) => {
      const hero = this.findHero();
      if (!hero || !endsOwnWindup(event, client)) return;
      const striker = { hero, self: client.getSelfHeroHudDetail() };
      this.blow.confirm(striker, client.platform.now(), client.getAnswerDelayMs());
    });
  }

  /** The order to send now. */
  take(...said: PlayerInput): WireOrder | undefined {
    const { client, lostRecall } = this;
    const [kind, x, y, n] = said;
    const hero = this.findHero();
    if (!hero || !isHostActionKind(kind)) return undefined;
    const wasSteered = this.stick !== undefined;
    if (TAKES_OVER.has(kind)) this.stick = this.sentStick = undefined;
    const { stick } = this;
    const nowMs = client.platform.now();
    const { latest: units } = client.sampler;
    const self = client.getSelfHeroHudDetail();
    const { leaps } = client;
    const isLeapAhead = nowMs < leaps.seenAtMs;
    const input = { x, y, n, isLeaping: leaps.isLeaping(), isLeapAhead, hero, stick, units, self };
    const recalls = kind === 'stop' && lostRecall.isMeant(nowMs);
    const order = orderFor(recalls ? 'recall' : kind, input);
    if (kind === 'stick' || (kind === 'stop' && wasSteered && !recalls))
      return order && this.mayLead(said, input) ? order : undefined;

    if (this.isTooEarly(order, said, input) || !order) return undefined;
    lostRecall.note(order.type === WireCommandType.Recall, stick !== undefined, nowMs);
    if (!stick) this.waitingStick = null;
    // A skill that still waits would take it back.
    if (order.type === WireCommandType.Recall) this.waitingTaps.clear();
    if (CHANGES_PLAN.has(order.type)) {
      this.waitingTaps.delete('attack');
      this.waitingStick = null;
      this.stickMs = Infinity;
    }
    if (order.type === WireCommandType.Cast) this.noteCast(order.slot, input);
    else if (order.type === WireCommandType.AttackUnit) this.noteAttack(order.targetId, input);
    return order;
  }

  /** Inputs that have waited until now. Called in every frame. */
  takeDue(): PlayerInput[] {
    const { blow, client, stick, stickMs, waitingStick, waitingTaps } = this;
    const hero = this.findHero();
    if (!hero) return [];
    const due: PlayerInput[] = [];
    for (const { said, isAimed } of waitingTaps.values()) {
      const [kind, , , n] = said;
      due.push(isAimed ? said : [kind, hero.x, hero.y, n]);
    }
    waitingTaps.clear();
    const nowMs = client.platform.now();
    blow.step({ hero, self: client.getSelfHeroHudDetail() }, client.sampler.latest, nowMs);
    if (waitingStick && !blow.isAwaited(nowMs)) {
      this.waitingStick = null;
      // The blow has ended the walk already, and a stop would end the attack.
      if (waitingStick[0] === 'stick' || hero.animState === AnimState.Run) due.push(waitingStick);
    } else if (stick && stands(hero) && nowMs - stickMs > SILENCE_MS) {
      due.push(['stick', stick.x, stick.y, 0]);
    } else if (stick && nowMs - stickMs > STEADY_MS) {
      // Its order again would take back a skill whose target the hero is still approaching.
      this.stickMs = nowMs;
      client.sendCommand({ type: WireCommandType.Activity });
    }
    return due;
  }

  private findHero(): InterpolatedUnit | undefined {
    return this.client.getLastInterpolatedUnit(this.client.getLocalHeroId());
  }

  /** Whether the joystick's order is sent now, or waits for a blow. */
  private mayLead(said: PlayerInput, input: HostInput): boolean {
    const { blow, sentStick } = this;
    const nowMs = this.client.platform.now();
    const [kind, x, y] = said;
    if (kind === 'stick') {
      this.stick = { x, y };
      this.stickMs = nowMs;
    }
    if (
      this.stick &&
      sentStick &&
      givesUpBlow({ from: sentStick, to: this.stick }, input.hero, this.findTarget(input))
    ) {
      blow.forget();
      this.waitingTaps.delete('attack');
    }
    const waits = blow.isAwaited(nowMs);
    this.waitingStick = waits ? said : null;
    if (!waits) this.sentStick = this.stick;
    return !waits;
  }

  /** Whom the ordered blow, or the attack that waits, will strike. */
  private findTarget(input: HostInput): InterpolatedUnit | undefined {
    const order = this.waitingTaps.has('attack') ? orderFor('attack', input) : undefined;
    const targetId = order?.type === WireCommandType.AttackUnit ? order.targetId : this.blow.targetId;
    return input.units.find(({ id }) => id === targetId);
  }

  /** Keeps a tap that may soon have its effect. */
  private isTooEarly(order: WireOrder | undefined, said: PlayerInput, input: HostInput): boolean {
    const { blow } = this;
    const nowMs = this.client.platform.now();
    const tap = { said, isAimed: !isTap(input) };
    const isAttackOnTheMove = order?.type === WireCommandType.AttackUnit && input.stick !== undefined;
    if (isAttackOnTheMove && !blow.isReady(input, nowMs)) {
      if (blow.isNext(input, nowMs)) this.waitingTaps.set('attack', tap);
      return true;
    }
    const [kind, , , n] = said;
    const button = kind === 'attack' ? kind : kind + n;
    const mayArrive = input.isLeaping && (kind === 'attack' || kind === 'cast' || kind === 'item');
    if (!order && (mayArrive || (kind === 'attack' && isBusy(input.hero)))) this.waitingTaps.set(button, tap);
    return false;
  }

  private noteCast(slot: number, { hero, self }: HostInput): void {
    const skill = skillInSlot(sharedHeroRegistry.get(hero.heroId ?? ''), self?.formId, slot);
    if (skill?.resetsAA && !self?.cooldownsSec[slot]) this.blow.ready();
  }

  private noteAttack(targetId: number, input: HostInput): void {
    const { blow, client } = this;
    const nowMs = client.platform.now();
    const target = input.units.find(({ id }) => id === targetId);
    if (!target || !reaches(input, target, 0) || !blow.isReady(input, nowMs)) return;
    const { jitterMs } = client.getNetworkQuality();
    blow.order(input, target, { nowMs, jitterMs, answerDelayMs: client.getAnswerDelayMs() });
  }
}

/** Stunned or casting heroes can't walk yet, and channeling ones shouldn't. */
function stands({ animState }: InterpolatedUnit): boolean {
  return animState === AnimState.Idle || isAttackState(animState);
}
