import type { SaveAccount } from '#adventure/save/cloud-saves';
import type { DeviceRecords } from '#adventure/save/local-world-save';
import type { MethodsOf } from '#shared/account-api/operation';
import type { STAGE_OPERATIONS } from '#shared/account-api/stages';

/** The parts of the account client used by the stages. */
export type StageAccount = MethodsOf<typeof STAGE_OPERATIONS> & SaveAccount;

/** Services provided by the app. */
export interface StageServices {
  account: StageAccount;
  device: DeviceRecords;
  playerName?: string;
  /** The party, starting with the player, for runs whose party is not chosen by the server. */
  coopPartyNames?: readonly string[];
  onToast(message: string): void;
  /** Without 3D graphics no run starts, because it would cost stamina and show nothing. */
  canDraw(): boolean;
  /** Called when the server has changed the wallet. */
  onAssetsUpdated?(): void;
}
