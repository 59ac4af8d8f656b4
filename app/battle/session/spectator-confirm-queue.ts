import type { FogViewMode } from '#shared/transport/battle-transport';

type SpectatorRequest = FogViewMode | 'timeline';

/** What a spectator has asked of the server and not yet got. Confirmations count only in the order of the requests. */
export class SpectatorConfirmQueue {
  private pending: SpectatorRequest[] = [];

  get waiting(): boolean {
    return this.pending.length > 0;
  }

  request(token: SpectatorRequest): void {
    this.pending.push(token);
  }

  confirm(token: SpectatorRequest): void {
    if (this.pending[0] === token) this.pending.shift();
  }

  clear(): void {
    this.pending = [];
  }
}
