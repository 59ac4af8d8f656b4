import type { WorldSocketClient } from '#adventure/open-world/socket/world-socket-client';
import type { PveCombatEvent } from '#adventure/pve-records';
import { buildOf } from '#adventure/session/world-requests';
import type { WorldPlayerState } from '#adventure/world/state/world-player-state';

const RETRY_SEC = 4;

/** Keeps the player in touch with the world server: where it is, and what it does. */
export class WorldLink {
  private sinceTrySec = 0;

  constructor(
    private readonly socket: WorldSocketClient,
    private readonly world: WorldPlayerState,
  ) {
    void socket.connectIfAuthenticated();
  }

  /** Once a frame. */
  step(dtSec: number, nowMs: number): void {
    const { socket, world } = this;
    socket.step(dtSec);
    if (world.onlineAuthoritative) {
      socket.sendPlayerMove(world.player, nowMs);
      return;
    }
    this.sinceTrySec += dtSec;
    if (this.sinceTrySec < RETRY_SEC) return;
    this.sinceTrySec = 0;
    void socket.connectIfAuthenticated();
  }

  /** What happened here that the server has to know. */
  report(event: PveCombatEvent): void {
    const { socket, world } = this;
    if (!world.onlineAuthoritative) return;
    if (event.kind === 'combat_command') socket.sendCombatCommand(event);
    else if (event.kind === 'gather' && event.targetId) socket.sendGatherComplete(event.targetId);
    else if (event.kind === 'dodge' && event.dodgeInput) socket.sendDodge();
    else if (event.kind === 'levelup') this.syncBuild();
  }

  syncBuild(): void {
    this.socket.sendBuildSync(buildOf(this.world.player));
  }

  /** After a journey. */
  follow(): void {
    const { player, sect } = this.world;
    void this.socket.switchRegionOrChannel(player.region, this.socket.channelId, player.level, sect.sectId);
  }
}
