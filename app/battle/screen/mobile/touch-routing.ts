import { useBattle } from '#app/battle/battle-model';
import type { BattleSession } from '#app/battle/session/battle-session';
import { capturePointer, keepTapsFromPage } from '#client/viewport/touch-surface';
import { mapClientPointToRect } from '#client/viewport/virtual-landscape';
import type { Vec2 } from '#core/model/basics';

/** Forwards touches on the canvas to the touch controls, until the session ends. */
export function routeTouches({ client, signal }: BattleSession, canvas: HTMLCanvasElement): void {
  const { mobileHud } = client;
  /** Measured on every press, because measuring on every move would be slow. */
  let box = measure(canvas);
  const listen = (
    type: PointerEventType,
    handle: (pointerId: number, x: number, y: number) => void,
  ): void => {
    const listener = ({ pointerId, clientX, clientY }: PointerEvent): void => {
      if (client.camera.getMode() !== 'mobile') return;
      if (type === 'pointerdown') box = measure(canvas);
      const { x, y } = mapClientPointToRect(box, clientX, clientY);
      handle(pointerId, x, y);
    };
    canvas.addEventListener(type, listener, { signal });
  };
  /**
   * Fingers put down during the opening scene, with the place where they started and where they are. The controls
   * are hidden then, so taps must not activate them, but a thumb may already rest where the joystick will be.
   */
  const early = new Map<number, { start: Vec2; now: Vec2 }>();
  const endEarlyOr = (end: (pointerId: number, x: number, y: number) => void) => {
    return (pointerId: number, x: number, y: number): void => {
      if (!early.delete(pointerId)) end(pointerId, x, y);
    };
  };
  listen('pointerdown', (pointerId, x, y) => {
    client.audio.unlock();
    capturePointer(canvas, pointerId);
    if (client.opening.isScene) early.set(pointerId, { start: { x, y }, now: { x, y } });
    else mobileHud.handlePointerDown(pointerId, x, y);
  });
  listen('pointermove', (pointerId, x, y) => {
    const finger = early.get(pointerId);
    if (finger) finger.now = { x, y };
    else mobileHud.handlePointerMove(pointerId, x, y);
  });
  listen(
    'pointerup',
    endEarlyOr((...finger) => mobileHud.handlePointerUp(...finger)),
  );
  listen(
    'pointercancel',
    endEarlyOr((pointerId) => mobileHud.handlePointerCancel(pointerId)),
  );
  listen(
    'lostpointercapture',
    endEarlyOr((pointerId) => mobileHud.handlePointerCancel(pointerId)),
  );
  const stop = useBattle.subscribe(() => {
    if (client.opening.isScene) return;
    for (const [pointerId, { start, now }] of early) {
      mobileHud.adoptPointer(pointerId, start.x, start.y);
      mobileHud.handlePointerMove(pointerId, now.x, now.y);
    }
    early.clear();
  });
  signal.addEventListener('abort', stop);
  keepTapsFromPage(canvas, signal);
  // A long press would open the browser's menu. If the page is hidden, it is not told about released
  // fingers.
  canvas.addEventListener('contextmenu', (event) => event.preventDefault(), { signal });
  const letGo = (): void => {
    early.clear();
    mobileHud.resetAllPointers();
  };
  document.addEventListener('visibilitychange', letGo, { signal });
  addEventListener('blur', letGo, { signal });
  // After rotating a phone, other controls are under the fingers.
  screen.orientation?.addEventListener('change', letGo, { signal });
}

type PointerEventType = `pointer${'down' | 'move' | 'up' | 'cancel'}` | 'lostpointercapture';

function measure(canvas: HTMLCanvasElement) {
  const { left, top, right, width, height } = canvas.getBoundingClientRect();
  return {
    left,
    top,
    right,
    width,
    height,
    clientWidth: canvas.clientWidth,
    clientHeight: canvas.clientHeight,
  };
}
