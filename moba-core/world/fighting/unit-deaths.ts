/*
 * Distributes what follows from a death in the world. `handleUnitDeath` first tells nearby heroes,
 * then branches by the kind of victim: heroes get their skills reset and trigger takedown effects,
 * minions pay gold and experience, structures and monsters are passed to their systems, and wards
 * leave the vision system. Minion and monster kills share `rewardKill` for the killer's item, rune
 * and hero effects. Spirit fruit units leave before all of this.
 */
import { grantGold, grantXp, isInXpRange, xpShareFactor } from '#core/combat/rewards';
import { isMatchHero } from '#core/combat/unit-death';
import { applyItemTakedownPassives } from '#core/content/items/takedown-passives';
import {
  applyRuneKillEffects,
  applyRuneTakedownEffects,
  countNearbyDeath,
} from '#core/content/runes/rune-triggers';
import { distSq } from '#core/kernel/geometry';
import { isSpiritFruitPlant, isSpiritFruitUnit } from '#core/lanes/pickups/spirit-fruit';
import { SKILL_KEYS } from '#core/model/basics';
import type { DamageRequest } from '#core/model/damage';
import type { MinionData } from '#core/model/minions';
import type { Unit, WardData } from '#core/model/unit';
import { WARD_KILL_GOLD } from '#core/vision/vision-config';
import { putSkillInSlot } from '#core/world/hero-forms';
import type { MatchWorld } from '#core/world/match-world';
import { reportWardEnd } from '#core/world/orders/place-ward';
import { closeRecastWindow } from '#core/world/orders/skill-costs';
import { endRespawnsInFinalRing } from '#core/world/royale-survivors';
import { getSpiritFruitCallbacks } from '#core/world/system-callbacks';

const NEARBY_DEATH_RADIUS = 1800;
const ARAM_MINION_SHARE_GOLD = 6;
const FARSIGHT_WARD_GOLD = 15;

/**
 * The world's part of processing a death. Combat rules have already determined the killer and given rewards
 * for heroes; the killer may also be a turret, a monster or nobody.
 */
export function handleUnitDeath(
  world: MatchWorld,
  victim: Unit,
  killer: Unit | null,
  assisters: readonly Unit[],
  request?: DamageRequest,
): void {
  // Checked before the kind of unit, so these units neither count as a nearby death nor reach the
  // rewards below.
  if (isSpiritFruitUnit(victim)) {
    if (isSpiritFruitPlant(victim)) harvestPlant(world, victim, killer);
    return;
  }
  if (victim.kind !== 'ward' && victim.kind !== 'flag') tellHeroesNearby(world, victim);

  switch (victim.kind) {
    case 'hero':
      if (isMatchHero(victim)) onHeroDeath(world, victim, killer, assisters, request);
      break;
    case 'minion':
      if (victim.minionData) onMinionDeath(world, victim, victim.minionData, killer);
      break;
    case 'turret':
    case 'inhibitor':
    case 'nexus':
      onStructureDeath(world, victim, killer);
      break;
    case 'monster':
      onMonsterDeath(world, victim, killer, request?.sourceKey);
      break;
    case 'ward':
      if (victim.wardData) onWardDeath(world, victim, victim.wardData, killer);
      break;
    default:
      break;
  }
}

function harvestPlant(world: MatchWorld, plant: Unit, killer: Unit | null): void {
  world.spiritFruit.onPlantHarvested(
    plant,
    killer,
    world.timeSec,
    world.rng.jungle,
    getSpiritFruitCallbacks(world),
  );
}

function tellHeroesNearby(world: MatchWorld, victim: Unit): void {
  // The victim's team isn't compared, so deaths of allies, enemies and neutral units all count.
  for (const hero of world.heroes) {
    if (!hero.alive) continue;
    if (distSq(hero.x, hero.y, victim.x, victim.y) <= NEARBY_DEATH_RADIUS * NEARBY_DEATH_RADIUS) {
      countNearbyDeath(hero);
    }
  }
}

function onHeroDeath(
  world: MatchWorld,
  victim: Unit,
  killer: Unit | null,
  assisters: readonly Unit[],
  request: DamageRequest | undefined,
): void {
  const now = world.timeSec;
  victim.customState._lastKillerId = killer?.id;
  restoreBaseSkills(victim, now);
  if (world.royaleZone) endRespawnsInFinalRing(world.royaleZone, victim);
  // Only the first team found is kept. A null result leaves the field open, so a later death can
  // still decide it.
  world.firstBloodTeam ??= firstBloodTeamOf(killer, request);

  // Items handle killer and assisters in one call; runes and hero passives are called per hero,
  // with a flag that tells the killer from an assister.
  applyItemTakedownPassives(killer, victim, assisters, now);
  if (killer?.kind === 'hero') {
    applyRuneTakedownEffects(killer, victim, true, now);
    killer.heroDef?.passive?.onTakedown?.(world, killer, victim, true);
  }
  for (const assister of assisters) {
    applyRuneTakedownEffects(assister, victim, false, now);
    assister.heroDef?.passive?.onTakedown?.(world, assister, victim, false);
  }
}

