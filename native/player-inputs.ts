import type { BattleClient } from '#battle/client/battle-client';
import { CHANGES_PLAN, Hands, type Surface } from '#client/hands/hands';
import type { Vec2 } from '#core/model/basics';
import { FIRST_ITEM_SLOT } from '#core/model/unit-command';
import { isHostActionKind, orderFor } from '#native/actions';
import { isTap } from '#native/tapped-units';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import type { WireOrder } from '#shared/wire/command-record';
import { AnimState, isAttackState, WireCommandType } from '#shared/wire/wire-enums';

/** Inputs that end the joystick's control of the hero. */
const TAKES_OVER: ReadonlySet<string> = new Set(['move', 'right_click']);
/** A shell whose joystick says nothing for this long only reports changes. */
const SILENCE_MS = 200;
/** The match replaces players who give no orders. Whoever holds the joystick still is there, too. */
const STEADY_MS = 10_000;

/** Tells the player's hands what the shell reports. */
export class PlayerInputs implements Surface {
  private readonly hands: Hands;
  /** When the joystick last spoke, or Infinity once the player has changed his plan. */
  private stickMs = Infinity;

  constructor(
    private readonly client: BattleClient,
    private readonly sendOrder: (order: WireOrder) => void,
  ) {
    this.hands = new Hands(client, this);
  }

  take(kind: string, x: number, y: number, n: number): void {
    const { hands } = this;
    const { stick } = hands;
    if (TAKES_OVER.has(kind)) stick.rest();
    const moment = hands.moment();
    if (!moment) return;
    if (kind === 'stick') this.steer({ x, y });
    else if (kind === 'stop' && moment.stick) stick.letGo();
    else if (kind === 'lasthit' || kind === 'tower' || (kind === 'attack' && moment.stick)) {
      hands.attack(kind === 'attack' ? 'normal' : kind);
    } else if (isHostActionKind(kind)) {
      const input = { ...moment, x, y, n };
      const order = orderFor(kind, input);
      if (order === 'later') {
        const isAimed = !isTap(input);
        hands.waiting.set(kind === 'item' ? FIRST_ITEM_SLOT + n : n, () => {
          const hero = hands.findHero()!;
          this.take(kind, isAimed ? x : hero.x, isAimed ? y : hero.y, n);
        });
      } else if (order) this.send(order);
    }
  }

  send(order: WireOrder): void {
    this.hands.note(order);
    if (CHANGES_PLAN.has(order.type)) this.stickMs = Infinity;
    this.sendOrder(order);
  }

  /** Called in every frame. A joystick that only reports changes leads the hero on after a blow, a skill or a stun. */
  step(): void {
    const { client, hands, stickMs } = this;
    hands.step();
    const { direction } = hands.stick;
    const hero = hands.findHero();
    const nowMs = client.platform.now();
    if (!direction || !hero) return;
    if (stands(hero) && nowMs - stickMs > SILENCE_MS) this.steer(direction);
    else if (nowMs - stickMs > STEADY_MS) {
      // Its order again would take back a skill whose target the hero is still approaching.
      this.stickMs = nowMs;
      client.sendCommand({ type: WireCommandType.Activity });
    }
  }

  private steer(direction: Vec2): void {
    this.stickMs = this.client.platform.now();
    this.hands.stick.steer(direction);
  }
}

/** Stunned or casting heroes can't walk yet, and channeling ones shouldn't. */
function stands({ animState }: InterpolatedUnit): boolean {
  return animState === AnimState.Idle || isAttackState(animState);
}
