import { MAP_EXTENT } from '#core/map/layout-geometry';
import type { Vec2 } from '#core/model/basics';
import type { HudSnapshot } from '#shared/view/hud-snapshot';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

type AlwaysThere = 'self' | 'units' | 'localHeroId' | 'viewerTeam' | 'killFeed' | 'recommendedItems';

/** What the touch HUD is shown of a scene. A battle fills all of it; the stage and the open world have less to tell. */
export type TouchHudSnapshot = Pick<HudSnapshot, AlwaysThere> & Partial<HudSnapshot>;

/** A cooldown or a recast window of so many seconds counts as over. */
export const OVER_SEC = 0.05;
export const DEFAULT_ATTACK_RANGE = 550;
/** Stands in for the place of a hero who isn't there. */
export const MAP_CENTER: Readonly<Vec2> = { x: MAP_EXTENT / 2, y: MAP_EXTENT / 2 };

export function localHeroOf(snapshot: TouchHudSnapshot | null): InterpolatedUnit | undefined {
  return snapshot?.units.find(({ id }) => id === snapshot.localHeroId);
}

/** A hero who is missing is not dead. */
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

/** The living heroes of the other team that the viewer sees. */
export function enemiesInSightOf({ units, viewerTeam, localHeroId }: TouchHudSnapshot): InterpolatedUnit[] {
  return units.filter(
    ({ kind, team, id, alive, visible }) =>
      kind === 'hero' && alive && visible && team !== viewerTeam && team !== 'neutral' && id !== localHeroId,
  );
}
