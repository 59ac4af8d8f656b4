import { buildMapLayout } from '#core/map/map-layouts';
import { getModeRules } from '#core/map/mode-rules';
import type { MapLayout } from '#core/model/map-layout';
import { NavGrid } from '#core/navigation/nav-grid';
import type { MatchWorldOptions } from '#core/world/match-world';

/** A map for many worlds. Preparing its terrain takes most of the time that a new world needs. */
export class Ground {
  /** Never used by a world itself, so that it contains no obstacles. */
  private readonly terrain: NavGrid;

  constructor(private readonly map: MapLayout) {
    this.terrain = new NavGrid(map);
  }

  /** The options for one new world. */
  share(): Pick<MatchWorldOptions, 'sharedMap' | 'sharedNavGrid'> {
    const { map, terrain } = this;
    return { sharedMap: map, sharedNavGrid: new NavGrid(map, terrain) };
  }
}

const grounds = new Map<string, Ground>();

/** The mode's own map, kept from its first use on. */
export function groundOf(modeId: string): Ground {
  const { mapVariant } = getModeRules(modeId);
  const ground = grounds.get(mapVariant) ?? new Ground(buildMapLayout(mapVariant));
  grounds.set(mapVariant, ground);
  return ground;
}
