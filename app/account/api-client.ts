import type { LoginReply } from '#shared/account-api/accounts';
import type { AnyOperation, ReplyOf } from '#shared/account-api/operation';
import { OPERATIONS, type Operations } from '#shared/account-api/operations';
import { AccountClient } from './client/account-client';
import { type Device, THIS_PAGE } from './client/device';
import { ScreenClient } from './client/screen-client';
import type { ApiSession } from './client/stored-session';

type Method<O extends AnyOperation> = (
  ...args: Parameters<O['pack']>
) => Promise<O['access'] extends 'sign-in' ? ApiSession : ReplyOf<O>>;

/**
 * The session and one method for each operation of the account server. All failures are of type `ApiError`.
 */
export type ApiClient = AccountClient & {
  [Name in Exclude<keyof Operations, keyof AccountClient>]: Method<Operations[Name]>;
};

/** The client of this page. */
export const apiClient = createApiClient(THIS_PAGE, ScreenClient);

export function createApiClient(device: Device, Client = AccountClient): ApiClient {
  const client = new Client(device);
  const methodOf =
    (operation: AnyOperation) =>
    (...args: never) => {
      const reply = client.call(operation, operation.pack(...args));
      return operation.access === 'sign-in' ? client.startSession(reply as Promise<LoginReply>) : reply;
    };
  // Operations that change the session have their own methods.
  const plain = Object.entries<AnyOperation>(OPERATIONS).filter(([name]) => !(name in client));
  for (const [name, operation] of plain) Object.assign(client, { [name]: methodOf(operation) });
  return client as ApiClient;
}
