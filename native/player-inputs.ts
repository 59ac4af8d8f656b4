/*
 * Turns the shell's plain reports, a kind with a place and a number, into joystick movements,
 * attacks or wire orders. `take` sorts each report, `Hands` decides when a pressed order is worked
 * out, and `send` passes the result on. `step` has to run in every frame, for it drives the hands
 * and keeps a steadily held joystick from looking like absence.
 */
import type { BattleClient } from '#battle/client/battle-client';
import { Hands, type Surface } from '#client/hands/hands';
import { orderFor } from '#native/actions';
import { isTap } from '#native/tapped-units';
import type { WireOrder } from '#shared/wire/command-record';
import { WireCommandType } from '#shared/wire/wire-enums';

/** The match replaces players who give no orders. Whoever holds the joystick still is there, too. */
const STEADY_MS = 10_000;

/** Tells the player's hands what the shell reports. */
export class PlayerInputs implements Surface {
  private readonly hands: Hands;
  private reportedAtMs = 0;

  constructor(
    private readonly client: BattleClient,
    private readonly sendOrder: (order: WireOrder) => void,
  ) {
    // The hands get this object as their surface, so orders of their own can leave through `send`
    // as well.
    this.hands = new Hands(client, this);
  }

  take(kind: string, x: number, y: number, n: number): void {
    const { hands } = this;
    const { stick } = hands;
    const hero = hands.moment()?.hero;
    if (!hero) return;
    if (kind === 'move' || kind === 'right_click') stick.rest();
    if (kind === 'stick') stick.steer({ x, y });
    else if (kind === 'stop' && stick.direction) stick.letGo();
    else if (kind === 'attack' && stick.direction) hands.attack('normal');
    else if (kind === 'lasthit' || kind === 'tower') hands.attack(kind);
    else {
      // Decided at the time of the tap, because the order may be worked out after the hero has
      // moved. A tap on himself at 7435 then follows him to 7735 after a flash.
      const tapsHimself = isTap({ hero, x, y });
      const from = { x: hero.x, y: hero.y };
      hands.press(kind + n, (moment) => {
        const place = tapsHimself ? { x: moment.hero.x, y: moment.hero.y } : { x, y };
        const order = orderFor(kind, { ...moment, ...place, n, from });
        if (order && order !== 'later') this.send(order);
        return order;
      });
    }
  }

  send(order: WireOrder): void {
    this.hands.note(order);
    this.sendOrder(order);
  }

  /** Called in every frame. */
  step(): void {
    const { client, hands, reportedAtMs } = this;
    hands.step();
    if (!hands.stick.direction || hands.nowMs - reportedAtMs < STEADY_MS) return;
    this.reportedAtMs = hands.nowMs;
    client.sendCommand({ type: WireCommandType.Activity });
  }
}
