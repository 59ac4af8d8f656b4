import { pickBestUnitByFilter, type TargetFilter } from '#client/targeting/cast-targets';
import type { Vec2 } from '#core/model/basics';
import type { TargetPriority } from '#shared/hud/hud-display-config';
import type { Steered } from '#shared/input/tap-aim';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';

/** What the player sees, and where he steers, when he orders something. */
export interface Moment extends Steered {
  units: readonly InterpolatedUnit[];
  self: SelfHeroHudDetail | undefined;
  /** The ids of his two summoner spells. */
  spells: readonly string[];
  isDead?: boolean;
  /** The hero dashes or flashes, or has been ordered to. */
  isLeaping?: boolean;
  /** The same, but the player doesn't see it yet. */
  isLeapAhead?: boolean;
  /** The enemy whom the player prefers. */
  lockedId?: number | null;
  /** Whom he looks at, such as his last target. */
  selectedId?: number | null;
  priority?: TargetPriority;
}

/** The hero, and what only his own player knows of him. */
export type Striker = Pick<Moment, 'hero' | 'self'>;

/** What he means by it, as his controls tell. */
export interface Aim {
  /** He has only tapped, and leaves the choice to the game. */
  isTap: boolean;
  findUnit(filter: TargetFilter, range: number): InterpolatedUnit | null;
  /** The place at which he has aimed, or straight ahead. */
  findPlace(range: number): Vec2;
  /** The enemy who stands there. */
  findPointed?(): InterpolatedUnit | null;
}

/** The unit that a tap without an aim means. */
export function findBestUnit(moment: Moment, filter: TargetFilter, range: number): InterpolatedUnit | null {
  const { hero, units, lockedId, priority } = moment;
  return pickBestUnitByFilter(hero, units, { filter, range, lockedId, priority });
}
