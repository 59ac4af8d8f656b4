import { useBattle } from '#app/battle/battle-model';
import { goBackInBattle, pauseInAbsence } from '#app/battle/battle-panels';
import { routeTouches } from '#app/battle/screen/mobile/touch-routing';
import { BattleSession } from '#app/battle/session/battle-session';
import { drawsInSoftware } from '#app/shell/picture-quality';
import { useViewport } from '#app/shell/viewport-model';
import { readyStickerFont } from '#client/overlay/stickers';
import { readSafeAreaInsets, watchUsableArea } from '#client/viewport/safe-area';
import { keepPinchesFromPage } from '#client/viewport/touch-surface';
import { isForInputMethod } from '#ui/controls/input-method';

interface BattleElements {
  container: HTMLElement;
  scene: HTMLCanvasElement;
  overlay: HTMLCanvasElement;
}

const MODIFIER_KEYS: ReadonlySet<string> = new Set(['Shift', 'Control', 'Alt', 'Meta']);

/** Opens a session for the current launch in these elements. Returns a function that ends it. */
export function openBattleOnPage(elements: BattleElements): (() => void) | undefined {
  const session = openSession(elements);
  if (!session) return undefined;
  const { client, signal } = session;
  readyStickerFont().catch(() => {});
  followSize(session, elements);
  watchContext(session, elements.scene);
  watchActivity(session);
  watchAbsence(session);
  routeTouches(session, elements.scene);
  keepPinchesFromPage(signal, () => !useBattle.getState().result);
  openMenuByKey(session);
  addEventListener('beforeunload', askBeforeLeaving, { signal });
  client.stillPicture.watchPage(signal);
  // For the browser's console and for tests.
  Object.assign(window, { battle: client });
  session.untilDisposed(() => Object.assign(window, { battle: undefined }));

  if (client.renderer.renderer) void session.run();
  else session.fail('no_webgl');
  return () => session.dispose();
}

function openSession({ scene, overlay }: BattleElements): BattleSession | undefined {
  const { launch } = useBattle.getState();
  // Bars and numbers are drawn much faster by the processor than by emulated graphics hardware.
  overlay.getContext('2d', { willReadFrequently: drawsInSoftware() });
  try {
    return launch ? new BattleSession(launch, { scene, overlay }) : undefined;
  } catch (error) {
    useBattle.setState({
      failure: { kind: 'load_failed', detail: error instanceof Error ? error.message : undefined },
    });
    return undefined;
  }
}

/** Tells the battle the displayed size of the canvases. The view decides about their resolution. */
function followSize(session: BattleSession, { container, scene, overlay }: BattleElements): void {
  const { client } = session;
  const resizeBattleCanvases = (): void => {
    client.resize(container.clientWidth, container.clientHeight, readSafeAreaInsets());
    for (const { style } of [scene, overlay]) {
      style.width = `${client.width}px`;
      style.height = `${client.height}px`;
    }
  };
  session.untilDisposed(watchUsableArea(container, resizeBattleCanvases));
  resizeBattleCanvases();
}

/** The graphics driver may remove the context, and often restores it later. */
function watchContext(session: BattleSession, scene: HTMLCanvasElement): void {
  const { signal } = session;
  const goOn = (): void => {
    if (useBattle.getState().failure?.kind === 'context_lost') useBattle.setState({ failure: null });
  };
  scene.addEventListener('webglcontextlost', () => session.fail('context_lost'), { signal });
  scene.addEventListener('webglcontextrestored', goOn, { signal });
}

/**
 * The match recognises activity only by orders. It must also be told about other input, otherwise it would
 * replace a player who is reading the shop.
 */
function watchActivity({ client, idleWatch, input, signal }: BattleSession): void {
  if (!idleWatch) return;
  const note = (event: Event): void => {
    if (event instanceof KeyboardEvent && (event.repeat || MODIFIER_KEYS.has(event.key))) return;
    const { ready, result } = useBattle.getState();
    if (!ready || result) return;
    idleWatch.noteActivity();
    input.orders.noteActivity();
  };
  for (const type of ['pointerdown', 'touchstart', 'keydown', 'wheel']) {
    addEventListener(type, note, { signal, capture: true, passive: true });
  }
  // The joystick, the attack button or the right mouse button may be held for minutes without a new event.
  client.subscribeHudState(() => {
    const isAttacking = client.touch.hands.held !== null;
    const isLeading = input.orders.isRepeating || client.mobileHud.getJoystickState().magnitude > 0;
    if (isAttacking || isLeading) idleWatch.noteActivity();
    // Unlike the others, the attack button gives no orders while there is nobody to attack.
    if (isAttacking) input.orders.noteActivity();
  });
}

/** The touch controls have no other keys, but may have been chosen by mistake, or on a tablet with a keyboard. */
function openMenuByKey(session: BattleSession): void {
  const press = (event: KeyboardEvent): void => {
    if (event.code !== 'Escape' || event.repeat || isForInputMethod(event)) return;
    if (session.cameraMode === 'mobile') goBackInBattle();
  };
  addEventListener('keydown', press, { signal: session.signal });
}

/** For example because of a phone call, another tab or a phone held upright, perhaps while the match is loading. */
function watchAbsence(session: BattleSession): void {
  const look = (): void => {
    if (document.hidden || useViewport.getState().showsLandscapePrompt) pauseInAbsence();
  };
  session.untilDisposed(useViewport.subscribe(look));
  document.addEventListener('visibilitychange', look, { signal: session.signal });
  session.untilDisposed(useBattle.subscribe((now, before) => now.ready && !before.ready && look()));
}

/** Ctrl+W upgrades a skill, but in most browsers it also closes the page. */
function askBeforeLeaving(event: BeforeUnloadEvent): void {
  const { hud, failure } = useBattle.getState();
  if (hud?.self && !hud.winner && !failure) event.preventDefault();
}
