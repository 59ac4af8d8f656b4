import type { BattleClient } from '#battle/client/battle-client';
import { skillInSlot } from '#battle/client/hero-skills';
import { endsOwnWindup } from '#battle/client/own-blows';
import { castNeeds } from '#client/hands/casts';
import { Chase } from '#client/hands/chase';
import type { Moment } from '#client/hands/moment';
import { isBusy, OrderedBlow, reaches } from '#client/hands/ordered-blow';
import { Stick } from '#client/hands/stick';
import {
  type AttackButtonMode,
  attackSearchRange,
  pickBestTarget,
} from '#client/touch-hud/targeting/attack-targets';
import { DEFAULT_ATTACK_RANGE } from '#client/touch-hud/touch-hud-snapshot';
import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import { distanceBetween } from '#core/kernel/geometry';
import { givesUpBlow, type StickTurn } from '#shared/input/early-taps';
import { LostRecall } from '#shared/input/lost-recall';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { AttackUnitFlags, type WireOrder } from '#shared/wire/command-record';
import { AnimState, CastTargetKind, WireCommandType, WireEventType } from '#shared/wire/wire-enums';

const REPEAT_MS = 100;
const REPEAT_PAUSE_MS = 75;
/** From this push on, the joystick counts as steering. */
const STEERING = 0.12;
/** A joystick that is let go this soon after an attack or cast stops nothing yet. */
const AFTER_FIGHT_MS = 200;
/** Orders wait for a tick, and frames don't arrive evenly. */
const UNEVEN_MS = 70;

const { Attack1, Attack2, Cast1, Cast2, Channel } = AnimState;
const ACTING: ReadonlySet<AnimState> = new Set([Attack1, Attack2, Cast1, Cast2, Channel]);
const { Move, AttackUnit, AttackMove, Stop, Hold, Recall, Cast, UseItem } = WireCommandType;
/** After these, the player no longer wants an attack that waits. */
export const CHANGES_PLAN: ReadonlySet<WireCommandType> = new Set([Move, AttackMove, Hold, Recall]);

/** What the page, or a native shell, does for the player's hands. */
export interface Surface {
  send(order: WireOrder): void;
  /** What he has chosen on his screen. */
  choices?(): Pick<Moment, 'lockedId' | 'selectedId' | 'priority'>;
  /** An attack button has found this target, or none. */
  onAttack?(moment: Moment, press: AttackPress, target: InterpolatedUnit | null): void;
  /** The joystick leads on, or for the first time since it rested. */
  onSteer?(hero: InterpolatedUnit, isFirst: boolean): void;
}

export interface AttackPress {
  mode: AttackButtonMode;
  /** The button is only held. */
  isRepeat: boolean;
}

/**
 * The rules of a player's thumbs: when what they do becomes an order, and what it means. His later order counts more than
 * an earlier one, but a joystick that repeats its own all the time takes nothing back.
 */
export class Hands {
  readonly blow = new OrderedBlow();
  readonly stick = new Stick(this);
  /** The attack button that is held. */
  held: AttackButtonMode | null = null;
  /** By cast slot, or for an attack: taps that are tried again until they have their effect, or never can. */
  readonly waiting = new Map<number | 'attack', () => void>();
  private readonly chase = new Chase();
  private readonly lostRecall = new LostRecall();
  private triedMs = -Infinity;
  private fightMs = -Infinity;

  constructor(
    readonly session: BattleClient,
    readonly surface: Surface,
  ) {
    session.onEvent(({ event }) => {
      const moment = this.moment();
      if (moment && endsOwnWindup(event, session))
        this.blow.confirm(moment, session.platform.now(), session.getAnswerDelayMs());
      const isOwnCast = event.type === WireEventType.Cast && event.casterId === session.getLocalHeroId();
      if (isOwnCast && this.resetsAttack(event.slot)) this.blow.ready();
    });
  }

  findHero(): InterpolatedUnit | undefined {
    return this.session.getLastInterpolatedUnit(this.session.getLocalHeroId());
  }

  /** Unlike the picture, which may go back to before the death for a moment when frames arrive late. */
  isDead({ alive, id }: InterpolatedUnit): boolean {
    return !alive || this.session.hasHeroFallen(id);
  }

  /** Undefined without a hero. The joystick only counts if it is pushed farther than this. */
  moment(leastPush = STEERING): Moment | undefined {
    const { session, stick, surface } = this;
    const hero = this.findHero();
    return (
      hero && {
        hero,
        units: session.sampler.latest,
        self: session.getSelfHeroHudDetail(),
        stick: stick.push > leastPush ? stick.direction : undefined,
        isLeaping: session.leaps.isLeaping(),
        isLeapAhead: session.platform.now() < session.leaps.seenAtMs,
        ...surface.choices?.(),
      }
    );
  }

  /** Called in every display frame. */
  step(): void {
    const { blow, chase, held, session, waiting } = this;
    const nowMs = session.platform.now();
    const moment = this.moment();
    blow.step(moment ?? null, session.sampler.latest, nowMs);
    const taps = [...waiting.values()];
    waiting.clear();
    if (moment && !this.isDead(moment.hero)) {
      const minion = chase.takeMeant(moment, held !== null, nowMs);
      if (minion) this.strike(minion, true);
      for (const tryAgain of taps) tryAgain();
      if (held && nowMs - this.triedMs >= REPEAT_MS) this.attack(held, true);
    }
    this.stick.step();
  }

  // ---------------------------------------------------------------- attacks

