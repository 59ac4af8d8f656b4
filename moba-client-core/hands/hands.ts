import type { BattleClient } from '#battle/client/battle-client';
import { getUnitSpellIds } from '#battle/client/hero-spells';
import { endsOwnWindup } from '#battle/client/own-blows';
import { findAttackTarget, reaches, runsPast } from '#client/hands/attack-choice';
import { castNeeds } from '#client/hands/casts';
import type { Moment } from '#client/hands/moment';
import { isBusy, OrderedBlow } from '#client/hands/ordered-blow';
import { Stick } from '#client/hands/stick';
import type { AttackButtonMode } from '#client/targeting/attack-targets';
import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import { distanceBetween } from '#core/kernel/geometry';
import { skillOfForm } from '#core/model/hero-definition';
import { givesUpBlow, ORDER_TRAVEL_SEC, type StickTurn } from '#shared/input/early-taps';
import { LostRecall } from '#shared/input/lost-recall';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { AttackUnitFlags, type WireOrder } from '#shared/wire/command-record';
import { CastTargetKind, WireCommandType, WireEventType } from '#shared/wire/wire-enums';

const REPEAT_MS = 100;
const REPEAT_PAUSE_MS = 75;
/** A tap that another one follows within this time means the enemy whom the hero chases, not a minion on his way. */
const NEXT_TAP_MS = 350;
/** From this push on, the joystick counts as steering, and gives the direction of what is tapped. */
const STEERING = 0.12;
const AIMING = 0.15;

const { Move, AttackUnit, AttackMove, Stop, Hold, Recall, Cast } = WireCommandType;
/** After these, the player wants neither an attack that waits nor the way of a joystick that says nothing new. */
const CHANGES_PLAN: ReadonlySet<WireCommandType> = new Set([Move, AttackMove, Hold, Recall]);

/** What the page, or a native shell, does for the player's hands. */
export interface Surface {
  send(order: WireOrder): void;
  /** What he has chosen, as far as his screen knows. */
  choices?(): Pick<Moment, 'spells' | 'lockedId' | 'selectedId' | 'priority'>;
  /** Whether a hero who is steered may attack a target at the edge of his reach. Without this, he may. */
  mayReach?(moment: Moment, target: InterpolatedUnit): boolean;
  /** An attack button has found this target, or none. `isRepeat`: it is only held. */
  onAttack?(
    moment: Moment,
    target: InterpolatedUnit | null,
    press: { mode: AttackButtonMode; isRepeat: boolean },
  ): void;
  /** The joystick leads on, or for the first time since it rested. */
  onSteer?(hero: InterpolatedUnit, isFirst: boolean): void;
}

/** Answers "later" if it had no effect yet, but soon may. */
type Act = (moment: Moment) => unknown;

/**
 * The rules of a player's thumbs: when what they do becomes an order, and what it means. A later order counts more than
 * an earlier one, but a joystick that repeats its own all the time takes nothing back.
 */
export class Hands {
  readonly blow = new OrderedBlow();
  readonly stick = new Stick(this);
  /** The attack button that is held. */
  held: AttackButtonMode | null = null;
  /** When the player last ordered what a stop would take back: an attack, or a cast at a unit. */
  fightMs = -Infinity;
  private readonly waiting = new Map<number | string, Act>();
  private readonly lostRecall = new LostRecall();
  private triedMs = -Infinity;

  constructor(
    readonly session: BattleClient,
    readonly surface: Surface,
  ) {
    session.onEvent(({ event }) => {
      const moment = endsOwnWindup(event, session) && this.moment();
      if (moment) this.blow.confirm(moment, this.nowMs, session.getAnswerDelayMs());
      const isOwnCast = event.type === WireEventType.Cast && event.casterId === session.getLocalHeroId();
      if (isOwnCast && this.resetsAttack(event.slot)) this.blow.ready();
    });
  }

  get nowMs(): number {
    return this.session.platform.now();
  }

  /** Undefined without a hero. */
  moment(leastPush = STEERING): Moment | undefined {
    const { nowMs, session, stick, surface } = this;
    const hero = session.getLastInterpolatedUnit(session.getLocalHeroId());
    if (!hero) return undefined;
    return {
      hero,
      // The picture may go back to before the death for a moment when frames arrive late.
      isDead: !hero.alive || session.hasHeroFallen(hero.id),
      units: session.sampler.latest,
      self: session.getSelfHeroHudDetail(),
      spells: getUnitSpellIds(hero),
      stick: stick.push > leastPush ? stick.direction : undefined,
      isLeaping: session.leaps.isLeaping(),
      isLeapAhead: nowMs < session.leaps.seenAtMs,
      ...surface.choices?.(),
    };
  }

  /** Called in every display frame. */
  step(): void {
    const { blow, held, nowMs, session, waiting } = this;
    const moment = this.moment();
    blow.step(moment, session.sampler.latest, nowMs);
    const taps = [...waiting];
    waiting.clear();
    if (moment && !moment.isDead) {
      for (const [button, act] of taps) this.press(button, act);
      if (held && nowMs - this.triedMs >= REPEAT_MS) this.tryAttack(moment, held, true);
    }
    this.stick.step();
  }

  /** Carries out a tap, and tries again in each frame while it has to wait. */
  press(button: number | string, act: Act): void {
    this.waiting.delete(button);
    const moment = this.moment(typeof button === 'number' ? AIMING : STEERING);
    if (moment && act(moment) === 'later') this.waiting.set(button, act);
  }

  // ---------------------------------------------------------------- attacks

  attack(mode: AttackButtonMode): void {
    this.press('attack', (moment) => this.tryAttack(moment, mode, false));
  }

