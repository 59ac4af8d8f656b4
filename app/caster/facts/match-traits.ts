import type { MatchTrait } from '#app/caster/memory/discourse-memory';
import { lanesOf } from '#core/map/map-layouts';
import { getModeRules } from '#core/map/mode-rules';
import { PLAY_TEAMS } from '#core/model/basics';
import type { MapLayout } from '#core/model/map-layout';
import type { HudSnapshot } from '#shared/view/hud-snapshot';

/** What this match does not have, so that nobody talks about it. */
export function traitsMissingIn(
  { rosterHeroes, units, modeId, royaleZone }: HudSnapshot,
  map: MapLayout,
): MatchTrait[] {
  const heroes = rosterHeroes ?? units.filter(({ kind }) => kind === 'hero');
  // No waves walk the lanes there, and the pits soon lie outside the ring.
  const hasRing = royaleZone !== undefined;
  const lacks: Record<MatchTrait, boolean> = {
    mates: heroes.length <= PLAY_TEAMS.length,
    jungle: map.camps.length === 0,
    dragons: hasRing || map.pits.length === 0,
    sieges: hasRing,
    recall: !getModeRules(modeId).allowRecall,
    lanes: hasRing || lanesOf(map).length < 2,
  };
  return (Object.keys(lacks) as MatchTrait[]).filter((trait) => lacks[trait]);
}
