import type { FogViewMode } from '#shared/transport/battle-transport';

type SpectatorRequest = FogViewMode | 'timeline';

/**
 * Requests of a spectator that the server has not confirmed yet. Confirmations must arrive in the order of
 * the requests.
 */
export class SpectatorConfirmQueue {
  private pending: SpectatorRequest[] = [];

  get waiting(): boolean {
    return this.pending.length > 0;
  }

  /** The newest of the requested views. */
  get lastView(): FogViewMode | undefined {
    return this.pending.findLast((token) => token !== 'timeline');
  }

  awaits(token: SpectatorRequest): boolean {
    return this.pending.includes(token);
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