  /** While the hero is steered, he only attacks units within range, and follows nobody. */
  attack(mode: AttackButtonMode, isRepeat = false): void {
    const { blow, chase, session, surface } = this;
    const nowMs = session.platform.now();
    this.triedMs = nowMs;
    // Another tap follows, so the last one did not mean the minion that it spared.
    if (!isRepeat) chase.forget();
    const moment = this.moment();
    if (!moment || this.isDead(moment.hero)) return;
    const waitIf = (mayCome: boolean) => {
      if (mayCome && !isRepeat) this.waiting.set('attack', () => this.attack(mode));
      return mayCome;
    };
    const { hero, stick } = moment;
    const isPausing = isRepeat && nowMs < blow.nextAtMs(moment) + REPEAT_PAUSE_MS;
    if (stick && (isPausing || !blow.isReady(moment, nowMs))) {
      waitIf(blow.isNext(moment, nowMs));
      return;
    }
    const found = findAttackTarget(moment, mode, isRepeat);
    if (found && mode === 'normal' && chase.passes(moment, found)) {
      if (!isRepeat) chase.spare(found, nowMs);
      return;
    }
    const target = found && (!stick || reachesOnTheMove(moment, found)) ? found : null;
    if (!target && mode === 'normal' && waitIf(isBusy(hero) || moment.isLeaping === true)) return;
    surface.onAttack?.(moment, { mode, isRepeat }, target);
    if (target) this.strike(target, stick !== undefined);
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
    const { session, stick, waiting } = this;
    const nowMs = session.platform.now();
    const { type } = order;
    this.lostRecall.note(type === Recall, stick.direction !== undefined, nowMs);
    if (this.leadsElsewhere(order)) stick.leads = false;
    // An earlier tap that still waits would take it back, or cast again.
    if (type === Recall) waiting.clear();
    if (CHANGES_PLAN.has(type)) waiting.delete('attack');
    if (type === Cast || type === UseItem) waiting.delete(order.slot);
    if (type === AttackUnit || type === AttackMove || type === Cast) this.fightMs = nowMs;
    if (type === AttackUnit || type === Recall) this.chase.forget();
    if (type === AttackUnit) this.noteAttack(order.targetId, nowMs);
    const isReady = type === Cast && !session.getSelfHeroHudDetail()?.cooldownsSec[order.slot];
    if (isReady && this.resetsAttack(order.slot)) this.blow.ready();
  }

  /** Even a joystick that is only pushed after this would take the blow back. */
  private noteAttack(targetId: number, nowMs: number): void {
    const { blow, session } = this;
    const moment = this.moment();
    const target = moment?.units.find(({ id }) => id === targetId);
    if (!moment || !target || !reaches(moment, target, 0) || !blow.isReady(moment, nowMs)) return;
    const { jitterMs } = session.getNetworkQuality();
    blow.order(moment, target, { nowMs, jitterMs, answerDelayMs: session.getAnswerDelayMs() });
  }

  private resetsAttack(slot: number): boolean {
    const self = this.session.getSelfHeroHudDetail();
    const skill = skillInSlot(sharedHeroRegistry.get(self?.heroId ?? ''), self?.formId, slot);
    return skill?.resetsAA === true;
  }

  /**
   * Whether the hero will not continue in the joystick's direction after this order. Attacks that do not follow the
   * target, and casts within range, let him walk on.
   */
  private leadsElsewhere(order: WireOrder): boolean {
    if (order.type === AttackUnit) return (order.flags & AttackUnitFlags.NO_CHASE) === 0;
    if (order.type !== Cast || order.target.kind !== CastTargetKind.Unit)
      return order.type === Stop || CHANGES_PLAN.has(order.type);
    const { targetId } = order.target;
    const moment = this.moment();
    const target = moment?.units.find(({ id }) => id === targetId);
    if (!moment || !target) return false;
    // The match first moves the hero toward the target.
    return distanceBetween(moment.hero, target) > castNeeds(moment, order.slot).castRange + target.radius;
  }

  /** Whether the player who lets the joystick go now has recalled just before. */
  wantsRecall(): boolean {
    return this.lostRecall.isMeant(this.session.platform.now());
  }

  /** Whether a stop would take back what the hero does, or will do once the match has the last order. */
  isActing(): boolean {
    const { blow, fightMs, held, session, stick } = this;
    const nowMs = session.platform.now();
    const sinceMs = nowMs - fightMs;
    if (held || sinceMs <= AFTER_FIGHT_MS || blow.isAwaited(nowMs)) return true;
    const hero = this.findHero();
    if (!hero || fightMs <= stick.toldMs) return false;
    const isUnseen = sinceMs <= session.getAnswerDelayMs() + UNEVEN_MS;
    return isUnseen || ACTING.has(hero.animState) || hero.castRemainSec > 0;
  }
}

function findAttackTarget(moment: Moment, mode: AttackButtonMode, isRepeat: boolean) {
  const { hero, self, stick, units, lockedId, selectedId, priority } = moment;
  const attackRange = self?.attackRange ?? DEFAULT_ATTACK_RANGE;
  return pickBestTarget(hero, units, {
    mode,
    range: attackSearchRange(mode, attackRange, hero.radius, stick !== undefined),
    lockedId,
    preferredId: mode === 'normal' || isRepeat ? selectedId : null,
    priority,
    attackDamage: self?.ad,
    attackRange,
  });
}

/** Units behind the hero will be farther away when the order arrives. */
function reachesOnTheMove(moment: Moment, target: InterpolatedUnit): boolean {
  const { hero, stick = { x: 0, y: 0 } } = moment;
  const isBehind =
    distanceBetween(hero, target) > 1 && (target.x - hero.x) * stick.x + (target.y - hero.y) * stick.y < 0;
  return reaches(moment, target, isBehind ? -16 : -2);
}
