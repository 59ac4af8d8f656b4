import type { GameClient } from '#client/game-client/game-client';
import { explainProtection } from '#client/game-client/orders/refusal-texts';
import { Chase } from '#client/game-client/touch/chase';
import { LOCK_ATTACK_SLACK } from '#client/touch-hud/layout/avatar-lock-orbs';
import {
  type AttackButtonMode,
  attackSearchRange,
  pickBestTarget,
} from '#client/touch-hud/targeting/attack-targets';
import type { Striker } from '#client/touch-hud/targeting/attack-timings';
import { isBusy, reaches } from '#client/touch-hud/targeting/ordered-blow';
import { bearingOf, isFoundWithin } from '#client/touch-hud/targeting/unit-order';
import { DEFAULT_ATTACK_RANGE } from '#client/touch-hud/touch-hud-snapshot';
import { distanceBetween } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import { isStructure } from '#core/model/unit-kinds';
import { givesUpBlow, type StickTurn } from '#shared/input/early-taps';
import { tell } from '#shared/text/translate';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { AttackUnitFlags } from '#shared/wire/command-record';
import { WireCommandType } from '#shared/wire/wire-enums';

const REPEAT_MS = 100;
const REPEAT_PAUSE_MS = 75;
/** From this deflection on, the joystick counts as steering. */
const STEERING = 0.12;
const FACING_SEC = 0.34;
const HINT_INTERVAL_MS = 1500;
const RING_COLORS: Record<AttackButtonMode, number> = {
  normal: 0xff6b5b,
  lasthit: 0x34d399,
  tower: 0xfbbf24,
};

/**
 * The three attack buttons. While the hero is being steered, it only attacks units within range and follows
 * nobody.
 */
export class TouchAttacks {
  heldMode: AttackButtonMode | null = null;
  /** The button that was tapped while the hero was busy, to be tried again when he is free. */
  waitingTap: AttackButtonMode | null = null;
  private readonly chase: Chase;
  private lastTryMs = -Infinity;
  private lastHintMs = -Infinity;

  constructor(private readonly client: GameClient) {
    this.chase = new Chase(client);
  }

  press(mode: AttackButtonMode): void {
    const { camera, indicators, session } = this.client;
    camera.endGlance();
    this.heldMode = mode;
    this.executeMobileAttackPress(mode, false);
    const hero = this.client.getLocalHeroRenderState();
    const detail = session.getSelfHeroHudDetail();
    if (hero?.alive && detail)
      indicators.setRangeRing(hero.x, hero.y, detail.attackRange + hero.radius, RING_COLORS[mode]);
  }

  release(): void {
    this.heldMode = null;
    if (this.client.camera.getMode() === 'mobile') this.client.indicators.setRangeRing(0, 0, undefined);
  }

  step(nowMs: number): void {
    const hero = this.client.getLocalHeroRenderState();
    const striker = hero && this.strikerOf(hero);
    this.client.touch.blow.step(striker, this.client.latestUnits, nowMs);
    const minion = striker && this.chase.takeMeant(striker, this.steering(), nowMs);
    if (hero?.alive && minion) this.order(hero, minion, true);
    if (nowMs - this.lastTryMs < REPEAT_MS) return;
    if (this.heldMode) this.executeMobileAttackPress(this.heldMode, true);
    else if (this.waitingTap) this.executeMobileAttackPress(this.waitingTap, false);
  }

  /** For whoever wants something else by now. */
  forgetTap(): void {
    this.waitingTap = null;
    this.chase.forget();
  }

  /** For a joystick that was turned since its last order. */
  turn(turn: StickTurn): void {
    const { latestUnitById, touch } = this.client;
    const hero = this.client.getLocalHeroRenderState();
    if (!hero) return;
    const target = this.waitingTap
      ? this.findTarget(hero, this.waitingTap, true)
      : latestUnitById.get(touch.blow.targetId);
    if (!givesUpBlow(turn, hero, target)) return;
    touch.blow.forget();
    this.waitingTap = null;
  }

  /** Used for an enemy that was just locked. */
  attackIfInRange(id: number): void {
    const hero = this.client.getLocalHeroRenderState();
    const unit = this.client.latestUnitById.get(id);
    if (!hero?.alive || !unit || unit.team === hero.team) return;
    const isSteered = this.steering() !== undefined;
    const reach = this.attackRange() + (isSteered ? hero.radius - 6 : LOCK_ATTACK_SLACK);
    if (isFoundWithin(hero, unit, reach)) this.order(hero, unit, isSteered);
  }

