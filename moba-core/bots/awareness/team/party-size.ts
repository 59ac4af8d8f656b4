const PARTY = 3;
const PARTY_OF_SMALL_TEAM = 2;

/** How many members of a team can act as a group without waiting for the others. */
export function partySize(teamSize: number): number {
  return teamSize > PARTY ? PARTY : Math.min(PARTY_OF_SMALL_TEAM, teamSize);
}

/** A difference of this many living heroes decides any fight. */
export function decisiveLead(teamSize: number): number {
  return Math.max(1, partySize(teamSize) - 1);
}
