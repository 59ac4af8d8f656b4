import type { Hands } from '#client/hands/hands';
import { clamp } from '#core/kernel/geometry';
import { MAP_EXTENT } from '#core/map/layout-geometry';
import type { Vec2 } from '#core/model/basics';
import { MoveFlags } from '#shared/wire/command-record';
import { AnimState, WireCommandType } from '#shared/wire/wire-enums';

/** It repeatedly sends the hero to a point at this distance. */
const LEAD = 800;
const INTERVAL_MS = { turning: 33, straight: 60 };
/** Cosine of the angle between the last direction and the new one. */
const STRAIGHT = 0.96;
const LEAST_LENGTH = 0.01;

/** The joystick. It waits for what the player has ordered meanwhile, and so does the stop when it is let go. */
export class Stick {
  /** Where it points; undefined at rest. */
  direction: Vec2 | undefined;
  /** How far it is pushed, up to 1. */
  push = 0;
  /** The last direction that the match was told since the joystick rested. */
  private told: Vec2 | undefined;
  toldMs = -Infinity;
  /** Whether the match still moves the hero there, which it does until another order. */
  leads = false;

  constructor(private readonly hands: Hands) {}

  /** Called for all that it says. Some joysticks say the same again and again, others only report changes. */
  steer(direction: Vec2, push = 1): void {
    const { hands, told } = this;
    const { session, surface } = hands;
    const { x, y } = direction;
    const length = Math.hypot(x, y);
    if (length < LEAST_LENGTH) return;
    if (told) hands.turn({ from: told, to: direction });
    this.direction = direction;
    this.push = push;
    const nowMs = session.platform.now();
    const sameness = told ? (x * told.x + y * told.y) / (length * Math.hypot(told.x, told.y)) : -1;
    const intervalMs = sameness < STRAIGHT ? INTERVAL_MS.turning : INTERVAL_MS.straight;
    if (hands.blow.isAwaited(nowMs) || nowMs - this.toldMs < intervalMs) return;
    const hero = hands.findHero();
    // Otherwise every order of a dead hero would be refused with a message.
    if (!hero || hands.isDead(hero)) return;
    surface.onSteer?.(hero, told === undefined);
    this.told = direction;
    this.toldMs = nowMs;
    this.leads = true;
    const ahead = (from: number, step: number) => clamp(from + (step / length) * LEAD, 1, MAP_EXTENT - 1);
    // These orders, many a second, need no confirmation.
    session.sendCommand({
      type: WireCommandType.Move,
      x: ahead(hero.x, x),
      y: ahead(hero.y, y),
      flags: MoveFlags.ANALOG,
    });
  }

  rest(): void {
    this.direction = this.told = undefined;
    this.push = 0;
  }

  /** Stopping at once would take back an attack or cast. */
  letGo(): void {
    this.rest();
    const { hands } = this;
    const recalls = hands.wantsRecall();
    if (!recalls && hands.isActing()) return;
    this.leads = false;
    hands.blow.forget();
    if (hands.findHero()?.alive)
      hands.surface.send({ type: recalls ? WireCommandType.Recall : WireCommandType.Stop });
  }

  /** Does what has waited for the end of a blow. */
  step(): void {
    const { direction, told } = this;
    if (direction && direction !== told) this.steer(direction, this.push);
    // Otherwise the blow has ended the walk already, and a stop would end the attack.
    else if (!direction && this.leads && this.hands.findHero()?.animState === AnimState.Run) this.letGo();
  }

  /** For a page that draws no more pictures: a stop that waits for the end of a blow is sent now, or never. */
  stopUnseen(): void {
    if (this.leads) this.hands.surface.send({ type: WireCommandType.Stop });
  }
}
