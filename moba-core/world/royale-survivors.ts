import { LAST_STAND_PHASE_INDEX } from '#core/map/royale-ring';
import type { PlayTeam } from '#core/model/basics';
import type { RoyaleZone } from '#core/model/map-layout';
import type { Unit } from '#core/model/unit';
import type { MatchWorld } from '#core/world/match-world';

/*
 * The end of the shrinking-ring mode. In the last phase heroes do not respawn, and the last team with a
 * living hero wins.
 */

export function endRespawnsInFinalRing(ring: RoyaleZone, victim: Unit): void {
  if (ring.phaseIndex >= LAST_STAND_PHASE_INDEX) victim.respawnAt = 0;
}

export function checkRoyaleSurvivors(world: MatchWorld, ring: RoyaleZone): void {
  if (ring.phaseIndex < LAST_STAND_PHASE_INDEX) return;
  const isBlueOut = isTeamOut(world, 'blue');
  const isRedOut = isTeamOut(world, 'red');
  if (!isBlueOut && !isRedOut) return;
  const winner = isBlueOut && isRedOut ? breakTie(world) : isBlueOut ? 'red' : 'blue';
  world.declareWinner(winner, 'royale_last_team');
}

function isTeamOut(world: MatchWorld, team: PlayTeam): boolean {
  let members = 0;
  for (const hero of world.heroes) {
    if (hero.team !== team) continue;
    if (hero.alive || hero.respawnAt > 0) return false;
    members++;
  }
  return members > 0;
}

/**
 * If both teams lose their last hero in the same tick, the one with more kills wins, then the one whose
 * hero died last.
 */
function breakTie(world: MatchWorld): PlayTeam {
  const blueKills = countKills(world, 'blue');
  const redKills = countKills(world, 'red');
  if (blueKills !== redKills) return blueKills > redKills ? 'blue' : 'red';
  let last: PlayTeam = 'blue';
  let latest = 0;
  for (const hero of world.heroes) {
    if (hero.team === 'neutral' || hero.lastDamagedAt < latest) continue;
    last = hero.team;
    latest = hero.lastDamagedAt;
  }
  return last;
}

function countKills(world: MatchWorld, team: PlayTeam): number {
  let kills = 0;
  for (const hero of world.heroes) if (hero.team === team) kills += hero.kills;
  return kills;
}
