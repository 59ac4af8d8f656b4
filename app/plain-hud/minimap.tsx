/*
 * Draws the map on a canvas and turns pointer presses on it into looks, walks and pings. One
 * effect builds the painter and passes it ping events, a second repaints with each new snapshot.
 * Presses become map coordinates before they reach the input, and a press that moves the camera
 * captures the pointer, which is what lets later moves drag the view.
 */
import { type CSSProperties, type PointerEvent, useEffect, useRef } from 'react';
import type { BattleSession } from '#app/battle/session/battle-session';
import { MinimapPainter } from '#app/plain-hud/minimap-painter';
import type { HudSnapshot } from '#shared/view/hud-snapshot';
import { PingType, WireEventType } from '#shared/wire/wire-enums';

const SQUARE_PIXELS = 272;
/** A long, narrow map gets up to so many times the width of a square one. */
const MOST_STRETCH = 1.6;
const RIGHT_BUTTON = 2;

/** The whole map in a corner: a click looks there, a right click walks there, Alt and a click warn of the place. */
export function Minimap({
  session: { client, input },
  snapshot,
}: {
  session: BattleSession;
  snapshot: HudSnapshot;
}) {
  const canvas = useRef<HTMLCanvasElement>(null);
  const painter = useRef<MinimapPainter>(null);
  const map = client.mapScene.riftMap;
  // A map of 200 by 100 has a ratio of 2, held to 1.6: the canvas is 435 pixels wide and 218 high,
  // still in the map's proportions.
  const stretch = Math.min(MOST_STRETCH, map.width / map.height);
  const pixels = Math.round(SQUARE_PIXELS * stretch);

  // Stands before the painting effect because React runs effects in order: on mount the painter
  // must exist when the first snapshot comes.
  useEffect(() => {
    painter.current = canvas.current && new MinimapPainter(canvas.current, client);
    return client.session.onEvent(
      ({ event }) => event.type === WireEventType.Ping && painter.current?.addPing(event),
    );
  }, [client]);
  useEffect(() => painter.current?.paint(snapshot), [snapshot]);

  const pointOf = (event: PointerEvent<HTMLCanvasElement>): readonly [number, number] => {
    const { left, top, width, height } = event.currentTarget.getBoundingClientRect();
    // Map y grows upwards but clientY downwards: the top edge gives map.height, the bottom edge 0.
    return [((event.clientX - left) / width) * map.width, (1 - (event.clientY - top) / height) * map.height];
  };
  const press = (event: PointerEvent<HTMLCanvasElement>): void => {
    const [x, y] = pointOf(event);
    if (event.button === RIGHT_BUTTON) input.handleMinimapRightClick(x, y, event.shiftKey);
    else if (event.altKey && snapshot.self) input.handleMinimapPing(x, y, PingType.Danger);
    else if (input.handleMinimapLeftAction(x, y, true) === 'camera') {
      // Moves keep coming when the pointer leaves the canvas; losing the capture, on release too,
      // ends the drag.
      event.currentTarget.setPointerCapture(event.pointerId);
    }
  };
  const drag = (event: PointerEvent<HTMLCanvasElement>): void => {
    if (event.currentTarget.hasPointerCapture(event.pointerId))
      client.camera.moveMinimapDrag(...pointOf(event));
  };
  return (
    <canvas
      ref={canvas}
      className="minimap"
      style={{ '--stretch': stretch } as CSSProperties}
      width={pixels}
      height={Math.round((pixels * map.height) / map.width)}
      onPointerDown={press}
      onPointerMove={drag}
      onLostPointerCapture={() => input.handleMinimapLeftEnd()}
    />
  );
}
