import type { HudFrame } from '#client/touch-hud/draw/hud-frame';
import type { MinimapView } from '#client/touch-hud/draw/minimap/minimap-view';
import type { MapPit } from '#core/model/map-layout';
import { minutesAndSeconds } from '#shared/text/clock';

const COLORS = { dragon: '#FBBF24', pioneer: '#A78BFA', baron: '#C084FC' };
const UP_WITHIN_SEC = 0.5;
/** A countdown that ends this shortly before the baron's first spawn is the one for the baron. */
const BARON_SLACK_SEC = 5;

/** The marker of an epic monster's pit is lit while the monster is there, and otherwise counts down to it. */
export function drawObjectiveMarkers(frame: HudFrame, view: MinimapView): void {
  const { pen, hud } = frame;
  for (const pit of hud.mapGeometry?.pits ?? []) {
    const { color, waitSec } = objectiveOf(pit.id, frame);
    if (waitSec === Infinity) continue;
    const x = view.x(pit.center.x);
    const y = view.y(pit.center.y);
    pen
      .circle(x, y, waitSec > 0 ? 3.6 : 4.4)
      .fill(waitSec > 0 ? 'rgba(10, 18, 34, 0.84)' : color)
      .stroke(color, 1.1);
    if (waitSec > 0)
      pen
        .font(6.5, 7.2)
        .outlinedText(waitSec >= 60 ? minutesAndSeconds(waitSec) : String(waitSec), x, y + 6.8, '#FEF3C7');
  }
}

/**
 * Seconds until it spawns, 0 if it is there. The rift pioneer uses the baron's pit before the baron does.
 */
export function objectiveOf(
  pit: MapPit['id'],
  { snapshot, rules }: Pick<HudFrame, 'snapshot' | 'rules'>,
): { color: string; waitSec: number } {
  const { matchTimeSec: nowSec = 0 } = snapshot;
  const remainSec =
    pit === 'pit_dragon'
      ? (snapshot.dragonRespawnSec ?? rules.dragonFirstSpawnSec - nowSec)
      : (snapshot.baronRespawnSec ?? rules.pioneerFirstSpawnSec - nowSec);
  const waitSec = remainSec > UP_WITHIN_SEC ? Math.ceil(remainSec) : 0;
  if (pit === 'pit_dragon') return { color: COLORS.dragon, waitSec };
  const isPioneer =
    nowSec < rules.pioneerDespawnSec &&
    (waitSec === 0 || nowSec + remainSec < rules.baronFirstSpawnSec - BARON_SLACK_SEC);
  return { color: isPioneer ? COLORS.pioneer : COLORS.baron, waitSec };
}
