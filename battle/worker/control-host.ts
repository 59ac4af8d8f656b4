import type { LocalCoreHost } from '#battle/host/local-core-host';
import type { LocalCoreInMessage } from '#battle/worker/protocol';

/**
 * Carries out what the page asks of its match; the other messages concern the worker itself. Where there is none, the
 * page calls this directly, so this file must not load the simulation.
 */
export function controlHost(host: LocalCoreHost, message: LocalCoreInMessage): void {
  switch (message.t) {
    case 'cmd':
      host.applyCmdBatchBytes(message.bytes);
      return;
    case 'pause':
      host.setPaused(message.paused);
      return;
    case 'rate':
      host.setPlaybackRate(message.rate);
      return;
    case 'fog':
      host.setFogViewMode(message.mode);
      return;
    case 'resync':
      host.resync();
      return;
    case 'vote':
      host.applyVote(message.voteKind);
      return;
    case 'training':
      host.applyTrainingAction(message.action);
      return;
    case 'minion_doctrine':
      host.applyMinionDoctrine(message.action);
      return;
    case 'combat_debug_sub':
      host.setCombatDebugSubscription(message.sub);
      return;
  }
}
