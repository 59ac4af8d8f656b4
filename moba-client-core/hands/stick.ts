import type { Hands } from '#client/hands/hands';
import { clamp } from '#core/kernel/geometry';
import { MAP_EXTENT } from '#core/map/layout-geometry';
import type { Vec2 } from '#core/model/basics';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { MoveFlags } from '#shared/wire/command-record';
import { AnimState, isAttackState, WireCommandType } from '#shared/wire/wire-enums';

/** It repeatedly sends the hero to a point at this distance. */
const LEAD = 800;
const INTERVAL_MS = { turning: 33, straight: 60 };
/** Cosine of the angle between the last direction and the new one. */
const STRAIGHT = 0.96;
const LEAST_LENGTH = 0.01;
/** A joystick that says nothing for this long only reports changes. */
const SILENCE_MS = 200;
/** Whoever lets it go this soon after such an order stops nothing yet. */
const AFTER_FIGHT_MS = 200;
/** Orders wait for a tick, and frames don't arrive evenly. */
const UNEVEN_MS = 70;

/** The joystick. It waits for what the player has ordered meanwhile, and so does the stop when it is let go. */
export class Stick {
  /** Where it points; undefined at rest. */
  direction: Vec2 | undefined;
  /** How far it is pushed, up to 1. */
  push = 0;
  /** Whether the match still moves the hero in its last direction, which it does until another order. */
  leads = false;
  /** The match was last told a point ahead of a hero who leapt. From where he lands, that lies in another direction. */
  private isAskew = false;
  /** The last direction that the match was told since the joystick rested. */
  private told: Vec2 | undefined;
  private toldMs = -Infinity;
  /** When it last spoke, or Infinity once the player has changed his plan. */
  private saidMs = Infinity;

  constructor(private readonly hands: Hands) {}

  /** Called for all that it says. Some joysticks say the same again and again, others only report changes. */
  steer(direction: Vec2, push = 1): void {
    const { hands, told } = this;
    const { nowMs, session, surface } = hands;
    const { x, y } = direction;
    const length = Math.hypot(x, y);
    if (length < LEAST_LENGTH) return;
    if (told) hands.turn({ from: told, to: direction });
    this.direction = direction;
    this.push = push;
    this.saidMs = nowMs;
    const sameness = told ? (x * told.x + y * told.y) / (length * Math.hypot(told.x, told.y)) : -1;
    const intervalMs = sameness < STRAIGHT ? INTERVAL_MS.turning : INTERVAL_MS.straight;
    if (hands.blow.isAwaited(nowMs) || nowMs - this.toldMs < intervalMs) return;
    const { hero, isDead } = hands.moment() ?? {};
    // Otherwise every order of a dead hero would be refused with a message.
    if (!hero || isDead) return;
    surface.onSteer?.(hero, told === undefined);
    this.told = direction;
    this.toldMs = nowMs;
    this.leads = true;
    this.isAskew = session.leaps.isLeaping();
    const ahead = (from: number, step: number) => clamp(from + (step / length) * LEAD, 1, MAP_EXTENT - 1);
    // These orders, many a second, need no confirmation.
    session.sendCommand({
      type: WireCommandType.Move,
      x: ahead(hero.x, x),
      y: ahead(hero.y, y),
      flags: MoveFlags.ANALOG,
    });
  }

  letGo(): void {
    this.rest();
    const { hands } = this;
    const hero = hands.moment()?.hero;
    const recalls = hands.wantsRecall();
    if (!hero || (!recalls && this.wouldTakeBack(hero))) return;
    this.leads = false;
    hands.blow.forget();
    if (hero.alive) hands.surface.send({ type: recalls ? WireCommandType.Recall : WireCommandType.Stop });
  }

  /** For another input that moves the hero from now on. */
  rest(): void {
    this.direction = this.told = undefined;
    this.push = 0;
  }

  /** After a change of plan, it only leads on once it speaks again. */
  settle(): void {
    this.told = this.direction;
    this.saidMs = Infinity;
  }

  /** Does what has waited for the end of a blow, a skill or a stun. */
  step(): void {
    const { direction, hands, leads, push, saidMs, told } = this;
    const hero = hands.moment()?.hero;
    if (!hero) return;
    const isLeftStanding = hands.nowMs - saidMs > SILENCE_MS && stands(hero);
    const runs = hero.animState === AnimState.Run;
    const isLeftAskew = this.isAskew && leads && runs && !hands.session.leaps.isLeaping();
    if (direction && (direction !== told || isLeftStanding || isLeftAskew)) this.steer(direction, push);
    // Otherwise the blow has ended the walk already, and a stop would end the attack. After a skill, the hero would
    // walk on.
    const leadsOn = runs || this.toldMs > hands.fightMs;
    if (!direction && leads && leadsOn) this.letGo();
  }

  /** For a page that draws no more pictures, or an attack button that finds nobody: a stop that waits is sent now. */
  stopNow(): void {
    if (this.leads) this.hands.surface.send({ type: WireCommandType.Stop });
  }

  /** Whether a stop would end what the hero does, or will do once the match has the last order. */
  private wouldTakeBack({ animState }: InterpolatedUnit): boolean {
    const { blow, fightMs, held, nowMs, session } = this.hands;
    const sinceMs = nowMs - fightMs;
    if (held || sinceMs <= AFTER_FIGHT_MS || blow.isAwaited(nowMs)) return true;
    const isUnseen = sinceMs <= session.getAnswerDelayMs() + UNEVEN_MS;
    return fightMs > this.toldMs && (isUnseen || animState !== AnimState.Run);
  }
}

/** Stunned or casting heroes can't walk yet, and channeling ones shouldn't. */
function stands({ animState }: InterpolatedUnit): boolean {
  return animState === AnimState.Idle || isAttackState(animState);
}
