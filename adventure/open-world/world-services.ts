import type { DeviceRecords } from '#adventure/save/local-world-save';
import type { WorldRewardClaim, WorldRewardReceipt } from '#adventure/session/reward-claimer';
import type { ArenaAudio } from '#adventure/stage/arena/event-presentation';
import type { StoredSave, WorldSave } from '#adventure/world/state/world-save';
import type { AdventureSettings } from '#adventure/world-scene/touch-hud-bridge';
import type { KeybindMap } from '#shared/input/keybinds';

export interface WorldAudio extends ArenaAudio {
  playBuy(): void;
}

/** What the open world uses of the account client. */
export interface WorldAccount {
  /** Present exactly while the player is signed in. */
  readonly accessToken: string | null | undefined;
  readonly accountId: string | null | undefined;
  worldCharacter(): Promise<{ character: StoredSave | null }>;
  worldRoster(): Promise<{ roster: Record<string, unknown>; revision?: number }>;
  worldSave(data: WorldSave, expectedRevision: number): Promise<{ revision: number; character?: StoredSave }>;
  worldReward(claim: WorldRewardClaim): Promise<WorldRewardReceipt>;
}

/** What the app lends the open world. */
export interface WorldServices {
  account?: WorldAccount;
  device: DeviceRecords;
  settings: AdventureSettings;
  keybinds: KeybindMap;
  createAudio?(): WorldAudio;
  onToast(message: string): void;
}
