/*
 * Builds a playable match on two canvases: a game client fed by a worker, the input controller and
 * an observer of the canvas size. Saved settings are applied to the client while opening, before
 * anything is loaded. Loading then initialises the client, gives the hero's spells to the input
 * and starts the client, in that order. Disposing takes the same parts down again.
 */
import type { PcInputCallbacks } from '#app/battle/input/input-records';
import { PcInputController } from '#app/battle/input/pc-input-controller';
import type { BattleLaunch } from '#app/battle/launch-from-address';
import { affordableQuality, drawsInSoftware } from '#app/battle/picture-quality';
import { LANGUAGE, sayName } from '#app/plain-hud/texts';
import { loadKeybinds } from '#app/settings/keybind-storage';
import { loadClientSettings } from '#app/settings/settings-storage';
import { WorkerBattleTransport } from '#battle/worker/worker-battle-transport';
import type { LoadProgress } from '#client/game-client/battle-loader';
import { GameClient } from '#client/game-client/game-client';

export interface BattleView {
  client: GameClient;
  input: PcInputController;
  /** The HUD puts in what it wants to hear. */
  inputCallbacks: PcInputCallbacks;
  load(progress: LoadProgress): Promise<void>;
  dispose(): void;
}

interface BattleViewOptions {
  canvas3d: HTMLCanvasElement;
  overlay: HTMLCanvasElement;
  launch: BattleLaunch;
}

/** A local match with its view and the player's hands on it. */
export function openBattleView({ canvas3d, overlay, launch }: BattleViewOptions): BattleView {
  const { match } = launch;
  const settings = loadClientSettings();
  // On touch devices this changes only the loaded settings object, and nothing here saves it. It
  // has to happen before the input controller receives the object.
  const isTouch = window.matchMedia('(pointer: coarse)').matches;
  if (isTouch) settings.leftClickMove = true;
  const isSoftware = drawsInSoftware();
  // The processor paints bars and numbers far sooner by itself than through an imitated graphics card.
  overlay.getContext('2d', { willReadFrequently: isSoftware });
  // Created after the overlay's 2D context was requested above, because a canvas keeps the options
  // of its first context and ignores those of later requests. A quality set in the launch wins
  // over the saved one.
  const client = new GameClient({
    transport: new WorkerBattleTransport(match),
    canvas3d,
    canvasOverlay: overlay,
    modeId: match.modeId,
    cameraMode: match.spectate ? 'free' : 'pc',
    quality: launch.quality ?? affordableQuality(settings.quality, isSoftware),
    cameraHeight: settings.cameraHeight,
  });
  client.overlay3d.setOptions({
    locale: LANGUAGE,
    translateName: sayName,
    damageNumberMode: settings.damageNumbers,
  });
  client.setFpsCap(settings.fpsCap);
  client.camera.setLocked(settings.cameraLocked);
  client.camera.setEdgePanEnabled(settings.edgePanEnabled);
  // Linear in the sensitivity: 0 gives 800, and 5 gives 800 + 1100 = 1900.
  client.camera.setEdgePanSpeedCore(800 + 220 * settings.cameraSensitivity);
  client.camera.setScreenShakeEnabled(settings.screenShake);
  client.camera.setFlipRedSide(settings.flipRedSide);
  client.session.onNotice((code, view) => {
    const isView = view === 'all' || view === 'blue' || view === 'red';
    if (code === 'spectate_vision' && isView) client.applyConfirmedFogViewMode(view);
  });

  const keybinds = loadKeybinds();
  // The controller and the returned view share this one object. Handlers have to be set on it,
  // since a replacement would not be the object that the controller was given.
  const inputCallbacks: PcInputCallbacks = {};
  const input = new PcInputController({
    engine: client,
    element: canvas3d,
    settings,
    keybinds,
    isSpectate: match.spectate,
    callbacks: inputCallbacks,
  });
  // The observer also reports once when observing begins, so the client learns the initial size
  // without a separate call.
  const follow = new ResizeObserver(() => client.resize(canvas3d.clientWidth, canvas3d.clientHeight));
  follow.observe(canvas3d);

  // For the console, and for tests that play in a browser.
  Object.assign(window, { battle: client });

  return {
    client,
    input,
    inputCallbacks,
    async load(progress) {
      await client.init({ spectate: match.spectate }, progress);
      // The view can be disposed of while the client is still initialising. Without this check a
      // closed battle would be started.
      if (client.disposed) return;
      // Looked up only after initialisation. If there is no such unit, the input keeps the setup
      // from its constructor.
      const spells = client.latestUnitById.get(client.session.getLocalHeroId())?.spells;
      if (spells) input.updateSettings(settings, keybinds, spells);
      client.start();
    },
    // The observer and the input both use the client, so they stop before it goes.
    dispose() {
      follow.disconnect();
      input.dispose();
      client.dispose();
    },
  };
}