/** In a duel, any killer counts, including turrets and minions, but a death without one does not end it. */
function firstBloodTeamOf(killer: Unit | null, request: DamageRequest | undefined): 'blue' | 'red' | null {
  // If nobody is credited, the source of the final damage stands in. Neutral sources, such as
  // monsters, decide nothing.
  const team = (killer ?? request?.source)?.team;
  return team === undefined || team === 'neutral' ? null : team;
}

/** Resets forms and recasts; the cooldowns of the skills continue. */
function restoreBaseSkills(victim: Unit, now: number): void {
  const definition = victim.heroDef;
  if (!victim.skills || !definition) return;
  for (const key of SKILL_KEYS) {
    const skill = victim.skills[key];
    const baseSkill = definition.skills[key];
    // An open recast window has to be closed, not just have its skill swapped, because its
    // fallback cooldown must carry over: one that ends at second 6 leaves 6 seconds after a death
    // at second 0.
    if (skill.recastKey) closeRecastWindow(skill, baseSkill, now);
    else if (skill.def !== baseSkill) putSkillInSlot(skill, baseSkill);
  }
}

function onMinionDeath(world: MatchWorld, victim: Unit, data: MinionData, killer: Unit | null): void {
  const { events, tick, timeSec, mode } = world;
  const rewardedTeam = victim.team === 'blue' ? 'red' : 'blue';
  // A last hit by a turret, a minion or the victim's own side pays no gold, but the experience
  // below is shared all the same.
  if (killer?.kind === 'hero' && killer.team === rewardedTeam) {
    grantGold(killer, data.goldReward, 'minion_lasthit', events, tick, timeSec, mode.goldMult);
    killer.cs++;
    rewardKill(world, killer, victim);
  }

  // Counted in a pass of its own, because each share depends on the final number of heroes.
  let sharers = 0;
  for (const hero of world.heroes) if (sharesMinion(hero, victim, rewardedTeam)) sharers++;
  if (sharers === 0) return;
  const xp = data.xpReward * xpShareFactor(sharers);
  for (const hero of world.heroes) {
    if (!sharesMinion(hero, victim, rewardedTeam)) continue;
    if (mode.id === 'aram' && hero !== killer) {
      // Added directly, so the mode's gold factor doesn't apply and the total has to be raised by
      // hand. The killer is left out, having received the full reward above.
      hero.gold += ARAM_MINION_SHARE_GOLD;
      hero.totalGoldEarned += ARAM_MINION_SHARE_GOLD;
    }
    grantXp(hero, xp, events, tick, timeSec, mode.xpMult);
  }
}

function sharesMinion(hero: Unit, victim: Unit, team: 'blue' | 'red'): boolean {
  // The killer gets no exception: a last hit from out of range earns gold but no experience.
  return hero.alive && hero.team === team && isInXpRange(hero, victim.x, victim.y);
}

function onStructureDeath(world: MatchWorld, victim: Unit, killer: Unit | null): void {
  // The ruins of a turret still block movement.
  if (victim.kind !== 'turret') world.navGrid.removeStructureObstacle(victim.id);
  world.structures.onStructureDestroyed(
    victim,
    killer,
    world.units,
    world.timeSec,
    world.tick,
    world.events,
    (winner, reason) => world.declareWinner(winner, reason),
  );
}

function onMonsterDeath(
  world: MatchWorld,
  victim: Unit,
  killer: Unit | null,
  sourceKey: string | undefined,
): void {
  const { timeSec, tick, units, events, vision } = world;
  world.jungle.onMonsterDeath(victim, killer, timeSec, tick, units, events, vision, sourceKey);
  // The jungle system hears of every monster death, with or without a killer; these personal
  // effects need a hero.
  if (killer?.kind === 'hero') rewardKill(world, killer, victim);
}

function rewardKill(world: MatchWorld, killer: Unit, victim: Unit): void {
  // The assister list is empty because kills of minions and monsters credit the killer alone.
  applyItemTakedownPassives(killer, victim, [], world.timeSec);
  applyRuneKillEffects(killer, victim);
  killer.heroDef?.passive?.onKill?.(world, killer, victim);
}

function onWardDeath(world: MatchWorld, ward: Unit, data: WardData, killer: Unit | null): void {
  const { events, tick, timeSec } = world;
  world.vision.unregisterWard(data.ownerId, ward.id, data.kind);
  // The ward no longer gives sight, so vision has to be worked out again.
  world.visionDirty = true;
  let gold = 0;
  if (killer?.kind === 'hero' && killer.team !== ward.team) {
    const worth = data.kind === 'farsight' ? FARSIGHT_WARD_GOLD : WARD_KILL_GOLD;
    // The factor is fixed at 1, so ward gold is the same in every mode. The returned amount goes
    // into the report below, which shows 0 if no enemy hero made the kill.
    gold = grantGold(killer, worth, 'ward_kill', events, tick, timeSec, 1);
    applyItemTakedownPassives(killer, ward, [], timeSec);
  }
  world.vision.awardWardKillVisionScore(ward, killer, timeSec, world.getUnit);
  reportWardEnd(world, ward, 'killed', killer?.id ?? null, gold);
}
