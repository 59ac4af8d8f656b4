import { MAP_EXTENT } from '#core/map/layout-geometry';
import type { Vec2 } from '#core/model/basics';
import type { HudSnapshot } from '#shared/view/hud-snapshot';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

type AlwaysThere = 'self' | 'units' | 'localHeroId' | 'viewerTeam' | 'killFeed' | 'recommendedItems';

/**
 * The state of a scene that the touch HUD displays. A battle provides all fields; trials and the open world
 * provide fewer.
 */
export type TouchHudSnapshot = Pick<HudSnapshot, AlwaysThere> & Partial<HudSnapshot>;

/** Used as the position of a hero that does not exist. */
export const MAP_CENTER: Readonly<Vec2> = { x: MAP_EXTENT / 2, y: MAP_EXTENT / 2 };

export function localHeroOf(snapshot: TouchHudSnapshot | null): InterpolatedUnit | undefined {
  return snapshot?.units.find(({ id }) => id === snapshot.localHeroId);
}

/** False if there is no hero. */
export function isLocalHeroDead(snapshot: TouchHudSnapshot | null): boolean {
  return localHeroOf(snapshot)?.alive === false;
}

export function heroPositionOf(snapshot: TouchHudSnapshot | null): Readonly<Vec2> {
  return localHeroOf(snapshot) ?? MAP_CENTER;
}

/** The other heroes of the viewer's team. */
export function alliesOf({ units, viewerTeam, localHeroId }: TouchHudSnapshot): InterpolatedUnit[] {
  return units.filter(({ kind, team, id }) => kind === 'hero' && team === viewerTeam && id !== localHeroId);
}

/** The living enemy heroes that the viewer can see. */
export function enemiesInSightOf({ units, viewerTeam, localHeroId }: TouchHudSnapshot): InterpolatedUnit[] {
  return units.filter(
    ({ kind, team, id, alive, visible }) =>
      kind === 'hero' && alive && visible && team !== viewerTeam && team !== 'neutral' && id !== localHeroId,
  );
}
