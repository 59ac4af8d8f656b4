/*
 * Pays out gold when a turret or an inhibitor falls. Both entry points take one Destruction record
 * and pass it down through two ways of paying: one gives the full amount to each hero of the
 * winning team, the other splits a single amount among the enemy heroes close to the structure.
 * Both end in pay, which hands the mode's gold multiplier to grantGold. A turret's unbroken plates
 * are paid here too and then set to zero.
 */
import { grantGold } from '#core/combat/rewards';
import type { EventBus } from '#core/kernel/event-bus';
import { LANE_CONFIG } from '#core/lanes/lane-config';
import { hasPlating, sharesStructureGold } from '#core/lanes/structures/turret-plates';
import { TURRET_TIER_STATS } from '#core/lanes/structures/turret-stats';
import type { PlayTeam } from '#core/model/basics';
import { ECONOMY_CONFIG } from '#core/model/economy-config';
import type { ModeRules } from '#core/model/map-layout';
import type { GoldReason } from '#core/model/match-events';
import type { TurretData, Unit } from '#core/model/unit';

/** A destroyed structure, and what its rewards depend on. */
export interface Destruction {
  structure: Unit;
  killer: Unit | null;
  /** The team opposing the structure's, whoever dealt the last hit. */
  winners: PlayTeam;
  units: readonly Unit[];
  mode: ModeRules;
  timeSec: number;
  tick: number;
  events: EventBus;
}

export function payForTurret(fall: Destruction, data: TurretData, isFirst: boolean): void {
  const { mode, timeSec } = fall;
  const { plating, turret: bounties } = ECONOMY_CONFIG;
  const tier = TURRET_TIER_STATS[data.tier];
  payTeam(fall, tier.teamGold, 'tower_team');

  if (hasPlating(data, mode) && timeSec < plating.untilSec) {
    // The count is still unset if stepPlating has not run for this turret, so a full set is
    // assumed. Once it is zero, a second call would find no plates to pay for.
    const plates = data.platesRemaining ?? plating.count;
    data.platesRemaining = 0;
    payNearby(fall, plating.gold * plates, 'turret_plate');
  }
  if (isFirst) payNearby(fall, bounties.firstTowerBonus, 'first_tower_local');
  const tier2Bonus = data.lane === 'mid' ? bounties.midTier2Bonus : bounties.sideTier2Bonus;
  payNearby(fall, data.tier === 'T2' ? tier2Bonus : tier.killerGold, 'tower_lasthit');
}

export function payForInhibitor(fall: Destruction): void {
  payTeam(fall, LANE_CONFIG.inhibitor.goldTeam, 'inhibitor_team');
}

/** Pays every hero of the team, including dead ones. */
function payTeam(fall: Destruction, amount: number, reason: GoldReason): void {
  for (const unit of fall.units) {
    if (unit.kind === 'hero' && unit.team === fall.winners) pay(fall, unit, amount, reason);
  }
}

/** Shared among nearby heroes. If there are none, a hero who dealt the last hit gets all of it. */
function payNearby(fall: Destruction, amount: number, reason: GoldReason): void {
  const { units, structure, killer, winners } = fall;
  const nearby = units.filter((unit) => sharesStructureGold(unit, structure));
  if (nearby.length > 0) {
    // Each share is rounded, so the sum can differ from the amount: 250 among three heroes gives
    // 83 each, 249 in all.
    const share = Math.round(amount / nearby.length);
    for (const hero of nearby) pay(fall, hero, share, reason);
  } else if (killer?.kind === 'hero' && killer.team === winners) {
    // Only kind and team are checked, so a killer who is dead or far away is still paid.
    pay(fall, killer, amount, reason);
  }
}

function pay(
  { events, tick, timeSec, mode }: Destruction,
  hero: Unit,
  amount: number,
  reason: GoldReason,
): void {
  grantGold(hero, amount, reason, events, tick, timeSec, mode.goldMult);
}
