import type { PcInputCallbacks } from '#app/battle-input/input-records';
import { PcInputController } from '#app/battle-input/pc-input-controller';
import { loadClientSettings } from '#app/settings/client-settings';
import { loadKeybinds } from '#app/settings/keybind-storage';
import type { LocalCoreConfig } from '#battle/launch-config';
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
  launch: LocalCoreConfig;
}

/** A local match with its view and the player's hands on it. */
export function openBattleView({ canvas3d, overlay, launch }: BattleViewOptions): BattleView {
  const settings = loadClientSettings();
  const isTouch = window.matchMedia('(pointer: coarse)').matches;
  if (isTouch) settings.leftClickMove = true;
  const client = new GameClient({
    transport: new WorkerBattleTransport(launch),
    canvas3d,
    canvasOverlay: overlay,
    modeId: launch.modeId,
    cameraMode: launch.spectate ? 'free' : 'pc',
    quality: isTouch ? 'medium' : settings.quality,
    cameraHeight: settings.cameraHeight,
  });
  client.setFpsCap(settings.fpsCap);
  client.camera.setLocked(settings.cameraLocked);
  client.camera.setEdgePanEnabled(settings.edgePanEnabled);
  client.camera.setEdgePanSpeedCore(800 + 220 * settings.cameraSensitivity);
  client.camera.setScreenShakeEnabled(settings.screenShake);

  const inputCallbacks: PcInputCallbacks = {};
  const input = new PcInputController({
    engine: client,
    element: canvas3d,
    settings,
    keybinds: loadKeybinds(),
    isSpectate: launch.spectate,
    callbacks: inputCallbacks,
  });
  const follow = new ResizeObserver(() => client.resize(canvas3d.clientWidth, canvas3d.clientHeight));
  follow.observe(canvas3d);

  return {
    client,
    input,
    inputCallbacks,
    async load(progress) {
      await client.init({ spectate: launch.spectate }, progress);
      if (client.disposed) return;
      const spells = client.latestUnitById.get(client.session.getLocalHeroId())?.spells;
      if (spells) input.updateSettings(settings, loadKeybinds(), spells);
      client.start();
    },
    dispose() {
      follow.disconnect();
      input.dispose();
      client.dispose();
    },
  };
}
