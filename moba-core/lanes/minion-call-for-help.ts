/*
 * Turns allied minions on a unit that harmed one of their side. The attacker is screened once for
 * the whole call; then each minion must hear the call, be able to reach the attacker and not be
 * bound to an older call. Those that pass have their chase and attack state rewritten on the spot,
 * so their target has changed when the function returns.
 */
import { CALL_REACH } from '#core/lanes/minion-targeting';
import { isOutOfPlay, isTargetable } from '#core/model/crowd-control';
import type { MinionData } from '#core/model/minions';
import type { TeamVisibilityTest, TelemetrySink, UnitLookup } from '#core/model/systems';
import type { Unit } from '#core/model/unit';

export interface CallForHelpOptions {
  callRadius?: number;
  durationSec?: number;
  /** Only minions near the attacker respond, not those near the victim. */
  attackerProximityOnly?: boolean;
  /**
   * Needed to honour older calls: without it the earlier hero cannot be found and the new call
   * wins.
   */
  getUnit?: UnitLookup | undefined;
}

const CALL_RADIUS = 720;
const CALL_SEC = 3;
/**
 * A minion that already responds to a call changes to another hero only if that one is clearly closer
 * (squared distance).
 */
const CHANGE_OVER_SQ = 400;

/** Makes minions near a fight attack the hero that harmed an allied hero. Returns how many responded. */
export function minionCallForHelp(
  units: readonly Unit[],
  attacker: Unit,
  victim: Unit,
  now: number,
  telemetry: TelemetrySink | undefined,
  isTargetVisible: TeamVisibilityTest | undefined,
  options: CallForHelpOptions,
): number {
  const { team } = victim;
  if (attacker.team === team || !attacker.alive || team === 'neutral' || isOutOfPlay(attacker)) return 0;
  // Without a visibility test the attacker counts as seen.
  if (isTargetVisible && !isTargetVisible(team, attacker)) return 0;
  const callRadius = options.callRadius ?? CALL_RADIUS;
  const until = now + (options.durationSec ?? CALL_SEC);

  let alerted = 0;
  for (let i = 0; i < units.length; i++) {
    const minion = units[i]!;
    if (minion.kind !== 'minion' || !minion.alive || minion.team !== team) continue;
    const data = minion.minionData;
    if (!data || data.returningToLane) continue;
    const toAttackerSq = distanceSq(minion, attacker);
    // With the default radius, a minion 900 from the attacker but 600 from the victim hears the
    // call, unless only the attacker's surroundings count.
    const hears =
      toAttackerSq <= callRadius * callRadius ||
      (!options.attackerProximityOnly && distanceSq(minion, victim) <= callRadius * callRadius);
    const reach = CALL_REACH + minion.radius + attacker.radius;
    if (!hears || toAttackerSq > reach * reach) continue;

    // The same attacker again while the old call still runs. This prolongs the call, but is not
    // counted as a new one in the telemetry.
    const isRenewal = data.aggroHeroId === attacker.id && now < data.aggroHeroUntil;
    if (!isRenewal && staysWithOldCall(minion, data, toAttackerSq, now, isTargetVisible, options.getUnit)) {
      continue;
    }
    turnOn(minion, data, attacker, now, until, isRenewal);
    alerted++;
    if (!isRenewal) telemetry?.incEnv('minionP1Aggros');
  }
  if (alerted > 0 && telemetry?.enabled) {
    telemetry.log(now, 'minion', 'Call-for-help P1 hero aggro triggered', {
      team,
      unitId: attacker.id,
      data: {
        alertedMinions: alerted,
        victimId: victim.id,
        attackerOnly: options.attackerProximityOnly === true,
      },
    });
  }
  return alerted;
}

function distanceSq(a: Unit, b: Unit): number {
  const dx = b.x - a.x;
  const dy = b.y - a.y;
  return dx * dx + dy * dy;
}

function staysWithOldCall(
  minion: Unit,
  data: MinionData,
  toAttackerSq: number,
  now: number,
  isTargetVisible: TeamVisibilityTest | undefined,
  getUnit: UnitLookup | undefined,
): boolean {
  // An old call binds only while it runs and its hero can still be targeted and seen.
  if (data.aggroHeroId === null || now >= data.aggroHeroUntil) return false;
  const hero = getUnit?.(data.aggroHeroId);
  if (!hero || !isTargetable(hero)) return false;
  if (isTargetVisible && !isTargetVisible(minion.team, hero)) return false;
  // The margin applies to squared distances, so it shrinks with range: if the old hero is 100
  // away, the new one must be nearer than the root of 9600, about 98.
  return toAttackerSq >= distanceSq(minion, hero) - CHANGE_OVER_SQ;
}

function turnOn(
  minion: Unit,
  data: MinionData,
  attacker: Unit,
  now: number,
  until: number,
  isRenewal: boolean,
): void {
  // Kept if already set, so drift is measured from where the chase first began, even after a
  // change of hero.
  data.aggroOriginX ??= minion.x;
  data.aggroOriginY ??= minion.y;
  data.aggroHeroId = attacker.id;
  // A short call does not cut a longer one that is still running.
  data.aggroHeroUntil = Math.max(data.aggroHeroUntil, until);
  // A renewal leaves this time alone; otherwise repeated calls would keep restarting the clock of
  // a fruitless chase.
  if (!isRenewal || data.aggroLastAttackAt === undefined) data.aggroLastAttackAt = now;
  if (data.leashIgnoreHeroId === attacker.id) {
    data.leashIgnoreHeroId = undefined;
    data.leashIgnoreUntil = 0;
  }
  const { autoAttack } = minion;
  if (autoAttack.targetId !== attacker.id) {
    // A blow being wound up was meant for the old target, so it is broken off.
    if (autoAttack.phase === 'windup') {
      autoAttack.phase = 'idle';
      autoAttack.phaseRemaining = 0;
    }
    autoAttack.targetId = attacker.id;
  }
  data.retargetTimer = 0;
}