  private executeMobileAttackPress(mode: AttackButtonMode, isRepeat: boolean): void {
    const { client } = this;
    const nowMs = client.platform.now();
    this.lastTryMs = nowMs;
    // Another tap follows, so the last one did not mean the minion that it spared.
    if (!isRepeat) this.chase.forget();
    const tap = !isRepeat || this.waitingTap ? mode : null;
    this.waitingTap = null;
    const hero = client.getLocalHeroRenderState();
    if (!hero || client.isLocalHeroDead()) return;
    const steering = this.steering();
    if (steering && !this.isReadyOnTheMove(hero, nowMs, isRepeat)) {
      if (client.touch.blow.isNext(this.strikerOf(hero), nowMs)) this.waitingTap = tap;
      return;
    }
    const target = this.findTarget(hero, mode, isRepeat);
    if (target && mode === 'normal' && this.chase.passes(this.strikerOf(hero), target, steering)) {
      if (!isRepeat) this.chase.spare(target, nowMs);
    } else if (target && (!steering || this.reachesOnTheMove(hero, target, steering))) {
      if (mode !== 'normal' || client.touch.targets.lockedTargetId === null)
        client.touch.targets.selectBriefly(target.id, nowMs);
      if (mode !== 'normal' && !isRepeat) client.vibrate(8);
      client.units.triggerLocalFacingOverride(hero.id, bearingOf(hero, target), FACING_SEC, true);
      this.order(hero, target, steering !== undefined);
    } else if (mode === 'normal') {
      this.waitingTap = isBusy(hero) || client.session.leaps.isLeaping() ? tap : null;
      if (!this.waitingTap && !(isRepeat && steering))
        client.prediction.triggerLocalDryBasicAttack(steering && Math.atan2(steering.y, steering.x));
    } else if (!isRepeat && nowMs - this.lastHintMs >= HINT_INTERVAL_MS) {
      this.lastHintMs = nowMs;
      const [hint, durationMs] = this.whyNoTarget(hero, mode);
      client.mobileHud.showToast(hint, 'info', durationMs);
    }
  }

  private findTarget(
    hero: InterpolatedUnit,
    mode: AttackButtonMode,
    isRepeat: boolean,
  ): InterpolatedUnit | null {
    const { latestUnits, mobileHud, selectedTargetId, session, touch } = this.client;
    const attackRange = this.attackRange();
    return pickBestTarget(hero, latestUnits, {
      mode,
      range: attackSearchRange(mode, attackRange, hero.radius, this.steering() !== undefined),
      lockedId: touch.targets.lockedTargetId,
      preferredId: mode === 'normal' || isRepeat ? selectedTargetId : null,
      priority: mobileHud.displayConfig.targetPriority,
      attackDamage: session.getSelfHeroHudDetail()?.ad,
      attackRange,
    });
  }

  private isReadyOnTheMove(hero: InterpolatedUnit, nowMs: number, isRepeat: boolean): boolean {
    const { blow } = this.client.touch;
    const striker = this.strikerOf(hero);
    if (!blow.isReady(striker, nowMs)) return false;
    return !isRepeat || nowMs >= blow.nextAtMs(striker) + REPEAT_PAUSE_MS;
  }

  /** Units behind the hero will be farther away when the order arrives. */
  private reachesOnTheMove(hero: InterpolatedUnit, target: InterpolatedUnit, steering: Vec2): boolean {
    const distance = distanceBetween(hero, target);
    const isBehind = distance > 1 && (target.x - hero.x) * steering.x + (target.y - hero.y) * steering.y < 0;
    return reaches(this.strikerOf(hero), target, isBehind ? -16 : -2);
  }

  private whyNoTarget(hero: InterpolatedUnit, mode: 'lasthit' | 'tower'): [hint: string, durationMs: number] {
    const units = this.client.latestUnits;
    const range = attackSearchRange(mode, this.attackRange(), hero.radius, false);
    if (pickBestTarget(hero, units, { mode, range })) {
      return [mode === 'tower' ? '防御塔在射程外，靠近后攻击' : '小兵/野怪在射程外，靠近后攻击', 1200];
    }
    if (mode === 'lasthit') return ['附近无可攻击小兵/野怪', 1200];
    const shielded = units.filter(
      (unit) =>
        isStructure(unit) &&
        unit.turretInvulnerable &&
        unit.team !== hero.team &&
        isFoundWithin(hero, unit, range),
    );
    if (shielded.length === 0) return ['附近无可攻击防御塔', 1350];
    const { zh, en, durationMs } = explainProtection(shielded);
    return [tell(zh, en), durationMs];
  }

  private order(hero: InterpolatedUnit, target: InterpolatedUnit, isSteered: boolean): void {
    const flags = isSteered ? AttackUnitFlags.NO_CHASE : AttackUnitFlags.STICKY;
    const { platform, session, touch } = this.client;
    const striker = this.strikerOf(hero);
    this.client.sendCommand({ type: WireCommandType.AttackUnit, targetId: target.id, flags });
    this.chase.forget();
    const nowMs = platform.now();
    // Even a joystick that is only pushed after this would take the blow back.
    if (!reaches(striker, target, 0) || !touch.blow.isReady(striker, nowMs)) return;
    const { jitterMs } = session.getNetworkQuality();
    touch.blow.order(striker, target, { nowMs, jitterMs, answerDelayMs: session.getAnswerDelayMs() });
  }

  private steering(): Vec2 | undefined {
    return this.client.touch.movement.heldDirection(STEERING);
  }

  private attackRange(): number {
    return this.client.session.getSelfHeroHudDetail()?.attackRange ?? DEFAULT_ATTACK_RANGE;
  }

  private strikerOf(hero: InterpolatedUnit): Striker {
    return { hero, self: this.client.session.getSelfHeroHudDetail() };
  }
}
