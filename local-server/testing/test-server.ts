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
  /** A signed-out client, on a device of its own unless it is given that of another. */
  client(device?: Partial<Device>): ApiClient;
  /** A guest with a role in the default region. */
  player(name?: string): Promise<TestPlayer>;
  /** Points the page's own `apiClient` at this server, signed out and with an empty `localStorage`. */
  openPage(): ApiClient;
  /** A player on the page's own `apiClient`, for the models of screens. */
  pagePlayer(name?: string): Promise<TestPlayer>;
  /** The server that takes its place, on the same port and with the same data. */
  restart(): Promise<TestServer>;
}

/** The real server on a free port, with a data folder that goes when it is closed. */
export function startTestServer(pageDir?: string): Promise<TestServer> {
  return serveForTests({ port: 0, dataDir: mkdtempSync(join(tmpdir(), 'vantor-rift-')), pageDir });
}

async function serveForTests(options: LocalServerOptions): Promise<TestServer> {
  const { dataDir } = options;
  const running = await startLocalServer(options);
  let players = 0;
  // The page's sockets ask the platform for this, and Node 20 has none.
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
