/*
 * Decides whether an order of the local hero is shown before the match answers, and records what
 * was shown: the order's number, a deadline and whether the match has reported it. Attacks and
 * casts have one record each. The order is sent first because the record needs its number; later a
 * refusal, a move or a report finds the record and cancels or confirms it. Until the deadline, the
 * records also adjust the units that come from the match. Attacks without a target leave no record
 * and keep their own interval.
 */
import { getHeroAudioCue } from '#client/battle-audio/hero-sound-cues';
import { MELEE_RANGE, meleeSlashRadiusM } from '#client/game-client/events/hit-effects';
import type { GameClient } from '#client/game-client/game-client';
import {
  facingToward,
  isInAttackRange,
  judgeCastAim,
  mayAttack,
  mayCast,
  maySwing,
} from '#client/game-client/orders/likely-actions';
import { computeLocalAaTimings, USUAL_ATTACK_SPEED } from '#client/hands/attack-timings';
import { skillInSlot } from '#client/targeting/skill-control-specs';
import { castBlocksAutoAttack } from '#core/combat/auto-attacks';
import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import { clamp } from '#core/kernel/geometry';
import { SKILL_KEYS } from '#core/model/basics';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import type { WireCastTarget } from '#shared/wire/command-record';
import { AnimState, isAttackState, isCastState } from '#shared/wire/wire-enums';

/** The attack speed for which attack clips are made. */
const CLIP_ATTACK_SPEED = 0.65;
const FACING_SEC = { attack: 0.38, cast: 0.42, dryAttack: 0.45 };
/**
 * Below this speed, a hero whose state is still Run is shown standing during a predicted cast.
 * With vx and vy of 15 each, the speed is about 21, so he stands.
 */
const STANDING_SPEED = 25;
/** Their missiles start at the tip of the weapon, at the end of the windup. */
const MUZZLE_HEROES: ReadonlySet<string> = new Set(['vagner', 'lyra']);

/**
 * An action is live until its deadline, and awaited while it is live and not yet reported. Records
 * aren't cleared when they expire, so questions about the present must go through isLive or
 * isAwaited.
 */
interface PredictedAction {
  seq: number;
  untilMs: number;
  /** Whether the match has already reported the predicted action. */
  consumedEvent: boolean;
}

/**
 * Shows attacks and casts of the player's hero immediately when the match will probably accept them, and
 * cancels the animation if it does not. Only affects the display, not the orders. Uses the platform's
 * clock.
 */
export class ActionPrediction {
  /**
   * Works together with the hands' readyAtMs, and the later of the two counts. Zero removes this
   * limit but not the other.
   */
  private nextPredictedAaReadyAtMs = 0;
  /**
   * With -Infinity, the first swing is not too early, whatever the clock shows.
   */
  private lastDryAttackMs = -Infinity;
  private predictedAa: PredictedAction | undefined;
  private predictedCast: (PredictedAction & { slot: number }) | undefined;

  constructor(private readonly client: GameClient) {}

  isActionLive(nowMs: number): boolean {
    return isLive(this.predictedAa, nowMs) || isLive(this.predictedCast, nowMs);
  }

  tryPredictLocalAttackVisual(targetId: number, seq: number, nowMs: number): void {
    const { session, units, latestUnitById } = this.client;
    const hero = this.client.getLocalHeroRenderState();
    const target = latestUnitById.get(targetId);
    const readyAtMs = Math.max(this.client.touch.hands.blow.readyAtMs, this.nextPredictedAaReadyAtMs);
    if (!hero || !target || nowMs < readyAtMs || !mayAttack(hero)) return;
    // A cast blocks swings for its whole hold, even after its report, but an attack blocks the
    // next one only until its windup is reported.
    if (isLive(this.predictedCast, nowMs) || isAwaited(this.predictedAa, nowMs)) return;
    const self = session.getSelfHeroHudDetail();
    if (target.team === session.getViewerTeam() || !isInAttackRange(hero, target, self)) return;

    const facing = facingToward(hero, target);
    const { periodSec, windupSec, speed } = computeLocalAaTimings({ hero, self });
    units.triggerLocalFacingOverride(hero.id, facing, FACING_SEC.attack, true);
    // At 1.3 attacks per second the clip runs at double speed; at 2.6 the quotient would be 4 and
    // is cut to 3.5.
    units.triggerAttackAnimation(hero.id, clamp(speed / CLIP_ATTACK_SPEED, 0.3, 3.5));
    this.nextPredictedAaReadyAtMs = nowMs + Math.round(1000 * periodSec);
    // The record must outlast the windup and the way back of the answer. A windup of 0.3 s and a
    // delay of 100 ms give 560 ms; with 0.2 s and 40 ms the sum is 400, so the minimum of 420
    // applies.
    const holdMs = Math.max(420, Math.round(1000 * windupSec + session.getAnswerDelayMs() + 160));
    this.predictedAa = { seq, untilMs: nowMs + holdMs, consumedEvent: false };
  }

