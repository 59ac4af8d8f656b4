import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { WebSocket } from 'ws';
import { type ApiClient, apiClient, createApiClient } from '#app/account/api-client';
import type { Device } from '#app/account/client/device';
import { getSelectedRegionId } from '#app/account/region-choice';
import { type LocalServer, type LocalServerOptions, startLocalServer } from '#server/local-server';
import type { RoleRecord } from '#shared/account-api/roles';

export interface TestPlayer {
  client: ApiClient;
  accountId: string;
  role: RoleRecord;
}

export interface TestServer extends LocalServer {
  dataDir: string;
  /** A signed-out client on its own device, or on a given one. */
  client(device?: Partial<Device>): ApiClient;
  /** A guest with a role in the default region. */
  player(name?: string): Promise<TestPlayer>;
  /** The player at another device, with a login of its own. Turns a guest into an account. */
  otherDevice(player: TestPlayer): Promise<TestPlayer>;
  /** Connects the page's own `apiClient` to this server, signed out and with an empty `localStorage`. */
  openPage(): ApiClient;
  /** A player that uses the page's own `apiClient`, for the models of screens. */
  pagePlayer(name?: string): Promise<TestPlayer>;
  /** Closes the server and starts a new one on the same port with the same data. */
  restart(): Promise<TestServer>;
}

/** The real server on a free port. Its data folder is deleted when it closes. */
export function startTestServer(pageDir?: string): Promise<TestServer> {
  return serveForTests({ port: 0, dataDir: mkdtempSync(join(tmpdir(), 'vantor-rift-')), pageDir });
}

async function serveForTests(options: LocalServerOptions): Promise<TestServer> {
  const { dataDir } = options;
  const running = await startLocalServer(options);
  let players = 0;
  // The page's sockets use the global class, which Node 20 does not have.
  Object.assign(globalThis, { WebSocket });

  const client = (device?: Partial<Device>) => {
    const storage = memoryStorage();
    return createApiClient({ origin: running.url, storage: () => storage, fetch, ...device });
  };
  const openPage = () => {
    Object.defineProperty(globalThis, 'localStorage', {
      value: memoryStorage(),
      configurable: true,
      writable: true,
    });
    apiClient.device.origin = running.url;
    apiClient.setSession(undefined);
    return apiClient;
  };
  const enter = async (client: ApiClient, name = `道友${++players}`) => {
    const { accountId } = await client.guestLogin();
    const { role } = await client.createRole(getSelectedRegionId(), name, 'pk_jianxian');
    return { client, accountId, role };
  };
  return {
    ...running,
    dataDir,
    client,
    openPage,
    player: (name) => enter(client(), name),
    async otherDevice(player) {
      const login = [`wanderer${++players}`, 'passw0rd'] as const;
      await player.client.upgrade(...login);
      const other = client();
      await other.login(...login);
      return { ...player, client: other };
    },
    pagePlayer: (name) => enter(openPage(), name),
    async restart() {
      await running.close();
      return serveForTests({ ...options, port: Number(new URL(running.url).port) });
    },
    async close() {
      await running.close();
      rmSync(dataDir, { recursive: true, force: true });
    },
  };
}

function memoryStorage(): ReturnType<Device['storage']> {
  const values = new Map<string, string>();
  return {
    getItem: (key) => values.get(key) ?? null,
    setItem: (key, value) => void values.set(key, value),
    removeItem: (key) => void values.delete(key),
  };
}
