import type { ArenaAudio } from '#adventure/stage/arena/event-presentation';
import type { DeviceRecords } from '#adventure/stage/hub/hub-services';
import type { AdventureSettings } from '#adventure/world-scene/touch-hud-bridge';
import type { KeybindMap } from '#shared/input/keybinds';

export interface WorldAudio extends ArenaAudio {
  playBuy(): void;
}

/** What the app lends the open world. */
export interface WorldServices {
  device: DeviceRecords;
  settings: AdventureSettings;
  keybinds: KeybindMap;
  createAudio?(): WorldAudio;
  onToast(message: string): void;
}
