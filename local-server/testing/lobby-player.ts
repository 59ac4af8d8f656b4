import { vi } from 'vitest';
import { LobbyClient } from '#app/online/link/lobby-client';
import type { LobbyCallbacks } from '#shared/lobby/lobby-callbacks';
import type { TestPlayer, TestServer } from './test-server';

type Heard<Name extends keyof LobbyCallbacks> = Parameters<Required<LobbyCallbacks>[Name]>;

/** A player with the page's own lobby client, and a record of all its callbacks. */
export interface LobbyPlayer extends TestPlayer {
  roleId: string;
  lobby: LobbyClient;
  heard<Name extends keyof LobbyCallbacks>(name: Name): Heard<Name>[];
  /** Waits until the latest call of this callback passes the test. */
  hears<Name extends keyof LobbyCallbacks>(
    name: Name,
    test?: (...heard: Heard<Name>) => unknown,
  ): Promise<Heard<Name>>;
}

/** Connects a new player, or an existing one again. Disconnect it before closing the server. */
export async function enterLobby(server: TestServer, known?: TestPlayer): Promise<LobbyPlayer> {
  const player = known ?? (await server.player());
  const lobby = new LobbyClient(player.client, () => player.role.regionId);
  const calls: [name: unknown, values: unknown[]][] = [];
  const heard: LobbyPlayer['heard'] = (name) =>
    calls.filter(([called]) => called === name).map(([, values]) => values as never);
  const hears: LobbyPlayer['hears'] = (name, test = () => true) =>
    vi.waitFor(
      () => {
        const latest = heard(name).at(-1);
        if (latest && test(...latest)) return latest;
        throw new Error(`The latest ${name} is ${JSON.stringify(latest)}`);
      },
      { timeout: 30_000, interval: 10 },
    );
  lobby.setCallbacks(
    new Proxy(
      {},
      {
        get:
          (_, name) =>
          (...values: unknown[]) =>
            calls.push([name, values]),
      },
    ),
  );
  await lobby.connect();
  return { ...player, roleId: player.role.roleId, lobby, heard, hears };
}