  /** While the hero is steered, he only attacks units within range, and follows nobody. */
  private tryAttack(moment: Moment, mode: AttackButtonMode, isRepeat: boolean): 'later' | undefined {
    const { blow, nowMs, surface, waiting } = this;
    const { hero, isDead, isLeaping, stick } = moment;
    this.triedMs = nowMs;
    // Another tap follows, so the last one did not mean the minion that it spared.
    if (!isRepeat) waiting.delete('minion');
    if (isDead) return undefined;
    const isPausing = isRepeat && nowMs < blow.nextAtMs(moment) + REPEAT_PAUSE_MS;
    if (stick && (isPausing || !blow.isReady(moment, nowMs)))
      return blow.isNext(moment, nowMs) ? 'later' : undefined;
    const found = findAttackTarget(moment, mode, isRepeat);
    if (found && mode === 'normal' && runsPast(moment, found)) {
      if (!isRepeat) this.spare(found.id, nowMs + NEXT_TAP_MS);
      return undefined;
    }
    const target = found && (!stick || surface.mayReach?.(moment, found) !== false) ? found : null;
    if (!target && mode === 'normal' && (isBusy(hero) || isLeaping)) return 'later';
    surface.onAttack?.(moment, target, { mode, isRepeat });
    if (target) this.strike(target, stick !== undefined);
    else if (isRepeat && !this.stick.direction) this.stick.stopNow();
    return undefined;
  }

  /**
   * Whoever steers at a locked hero just out of reach runs after him, and his taps spare the minions that he passes. Or
   * he farms, and has forgotten the lock: that shows when no second tap follows. A held button tries again by itself.
   */
  private spare(id: number, untilMs: number): void {
    this.press('minion', (moment) => {
      const { held, nowMs } = this;
      const minion = moment.units.find((unit) => unit.id === id);
      if (!minion) return undefined;
      if (nowMs < untilMs && (held || runsPast(moment, minion))) return 'later';
      if (!held && minion.alive && reaches(moment, minion, 0)) this.strike(minion, true);
      return undefined;
    });
  }

  strike({ id: targetId }: InterpolatedUnit, isSteered: boolean): void {
    const flags = isSteered ? AttackUnitFlags.NO_CHASE : AttackUnitFlags.STICKY;
    this.surface.send({ type: AttackUnit, targetId, flags });
  }

  /** For a joystick that was turned since its last order. */
  turn(turn: StickTurn): void {
    const { blow, waiting } = this;
    const moment = this.moment();
    if (!moment) return;
    const target = waiting.has('attack')
      ? findAttackTarget(moment, 'normal', true)
      : moment.units.find(({ id }) => id === blow.targetId);
    if (!givesUpBlow(turn, moment.hero, target)) return;
    blow.forget();
    waiting.delete('attack');
  }

  // ---------------------------------------------------------------- orders

  /** Called for every order that leaves, except those of the joystick. */
  note(order: WireOrder): void {
    const { lostRecall, nowMs, session, stick, waiting } = this;
    const { type } = order;
    const moment = this.moment();
    lostRecall.note(type === Recall, stick.direction !== undefined, nowMs);
    if (moment && leadsElsewhere(order, moment)) stick.leads = false;
    if (CHANGES_PLAN.has(type)) stick.settle();
    if (CHANGES_PLAN.has(type) || type === AttackUnit) waiting.delete('attack');
    // What still waits would take it back.
    if (type === Recall) waiting.clear();
    if (type === AttackUnit) waiting.delete('minion');
    const isAtUnit = type === Cast && order.target.kind === CastTargetKind.Unit;
    if (type === AttackUnit || type === AttackMove || isAtUnit) this.fightMs = nowMs;
    const isCast =
      type === Cast && (session.getSelfHeroHudDetail()?.cooldownsSec[order.slot] ?? 0) <= ORDER_TRAVEL_SEC;
    if (isCast && this.resetsAttack(order.slot)) this.blow.ready();
    if (type === AttackUnit && moment) this.awaitBlow(order.targetId, moment);
  }

  /** Even a joystick that is only pushed after this would take the blow back. */
  private awaitBlow(targetId: number, moment: Moment): void {
    const { blow, nowMs, session } = this;
    const target = moment.units.find(({ id }) => id === targetId);
    if (!target || !reaches(moment, target, 0) || !blow.isReady(moment, nowMs)) return;
    const { jitterMs } = session.getNetworkQuality();
    blow.order(moment, target, { nowMs, jitterMs, answerDelayMs: session.getAnswerDelayMs() });
  }

  private resetsAttack(slot: number): boolean {
    const self = this.session.getSelfHeroHudDetail();
    const skill = skillOfForm(sharedHeroRegistry.get(self?.heroId ?? ''), self?.formId, slot);
    return skill?.resetsAA === true;
  }

  /** Whether the player who lets the joystick go now has recalled just before. */
  wantsRecall(): boolean {
    return this.lostRecall.isMeant(this.nowMs);
  }
}

/**
 * Whether the hero will not continue in the joystick's direction after this order. Attacks that do not follow the
 * target, and casts within range, let him walk on.
 */
function leadsElsewhere(order: WireOrder, moment: Moment): boolean {
  if (order.type === AttackUnit) return (order.flags & AttackUnitFlags.NO_CHASE) === 0;
  if (order.type !== Cast) return order.type === Stop || CHANGES_PLAN.has(order.type);
  const { slot, target } = order;
  const unit = target.kind === CastTargetKind.Unit && moment.units.find(({ id }) => id === target.targetId);
  // The match first moves the hero toward him.
  return !!unit && distanceBetween(moment.hero, unit) > castNeeds(moment, slot).castRange + unit.radius;
}