  tryPredictLocalSkillCastVisual(
    { slot, target }: { slot: number; target: WireCastTarget },
    seq: number,
    nowMs: number,
  ): void {
    const { session, units, latestUnitById } = this.client;
    const hero = this.client.getLocalHeroRenderState();
    if (!hero || isAwaited(this.predictedCast, nowMs)) return;
    const detail = session.getSelfHeroHudDetail();
    const skill = sharedHeroRegistry.get(hero.heroId ?? '')?.skills[SKILL_KEYS[slot]!];
    if (!mayCast(hero, { slot, skill, detail })) return;
    const aim = judgeCastAim(hero, target, { ...skillInSlot(hero, detail, slot), unitById: latestUnitById });
    const isStriking = isAttackState(hero.animState) || isAwaited(this.predictedAa, nowMs);
    // During a swing, a known skill is shown only if it blocks auto attacks. Otherwise its clip
    // would cut off a blow that still lands.
    if (!aim || (isStriking && skill && !castBlocksAutoAttack(skill))) return;

    // Skills with a cast time don't free the next attack here, but in confirmCast, when the match
    // reports them.
    if (skill?.resetsAA && skill.castTime <= 0) this.nextPredictedAaReadyAtMs = 0;
    if (Number.isFinite(aim.facing))
      units.triggerLocalFacingOverride(hero.id, aim.facing, FACING_SEC.cast, true);
    units.triggerCastAnimation(hero.id, SKILL_KEYS[slot] === 'R', slot);
    // Dropped without cancelling, since the cast clip has already replaced the swing. A late
    // refusal of that attack then finds no record and can't disturb the cast.
    this.predictedAa = undefined;
    // A delay of 100 ms gives 250, so 400 applies; a delay of 300 ms gives 450.
    const holdMs = Math.max(400, Math.round(session.getAnswerDelayMs() + 150));
    this.predictedCast = { seq, slot, untilMs: nowMs + holdMs, consumedEvent: false };
  }

  /**
   * An attack without a target, at the given angle or in the hero's direction. Returns whether it is shown.
   */
  triggerLocalDryBasicAttack(angle = NaN): boolean {
    const { audio, platform, session, units } = this.client;
    audio.unlock();
    const hero = this.client.getLocalHeroRenderState();
    const nowMs = platform.now();
    const { attackSpeed = USUAL_ATTACK_SPEED, attackRange = 220 } = session.getSelfHeroHudDetail() ?? {};
    const speed = clamp(attackSpeed, 0.55, 2.8);
    // An attack speed of 1.25 gives 800 ms. The clamp keeps the interval between 357 and 1818 ms.
    const intervalMs = Math.round(1000 / speed);
    if (
      !hero ||
      !maySwing(hero) ||
      nowMs < this.client.touch.hands.blow.readyAtMs ||
      nowMs - this.lastDryAttackMs < intervalMs
    )
      return false;
    // Set only when a swing is shown, so that impatient presses don't push the next one further
    // away.
    this.lastDryAttackMs = nowMs;
    const facing = Number.isFinite(angle) ? angle : hero.facing;
    units.triggerLocalFacingOverride(
      hero.id,
      facing,
      Math.min(FACING_SEC.dryAttack, intervalMs / 1000),
      true,
    );
    units.triggerAttackAnimation(hero.id, Math.max(1, speed));
    this.showDryAttack(hero, facing, attackRange);
    audio.playSfx(getHeroAudioCue(hero.heroId, 'aa'), hero);
    return true;
  }

  /** Called when the hero was ordered to move or stop instead. */
  withdrawAttack(): void {
    // Once the windup is reported, the blow has been struck: the clip plays on and the wait for
    // the next attack stays.
    if (isAwaited(this.predictedAa, this.client.platform.now())) this.takeAttackBack();
    this.predictedAa = undefined;
  }

