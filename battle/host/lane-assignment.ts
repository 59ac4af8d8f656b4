import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import type { SeatRole } from '#core/model/systems';
import { LANE_FILL_ORDER, ROLE_LANE_PREFERENCES } from '#shared/lanes/lane-defaults';

/**
 * Heroes get their main role first, then their second one, then one that suits their type, then any. A lane
 * can be listed several times; larger teams take all of them again.
 */
export function assignLanesToHeroes(heroIds: readonly string[], lanes: readonly SeatRole[]): SeatRole[] {
  const allLanes = lanes.length > 0 ? lanes : LANE_FILL_ORDER;
  const free: SeatRole[] = [];
  const assigned = new Array<SeatRole | undefined>(heroIds.length).fill(undefined);
  const passes: ((heroId: string) => SeatRole | undefined)[] = [
    (heroId) => takeIfFree(getBotHeroProfile(heroId).primaryRole),
    (heroId) => takeIfFree(getBotHeroProfile(heroId).secondaryRole),
    (heroId) => {
      const { archetype, primaryRole } = getBotHeroProfile(heroId);
      const suited = ROLE_LANE_PREFERENCES[archetype].find((lane) => free.includes(lane));
      return takeIfFree(suited ?? free[0] ?? primaryRole) ?? primaryRole;
    },
  ];
  const takeIfFree = (lane: SeatRole): SeatRole | undefined => {
    const place = free.indexOf(lane);
    return place < 0 ? undefined : free.splice(place, 1)[0];
  };
  for (const pass of passes) {
    for (const [index, heroId] of heroIds.entries()) {
      if (assigned[index]) continue;
      if (free.length === 0) free.push(...allLanes);
      assigned[index] = pass(heroId);
    }
  }
  return assigned.map((lane) => lane ?? 'mid');
}
