import type { BattleSession } from '#app/battle/session/battle-session';
import { capturePointer, keepTapsFromPage } from '#client/viewport/touch-surface';
import { mapClientPointToRect } from '#client/viewport/virtual-landscape';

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
  listen('pointerdown', (pointerId, x, y) => {
    client.audio.unlock();
    capturePointer(canvas, pointerId);
    mobileHud.handlePointerDown(pointerId, x, y);
  });
  listen('pointermove', (pointerId, x, y) => mobileHud.handlePointerMove(pointerId, x, y));
  listen('pointerup', (pointerId, x, y) => mobileHud.handlePointerUp(pointerId, x, y));
  listen('pointercancel', (pointerId) => mobileHud.handlePointerCancel(pointerId));
  listen('lostpointercapture', (pointerId) => mobileHud.handlePointerCancel(pointerId));
  keepTapsFromPage(canvas, signal);
  // A long press would open the browser's menu. If the page is hidden, it is not told about released
  // fingers.
  canvas.addEventListener('contextmenu', (event) => event.preventDefault(), { signal });
  const letGo = (): void => mobileHud.resetAllPointers();
  const letGoWhenHidden = (): void => {
    letGo();
    // A match on this device waits for its player, but an online one goes on.
    if (document.hidden && client.session.transport.mode === 'online') client.touch.hands.stick.stopNow();
  };
  document.addEventListener('visibilitychange', letGoWhenHidden, { signal });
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
