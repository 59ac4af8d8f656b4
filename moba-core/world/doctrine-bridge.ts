/*
 * Links the match to `world.minionDoctrine` in both directions. Match events pass through
 * `payForEvent`, which works out the earning team and amount and adds the essence. Player orders
 * are checked against the current commanders and handed on, and the notices they cause return to
 * the match as events. Orders and snapshots both sync the commanders first, so neither relies on
 * an earlier election.
 */
import { isInDoctrineBaseZone } from '#core/lanes/commander/doctrine-model';
import type { PlayTeam } from '#core/model/basics';
import type {
  DoctrineCommand,
  DoctrineCommandResult,
  DoctrineNotice,
  DoctrineTeamSnapshot,
} from '#core/model/doctrine';
import type { MatchEvent } from '#core/model/match-events';
import type { HeroRoleLookup } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import type { MatchWorld } from '#core/world/match-world';

/**
 * Connects the match with the support commander system: essence for a team's achievements, and the
 * commander's orders.
 */

const ESSENCE = {
  kill: 10,
  killBySupport: 30,
  assist: 25,
  wardPlaced: 10,
  wardKilled: 15,
  tower: 30,
  greatObjective: 55,
  objective: 35,
};

/** Gives spirit essence for match events. Must be called once, after the contest tracker has subscribed. */
export function bindMinionDoctrineRewards(world: MatchWorld): void {
  // Each call adds another subscriber, so binding twice would pay every event twice.
  world.events.subscribe((event) => payForEvent(world, event));
}

export function applyMinionDoctrineCommand(
  world: MatchWorld,
  playerId: string,
  command: DoctrineCommand,
): DoctrineCommandResult {
  const hero = world.getHeroByPlayerId(playerId);
  if (!hero) return { ok: false, reason: 'unknown_player' };
  // Synced before the checks below, so that permission is judged by the units and seats of this
  // moment.
  electSupportCommanders(world, world.units);
  const now = world.timeSec;
  const { isTrainingMode } = world.mode;
  const fountainPos = world.map.fountain;

  // The command comes from outside and may be malformed.
  if (command?.kind === 'config_session') {
    // Anything but a literal `true`, including a missing value, counts as closing.
    const isOpening = command.open === true;
    // Only opening has conditions. Closing succeeds for every known player, so a hero who has left
    // the base can still end the session.
    if (isOpening) {
      if (!world.minionDoctrine.canHeroCommand(hero, isTrainingMode)) {
        return { ok: false, reason: 'support_only' };
      }
      if (!isInDoctrineBaseZone(hero, fountainPos, isTrainingMode)) {
        return { ok: false, reason: 'must_be_in_base' };
      }
    }
    world.ai.setDoctrineConfigMode(playerId, isOpening, now);
    return { ok: true };
  }

  // Malformed orders get here too, because a missing command or an unknown kind fails the test
  // above; judging them is left to `applyCommand`. The activity is recorded even if the order is
  // then refused.
  world.ai.recordHumanActivity(playerId, now);
  return world.minionDoctrine.applyCommand(hero, command, {
    timeSec: now,
    nextWaveInSec: world.minions.getNextWaveInSec(now),
    fountainPos,
    isTrainingMode,
    onNotice: (notice) => emitDoctrineNotice(world, notice, world.tick, now),
  });
}

/**
 * Not a pure read: it syncs the commanders before it builds the snapshot.
 */
export function getMinionDoctrineSnapshot(world: MatchWorld, team: PlayTeam): DoctrineTeamSnapshot {
  electSupportCommanders(world, world.units);
  const now = world.timeSec;
  const { minions } = world;
  return world.minionDoctrine.getTeamSnapshot(
    team,
    now,
    minions.getNextWaveInSec(now),
    minions.getWaveNumber(),
  );
}

export function emitDoctrineNotice(
  world: MatchWorld,
  notice: DoctrineNotice,
  tick: number,
  timeSec: number,
): void {
  world.events.emit({
    type: 'MinionDoctrineUpdated',
    tick,
    timeSec,
    team: notice.team,
    actorId: notice.actorId,
    actorName: notice.actorName,
    lane: notice.lane,
    action: notice.action,
    summary: notice.summary,
    nextWaveSec: notice.nextWaveSec,
  });
}

export function electSupportCommanders(world: MatchWorld, units: readonly Unit[]): void {
  const { isTrainingMode, teamSize } = world.mode;
  world.minionDoctrine.syncSupportCommanders({
    units,
    getHeroRole: heroRoleLookup(world),
    isTrainingMode,
    teamSize,
  });
}

export function heroRoleLookup({ ai }: MatchWorld): HeroRoleLookup {
  // The seat is looked up at each call, so a stored lookup sees later role changes. Units without
  // a player have no role.
  return (hero) => (hero.playerId === undefined ? undefined : ai.getSeat(hero.playerId)?.role);
}

function payForEvent(world: MatchWorld, event: MatchEvent): void {
  switch (event.type) {
    case 'Kill': {
      const killer = playingUnit(world, event.killerId);
      if (killer?.kind !== 'hero' || world.getUnit(event.victimId)?.kind !== 'hero') return;
      // The support's amount replaces the normal one: 30 instead of 10, not 40.
      pay(world, killer.team, isSupport(world, killer) ? ESSENCE.killBySupport : ESSENCE.kill);
      return;
    }
    case 'Assist': {
      const assister = playingUnit(world, event.assisterId);
      // Assists by other roles pay nothing. A kill by a non-support with one support assisting
      // brings 10 + 25 = 35.
      if (assister?.kind === 'hero' && isSupport(world, assister)) pay(world, assister.team, ESSENCE.assist);
      return;
    }
    case 'WardPlace': {
      const owner = playingUnit(world, event.ownerId);
      if (owner && isSupport(world, owner)) pay(world, owner.team, ESSENCE.wardPlaced);
      return;
    }
    case 'WardDestroy': {
      // A ward that ends for another reason pays nobody.
      const killer = event.reason === 'killed' ? playingUnit(world, event.killerId) : undefined;
      if (killer && isSupport(world, killer)) pay(world, killer.team, ESSENCE.wardKilled);
      return;
    }
    case 'TowerDestroy':
      // `event.team` is the side that lost the tower, so the other side is paid whoever struck
      // last.
      pay(world, event.team === 'blue' ? 'red' : 'blue', ESSENCE.tower);
      return;
    case 'ObjectiveKill': {
      const isGreat = event.objectiveType === 'baron' || event.objectiveType === 'elder_dragon';
      if (event.killerTeam)
        pay(world, event.killerTeam, isGreat ? ESSENCE.greatObjective : ESSENCE.objective);
      return;
    }
    default:
      return;
  }
}

type PlayingUnit = Unit & { team: PlayTeam };

/**
 * Gives nothing for a null id, an unknown unit or a neutral one. Excluding neutral is what
 * justifies the cast to a unit with a playing team.
 */
function playingUnit(world: MatchWorld, id: number | null): PlayingUnit | undefined {
  const unit = id === null ? undefined : world.getUnit(id);
  return unit && unit.team !== 'neutral' ? (unit as PlayingUnit) : undefined;
}

function isSupport(world: MatchWorld, unit: Unit): boolean {
  // The fixed `false` stands for the training mode flag, so essence follows the same rule for
  // supports in training as in a normal match.
  return world.minionDoctrine.canHeroCommand(unit, false);
}

function pay(world: MatchWorld, team: PlayTeam, essence: number): void {
  world.minionDoctrine.addEssence(team, essence);
}
