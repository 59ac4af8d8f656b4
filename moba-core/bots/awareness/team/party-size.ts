import { enemyTeam, type PlayTeam } from '#core/model/basics';
import type { World } from '#core/model/world-api';

const PARTY = 3;
const PARTY_OF_SMALL_TEAM = 2;

/** How many members of a team can act as a group without waiting for the others. */
export function partySize(teamSize: number): number {
  return teamSize > PARTY ? PARTY : Math.min(PARTY_OF_SMALL_TEAM, teamSize);
}

/** Whether a pair is the whole group that attacks, so that one member at most is left at home. */
export function isSmallTeam(teamSize: number): boolean {
  return partySize(teamSize) === PARTY_OF_SMALL_TEAM;
}

/** A difference of this many living heroes decides any fight. */
export function decisiveLead(teamSize: number): number {
  return Math.max(1, partySize(teamSize) - 1);
}

/** Whether so many more enemies than allies are dead that the team must act quickly. */
export function hasUpperHand({ heroes }: World, team: PlayTeam): boolean {
  let teamSize = 0;
  let lead = 0;
  for (const hero of heroes) {
    if (hero.team === team) teamSize++;
    if (!hero.alive) continue;
    if (hero.team === team) lead++;
    else if (hero.team === enemyTeam(team)) lead--;
  }
  return lead >= decisiveLead(teamSize);
}
