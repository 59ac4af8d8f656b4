import { useAccount } from '#app/account/account-model';
import { battleToken } from '#app/battle/launch/battle-socket';
import { isDebugPageMode, pageWishes } from '#app/boot/page-address';
import { type BattleLaunchConfig, localCoreConfigOf } from '#battle/launch-config';
import { WorkerBattleTransport } from '#battle/worker/worker-battle-transport';
import { choosePlatformAdapter } from '#client/platform/platform-adapter';
import { ReplayTransport } from '#shared/replay/replay-transport';
import type { BattleTransport } from '#shared/transport/battle-transport';
import { WsBattleTransport, type WsConnectOptions } from '#shared/transport/ws-battle-transport';

/** Where the match of a launch runs. A spoiled replay is refused here. */
export function createTransport(launch: BattleLaunchConfig): BattleTransport {
  const { online, profile } = useAccount.getState();
  switch (launch.kind) {
    case 'online':
      return new WsBattleTransport(choosePlatformAdapter());
    case 'replay':
      return new ReplayTransport(launch.replayBytes ?? new Uint8Array());
    case 'local':
      return new WorkerBattleTransport(
        localCoreConfigOf(launch, {
          // Who has chosen no name goes by the hero's.
          playerName: online ? profile.summonerName : undefined,
          enableCombatDebug: isDebugPageMode,
          useWorker: !pageWishes.has('noworker'),
        }),
      );
  }
}

/** Each transport reads what it needs of these. */
export function connectOptionsOf(launch: BattleLaunchConfig): WsConnectOptions {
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
