import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import type { SeatRole } from '#core/model/systems';
import { LANE_FILL_ORDER, ROLE_LANE_PREFERENCES } from '#shared/lanes/lane-defaults';

/** Heroes get their main role first, then their second one, then one that suits their type, then any. */
export function assignLanesToHeroes(heroIds: readonly string[], lanes: readonly SeatRole[]): SeatRole[] {
  const allLanes = lanes.length > 0 ? lanes : LANE_FILL_ORDER;
  const free = new Set<SeatRole>();
  const assigned = new Array<SeatRole | undefined>(heroIds.length).fill(undefined);
  const passes: ((heroId: string) => SeatRole | undefined)[] = [
    (heroId) => takeIfFree(getBotHeroProfile(heroId).primaryRole),
    (heroId) => takeIfFree(getBotHeroProfile(heroId).secondaryRole),
    (heroId) => {
      const { archetype, primaryRole } = getBotHeroProfile(heroId);
      const suited = ROLE_LANE_PREFERENCES[archetype].find((lane) => free.has(lane));
      return takeIfFree(suited ?? free.values().next().value ?? primaryRole) ?? primaryRole;
    },
  ];
  const takeIfFree = (lane: SeatRole): SeatRole | undefined => (free.delete(lane) ? lane : undefined);
  for (const pass of passes) {
    for (const [index, heroId] of heroIds.entries()) {
      if (assigned[index]) continue;
      if (free.size === 0) for (const lane of allLanes) free.add(lane);
      assigned[index] = pass(heroId);
    }
  }
  return assigned.map((lane) => lane ?? 'mid');
}
