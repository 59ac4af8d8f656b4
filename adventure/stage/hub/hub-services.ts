import type { SaveAccount } from '#adventure/save/cloud-saves';
import type { DeviceRecords } from '#adventure/save/local-world-save';
import type { MethodsOf } from '#shared/account-api/operation';
import type { STAGE_OPERATIONS } from '#shared/account-api/stages';

/** What the stages use of the account client. */
export type StageAccount = MethodsOf<typeof STAGE_OPERATIONS> & SaveAccount;

/** What the app lends the stage mode. */
export interface StageServices {
  account: StageAccount;
  device: DeviceRecords;
  playerName?: string;
  /** The party, the player first, of runs for which the server names none. */
  coopPartyNames?: readonly string[];
  onToast(message: string): void;
  /** The server has changed the wallet. */
  onAssetsUpdated?(): void;
}
