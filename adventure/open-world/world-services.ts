/*
 * Only types: what the app has to supply before the open world can run. The account type joins the
 * world, co-op, saving and socket parts, so a single object serves them all while each user
 * depends on its own part alone.
 */
import type { SocketAccount } from '#adventure/open-world/socket/world-socket-client';
import type { SaveAccount } from '#adventure/save/cloud-saves';
import type { DeviceRecords } from '#adventure/save/local-world-save';
import type { AdventureAudio } from '#adventure/world-scene/fight-sounds';
import type { AdventureSettings } from '#adventure/world-scene/touch-hud-bridge';
import type { MethodsOf } from '#shared/account-api/operation';
import type { WORLD_OPERATIONS } from '#shared/account-api/world';
import type { COOP_OPERATIONS } from '#shared/account-api/world-coop';
import type { KeybindMap } from '#shared/input/keybinds';

/** The parts of the account client used by the open world. */
export type WorldAccount = MethodsOf<typeof WORLD_OPERATIONS> &
  MethodsOf<typeof COOP_OPERATIONS> &
  SaveAccount &
  SocketAccount;

/** Services provided by the app. */
export interface WorldServices {
  account: WorldAccount;
  device: DeviceRecords;
  settings: AdventureSettings;
  keybinds: KeybindMap;
  /**
   * May be missing, so callers have to manage without sound.
   */
  audio?: AdventureAudio;
  onToast(message: string): void;
}