  /** Called when the match has refused the order with this number. */
  withdrawOrder(seq: number): void {
    // Deliberately without a look at the deadline, so a late refusal still cancels. The comparison
    // must be exact, because 0 is a valid order number.
    if (this.predictedAa?.seq === seq) this.takeAttackBack();
    if (this.predictedCast?.seq !== seq) return;
    this.predictedCast = undefined;
    this.cancelPredictedUnitActionVisual('cast');
  }

  /** Called when the match has reported the end of the hero's windup. */
  confirmAttack(): void {
    // The record stays live until its deadline, so late units still don't restart the swing, but a
    // move no longer takes it back.
    if (this.predictedAa) this.predictedAa.consumedEvent = true;
  }

  /** Called when the match reports a cast of the hero. Returns whether the cast has already been shown. */
  confirmCast(slot: number): boolean {
    const heroId = this.client.getLocalHeroRenderState()?.heroId ?? '';
    // Done before the record is examined, since a cast that wasn't predicted frees the next attack
    // too.
    if (sharedHeroRegistry.get(heroId)?.skills[SKILL_KEYS[slot]!].resetsAA) this.nextPredictedAaReadyAtMs = 0;
    const cast = this.predictedCast;
    if (cast?.slot !== slot || cast.consumedEvent) return false;
    // A second report for the same slot returns false and thus counts as a new cast.
    cast.consumedEvent = true;
    return true;
  }

  /**
   * Prevents the delayed report of an action from starting its animation again. Returns the same list, or a
   * copy with a modified hero.
   */
  prepareUnitsForPredictedVisualSync(units: InterpolatedUnit[], nowMs: number): InterpolatedUnit[] {
    const hero = this.client.getLocalHeroRenderState();
    if (!hero || !this.isActionLive(nowMs)) return units;
    const isAttackLive = isLive(this.predictedAa, nowMs);
    const record = this.client.units.records.get(hero.id);
    if (
      record &&
      ((isAttackLive && isAttackState(hero.animState)) ||
        (isLive(this.predictedCast, nowMs) && isCastState(hero.animState)))
    )
      record.lastAnimState = hero.animState;
    // A live attack makes a running hero stand in any case; a cast alone does so only if he is
    // hardly moving, since some casts happen on the run.
    if (hero.animState !== AnimState.Run || !(isAttackLive || Math.hypot(hero.vx, hero.vy) < STANDING_SPEED))
      return units;
    return units.map((unit) => (unit.id === hero.id ? { ...unit, animState: AnimState.Idle } : unit));
  }

  private showDryAttack({ id, heroId = '', x, y }: InterpolatedUnit, angle: number, range: number): void {
    const { units, vfx } = this.client;
    const blow = { heroId, coreX: x, coreY: y, angle };
    if (range <= MELEE_RANGE) {
      vfx.spawnAttackSlash({ ...blow, unitId: id, radiusM: meleeSlashRadiusM(range), isCrit: false });
      return;
    }
    // For other heroes this is false, and spreading false adds no fields.
    const muzzle = MUZZLE_HEROES.has(heroId) && {
      getMuzzlePos: () => units.getUnitMuzzleWorldPosition(id),
      releaseDelay: units.getAttackReleaseDelay(id),
    };
    vfx.spawnDryRangedShot({ ...blow, rangeCore: range, ...muzzle });
  }

  private takeAttackBack(): void {
    this.predictedAa = undefined;
    // Without this, the next press would wait a full attack period for a blow that was not struck.
    this.nextPredictedAaReadyAtMs = 0;
    this.cancelPredictedUnitActionVisual('attack');
  }

  private cancelPredictedUnitActionVisual(kind: 'attack' | 'cast'): void {
    const { session, units } = this.client;
    units.cancelActionVisual(session.getLocalHeroId(), kind);
    // The facing was overridden together with the clip, so it must be released with it, or the
    // hero would go on looking at the target.
    units.clearLocalFacingOverride(session.getLocalHeroId());
  }
}

function isLive(action: PredictedAction | undefined, nowMs: number): boolean {
  return action !== undefined && nowMs < action.untilMs;
}

function isAwaited(action: PredictedAction | undefined, nowMs: number): boolean {
  return isLive(action, nowMs) && !action?.consumedEvent;
}
