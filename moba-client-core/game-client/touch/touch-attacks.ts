/*
 * Carries the attack buttons from press to feedback. A press marks the button as held and hands
 * its mode to touch.hands; show takes the arguments of the surface's onAttack callback and turns
 * the outcome into a facing, a selection, a dry swing or a hint. The only state kept here is the
 * time of the last hint. An enemy that was just locked is struck directly, without a mode.
 */
import type { GameClient } from '#client/game-client/game-client';
import { FACING_SEC } from '#client/game-client/orders/order-feedback';
import { explainProtection } from '#client/game-client/orders/refusal-texts';
import { reaches, searchRange } from '#client/hands/attack-choice';
import type { Surface } from '#client/hands/hands';
import type { Moment } from '#client/hands/moment';
import { type AttackButtonMode, pickBestTarget } from '#client/targeting/attack-targets';
import { bearingOf, isFoundWithin } from '#client/targeting/unit-order';
import { LOCK_ATTACK_SLACK } from '#client/touch-hud/layout/avatar-lock-orbs';
import { distanceBetween } from '#core/kernel/geometry';
import { isStructure } from '#core/model/unit-kinds';
import { tell } from '#shared/text/translate';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

const HINT_INTERVAL_MS = 1500;
const RING_COLORS: Record<AttackButtonMode, number> = {
  normal: 0xff6b5b,
  lasthit: 0x34d399,
  tower: 0xfbbf24,
};

/** What the three attack buttons do and show. */
export class TouchAttacks {
  private lastHintMs = -Infinity;

  constructor(private readonly client: GameClient) {}

  /**
   * The button counts as held before the attack runs. The ring adds the hero's radius to the
   * attack range, so 500 and 30 give 530.
   */
  press(mode: AttackButtonMode): void {
    const { camera, indicators, touch } = this.client;
    camera.endGlance();
    touch.hands.held = mode;
    touch.hands.attack(mode);
    const { hero, self } = touch.hands.moment() ?? {};
    if (hero?.alive && self)
      indicators.setRangeRing(hero.x, hero.y, self.attackRange + hero.radius, RING_COLORS[mode]);
  }

  release(): void {
    const { camera, indicators, touch } = this.client;
    touch.hands.held = null;
    // In other camera modes the ring stays as it is.
    if (camera.getMode() === 'mobile') indicators.setRangeRing(0, 0, undefined);
  }

  show(...[moment, target, { mode, isRepeat }]: Parameters<Required<Surface>['onAttack']>): void {
    const { client } = this;
    const { hero, stick, lockedId } = moment;
    const nowMs = client.platform.now();
    if (target) {
      // Also toward one to whom he has to walk first.
      client.units.triggerLocalFacingOverride(hero.id, bearingOf(hero, target), FACING_SEC, true);
      // While an enemy is locked, a normal attack leaves the selection alone, so the lock stays on
      // display.
      if (mode !== 'normal' || lockedId === null) client.touch.targets.selectBriefly(target.id, nowMs);
      if (mode !== 'normal' && !isRepeat) client.vibrate(8);
    } else if (mode === 'normal') {
      // With the stick deflected, a held button swings at nothing only on the first press. Without
      // it, repeats swing too, and no direction is passed.
      if (!isRepeat || !stick)
        client.prediction.triggerLocalDryBasicAttack(stick && Math.atan2(stick.y, stick.x));
    } else if (!isRepeat && nowMs - this.lastHintMs >= HINT_INTERVAL_MS) {
      this.lastHintMs = nowMs;
      const [hint, durationMs] = whyNoTarget(moment, mode);
      client.mobileHud.showToast(hint, 'info', durationMs);
    }
  }

  /** Used for an enemy that was just locked. */
  attackIfInRange(id: number): void {
    const { latestUnitById, touch } = this.client;
    const moment = touch.hands.moment();
    const unit = latestUnitById.get(id);
    if (!moment?.hero.alive || !unit?.alive || !unit.visible || unit.team === moment.hero.team) return;
    const isSteered = moment.stick !== undefined;
    // While steering, the enemy must be a little inside the reach, since the hero keeps moving.
    if (reaches(moment, unit, isSteered ? -6 : LOCK_ATTACK_SLACK - moment.hero.radius))
      touch.hands.strike(unit, isSteered);
  }
}

/** Units behind the hero will be farther away when the order arrives. */
export function mayReach(moment: Moment, target: InterpolatedUnit): boolean {
  // Without a stick, ahead is 0 and the margin stays at -2. With the stick at (1, 0), a target 100
  // to the left gives ahead = -100 and the stricter -16.
  const { hero, stick = { x: 0, y: 0 } } = moment;
  const ahead = (target.x - hero.x) * stick.x + (target.y - hero.y) * stick.y;
  return reaches(moment, target, ahead < 0 && distanceBetween(hero, target) > 1 ? -16 : -2);
}

function whyNoTarget(moment: Moment, mode: 'lasthit' | 'tower'): [hint: string, durationMs: number] {
  const { hero, units } = moment;
  const range = searchRange(moment, mode, false);
  if (pickBestTarget(hero, units, { mode, range })) {
    return [mode === 'tower' ? '防御塔在射程外，靠近后攻击' : '小兵/野怪在射程外，靠近后攻击', 1200];
  }
  if (mode === 'lasthit') return ['附近无可攻击小兵/野怪', 1200];
  // Only the tower mode gets here: enemy structures that are near but invulnerable explain why
  // nothing was attacked.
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
