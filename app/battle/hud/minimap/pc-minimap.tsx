/*
 * Shows the minimap canvas and turns pointer events on it into camera moves, hero orders and
 * pings. A pointer position is first converted into a point on the map, then `press` decides what
 * the button means, and `drag` and `endDrag` follow a camera move to its end. The controller
 * carries out the actions, while React state holds only the short label after a ping. The picture
 * itself bypasses React: a painter subscribes to the battle store and draws on the canvas
 * directly.
 */
import { type PointerEvent, useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { type BattleState, useBattle } from '#app/battle/battle-model';
import { MapSquare } from '#app/battle/hud/minimap/map-square';
import { MinimapPainter } from '#app/battle/hud/minimap/minimap-painter';
import { ObjectiveStrip } from '#app/battle/hud/minimap/objective-strip.tsx';
import { hue, KEEPS_FOCUS } from '#app/battle/hud/pieces.tsx';
import { isQueueClick } from '#app/battle/input/mouse-gestures';
import type { PcInputController } from '#app/battle/input/pc-input-controller';
import type { GameClient } from '#client/game-client/game-client';
import { keepFlicksFromPage } from '#client/viewport/touch-surface';
import { mapClientPointToElement } from '#client/viewport/virtual-landscape';
import type { Vec2 } from '#core/model/basics';
import { hasObjectives } from '#shared/view/objective-timers';
import { PING_COLORS } from '#shared/view/ping-colors';
import { PingType } from '#shared/wire/wire-enums';
import { useI18n } from '#ui/language/use-i18n';
import { CornerOrnament } from '#ui/ornaments/corners.tsx';
import styles from './minimap.module.css';

interface PcMinimapProps {
  engine: GameClient;
  controller: PcInputController;
  sizePx: number;
}

const FLASH_MS = 1100;
/**
 * The strip needs a larger map than this, so at exactly 112 pixels it is still hidden.
 */
const LARGEST_WITHOUT_STRIP = 112;
const [LEFT_BUTTON, RIGHT_BUTTON] = [0, 2];

/**
 * The minimap of the desktop HUD. A click moves the camera, a right click orders the hero there, and a click
 * with Alt or Ctrl sends a ping.
 */
export function PcMinimap({ engine, controller, sizePx }: PcMinimapProps) {
  const { say } = useI18n();
  // Must stay the same object between renders, because the painter is built anew whenever the
  // square changes.
  const square = useMemo(() => new MapSquare(engine.mapScene.riftMap), [engine]);
  const canvas = usePaintedCanvas(engine, square, sizePx);
  // A ref, because the handlers need the new value at once and nothing on the screen depends on
  // it.
  const isDragging = useRef(false);
  const [flash, setFlash] = useState<{ label: string; pingType: PingType }>();
  useEffect(() => {
    // Each ping sets a new object, so even a repeated label gets its full 1100 ms. The cleanup
    // stops the older timer, which would otherwise hide the new label too early.
    const timer = flash && setTimeout(() => setFlash(undefined), FLASH_MS);
    return () => clearTimeout(timer);
  }, [flash]);

  // Nobody would hear the pings of a spectator.
  const mayPing = !controller.isWatching();
  const pointOf = ({ currentTarget: element, clientX, clientY }: PointerEvent<HTMLElement>): Vec2 => {
    const { x, y } = mapClientPointToElement(element, clientX, clientY);
    // Divides by the laid out size, so 55 of 220 pixels becomes a share of 0.25. If the element
    // reports a size of 0, the requested size prevents a division by zero.
    return square.pointAt(x / (element.clientWidth || sizePx), y / (element.clientHeight || sizePx));
  };
  const ping = ({ x, y }: Vec2, pingType: PingType, label: string): void => {
    controller.handleMinimapPing(x, y, pingType);
    setFlash({ label, pingType });
  };
  const press = (event: PointerEvent<HTMLElement>): void => {
    const point = pointOf(event);
    // Read before the controller handles the press, so that the label depends on the mode in which
    // the button was pressed.
    const wasArmed = controller.isPingModeArmed();
    event.stopPropagation();
    if (event.button === RIGHT_BUTTON)
      controller.handleMinimapRightClick(point.x, point.y, isQueueClick(event));
    if (event.button !== LEFT_BUTTON) return;
    // Alt is tested first and wins if both keys are held. For a spectator, both branches are
    // skipped and the press counts as a plain click.
    if (mayPing && event.altKey) ping(point, PingType.Danger, say('危险信号', 'Danger Ping'));
    else if (mayPing && event.ctrlKey) ping(point, PingType.OnMyWay, say('正在赶来', 'On My Way'));
    else if (controller.handleMinimapLeftAction(point.x, point.y, true) === 'camera') {
      isDragging.current = true;
      // With the pointer captured, the drag goes on beyond the edge of the canvas, and losing the
      // capture ends it.
      event.currentTarget.setPointerCapture(event.pointerId);
    } else if (wasArmed) setFlash({ label: say('注意信号', 'Alert Ping'), pingType: PingType.Normal });
  };
  // May be called several times for one drag: by the lost capture, by a move without the button
  // and on unmounting. The flag makes sure that the controller hears of the end once. The callback
  // must be stable, or the cleanup below would end the drag at every render.
  const endDrag = useCallback(() => {
    if (isDragging.current) controller.handleMinimapLeftEnd();
    isDragging.current = false;
  }, [controller]);
  // A key may hide the map during a drag, and the camera would stay at that place for good.
  useEffect(() => endDrag, [endDrag]);
  const drag = (event: PointerEvent<HTMLElement>): void => {
    const place = pointOf(event);
    // A hero who follows the pointer goes to the ground below the map.
    controller.pointer.minimap = controller.orders.isRepeating
      ? undefined
      : { element: event.currentTarget, place };
    // Bit 1 stands for the left button. With both buttons held the value is 3 and the drag
    // continues; with only the right one it is 2 and the drag ends.
    if (!(event.buttons & 1)) endDrag();
    if (!isDragging.current) return;
    event.stopPropagation();
    engine.notifyManualCameraInput();
    engine.camera.moveMinimapDrag(place.x, place.y);
  };

  const showsStrip = sizePx > LARGEST_WITHOUT_STRIP && !square.isSingleLane && hasObjectives(engine.modeId);
  return (
    <div className={styles.minimap} {...KEEPS_FOCUS}>
      {showsStrip && (
        <ObjectiveStrip
          engine={engine}
          onRally={mayPing ? (pit, label) => ping(pit, PingType.Rally, label) : undefined}
        />
      )}
      <div className={styles.frame}>
        <canvas
          ref={canvas}
          aria-label={say('小地图', 'Minimap')}
          style={{ width: sizePx, height: sizePx }}
          onPointerDown={press}
          onPointerMove={drag}
          onLostPointerCapture={endDrag}
        />
        <CornerOrnament size="sm" />
        {flash && (
          <p className={styles.flash} style={hue(PING_COLORS[flash.pingType])}>
            {flash.label}
          </p>
        )}
      </div>
    </div>
  );
}

/** Draws the canvas directly after each snapshot, without rendering the component again. */
function usePaintedCanvas(engine: GameClient, square: MapSquare, sizePx: number) {
  const canvas = useRef<HTMLCanvasElement>(null);
  useEffect(() => keepFlicksFromPage(canvas.current!), []);
  useEffect(() => {
    // More than two pixels per CSS pixel are not drawn. A map of 200 becomes 300 pixels at a ratio
    // of 1.5, but 400 at a ratio of 3.
    const pixels = Math.round(sizePx * Math.min(2, devicePixelRatio));
    const painter = new MinimapPainter(engine, square, canvas.current!, pixels);
    const paint = ({ hud, pings }: BattleState, before?: BattleState): void => {
      // Compares by identity, so other changes in the store cost no paint. The first call has no
      // earlier state and paints at once if there is a snapshot.
      if (hud && (hud !== before?.hud || pings !== before.pings)) painter.paint(hud, pings);
    };
    paint(useBattle.getState());
    return useBattle.subscribe(paint);
  }, [engine, square, sizePx]);
  return canvas;
}
