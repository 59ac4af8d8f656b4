/*
 * Condenses a moment of the match into a small plain record that can be stored with a spoken line,
 * and offers the number helpers that the session log shares. The capture reads scores from the
 * HUD, places from the camera and hero details from the roster, and formats them at once, so the
 * record keeps no reference to the moment. Without a moment the result is null.
 */
import { hpPercent } from '#app/caster/facts/hero-facts';
import { type Moment, nearestFirst } from '#app/caster/moment';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/**
 * Derived from the function's result, so a field added there is part of the type at once; null is
 * excluded and has to be allowed by whoever stores it.
 */
export type CasterGameState = NonNullable<ReturnType<typeof captureCasterGameState>>;

/**
 * The reach decides which heroes count as on camera, and the list is cut after six.
 */
const SCENE = { reach: 2000, mostHeroes: 6 };
const LATEST_KILL_SEC = 25;

/** Records the state of the match when a line was said, so that the line can be checked later. */
export function captureCasterGameState(moment: Moment | undefined) {
  if (!moment) return null;
  const { hud, camera, roster, nowSec } = moment;
  // Searches from the end of the feed. At 125 s a kill from 100 s still counts, one from 99 s does
  // not; without a match `latestKill` is undefined and disappears from the JSON.
  const kill = hud.killFeed.findLast(({ timeSec }) => nowSec - timeSec <= LATEST_KILL_SEC);
  const shown = roster.filter((hero) => moment.isOnCamera(hero, SCENE.reach));
  return {
    score: `${hud.blueKills}:${hud.redKills}`,
    towers: `${hud.blueTowers}:${hud.redTowers}`,
    dragons: `${hud.blueDragons}:${hud.redDragons}`,
    goldDiff: Math.round(hud.spectateAnalytics?.goldTimeline.at(-1)?.diff ?? goldDifference(roster)),
    cameraZone: moment.zoneNameAt(camera),
    cameraFocusCore: [Math.round(camera.x), Math.round(camera.y)],
    onCameraHeroes: nearestFirst(shown, camera)
      .slice(0, SCENE.mostHeroes)
      .map((hero) => ({
        name: hero.name,
        team: hero.team,
        lv: hero.level,
        hpPct: hpPercent(hero),
        alive: hero.alive,
        kda: `${hero.kills}/${hero.deaths}/${hero.assists}`,
      })),
    latestKill: kill && {
      killer: kill.killerName,
      victim: kill.victimName,
      ageSec: rounded(nowSec - kill.timeSec, 1),
    },
  };
}

/** The gold of the blue team minus that of the red team. */
export function goldDifference(heroes: readonly InterpolatedUnit[]): number {
  // Whoever is not blue is subtracted: 5000 blue against 4200 red gives 800, and an empty list
  // gives 0.
  return Math.round(heroes.reduce((sum, { team, gold }) => sum + (team === 'blue' ? gold : -gold), 0));
}

export function rounded(value: number, decimals: number): number {
  // Converting back to a number drops trailing zeros, so 2.50 is logged as 2.5.
  return Number(value.toFixed(decimals));
}
