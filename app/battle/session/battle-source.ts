/*
 * Turns the launch of a battle into what its connection needs: a transport and the options for
 * connecting. The kind of the launch alone picks the transport, and a local one also gets a host
 * config built from the account and the page options.
 */
import { useAccount } from '#app/account/account-model';
import { battleToken } from '#app/battle/launch/battle-socket';
import { isDebugPageMode, pageOptions } from '#app/shell/page-address';
import { type BattleLaunchConfig, type LocalCoreConfig, localCoreConfigOf } from '#battle/launch-config';
import { dismissLocalCoreWorker, WorkerBattleTransport } from '#battle/worker/worker-battle-transport';
import { choosePlatformAdapter } from '#client/platform/platform-adapter';
import { ReplayTransport } from '#shared/replay/replay-transport';
import type { WsConnectOptions } from '#shared/transport/battle-socket';
import type { BattleTransport } from '#shared/transport/battle-transport';
import { WsBattleTransport } from '#shared/transport/ws-battle-transport';

/** Creates the connection to the match of a launch. Throws if a replay is damaged. */
export function createTransport(launch: BattleLaunchConfig): BattleTransport {
  // A local launch skips this, so a worker of local matches is dismissed only when the next battle
  // doesn't run on this device.
  if (launch.kind !== 'local') dismissLocalCoreWorker();
  switch (launch.kind) {
    case 'online':
      return new WsBattleTransport(choosePlatformAdapter());
    case 'replay':
      return new ReplayTransport(launch.replayBytes ?? new Uint8Array());
    case 'local':
      return new WorkerBattleTransport(hostConfigOf(launch));
  }
}

/**
 * The name is read at the time of the call. With `noworker` among the page options, `useWorker` is
 * false.
 */
export function hostConfigOf(launch: BattleLaunchConfig): LocalCoreConfig {
  return localCoreConfigOf(launch, {
    playerName: useAccount.getState().profile.summonerName,
    enableCombatDebug: isDebugPageMode,
    useWorker: !pageOptions.has('noworker'),
  });
}

/** Options for all kinds of transports. Each of them uses only some. */
export function connectOptionsOf(launch: BattleLaunchConfig): WsConnectOptions {
  // Only a missing address gets a default; the other values stay undefined.
  const { wsUrl = '', wsToken, matchId, spectate, spectateStart, initialFogView, reconnect } = launch;
  return {
    wsUrl,
    token: wsToken,
    refreshToken: battleToken,
    matchId,
    spectate,
    spectateStart,
    initialFogView,
    reconnect,
  };
}
