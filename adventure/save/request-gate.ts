import type { DeviceRecords } from '#adventure/save/local-world-save';
import { listOf } from '#shared/text/outside-values';

const KEYS = 'vantor_rift_stage_requests_v1';
const KEYS_KEPT = 20;

/** Native apps give their sessions no other storage, but all sessions run in the same program. */
let kept: unknown;
const MEMORY: DeviceRecords = {
  read: () => kept,
  write: (_key, value) => {
    kept = value;
  },
};

/**
 * Allows only one request at a time. A repeated request keeps its key until it succeeds, so that the server
 * can distinguish a retry from a second purchase, even if the player has left or reloaded the page in the meantime.
 */
export class IdempotentRequestGate {
  private busy = false;

  constructor(private readonly device = MEMORY) {}

  get inFlight(): boolean {
    return this.busy;
  }

  async request<Reply>(body: object, send: (idempotencyKey: string) => Promise<Reply>): Promise<Reply> {
    if (this.busy) throw new Error('上一笔挑战操作正在确认中');
    const text = JSON.stringify(body);
    const key = this.pending.get(text) ?? createKey();
    this.keep(this.pending.set(text, key));
    this.busy = true;
    try {
      const reply = await send(key);
      const { pending } = this;
      pending.delete(text);
      this.keep(pending);
      return reply;
    } finally {
      this.busy = false;
    }
  }

  /** Read anew each time, because another tab may have repeated the request. */
  private get pending(): Map<string, string> {
    return new Map(listOf(this.device.read(KEYS)) as [string, string][]);
  }

  private keep(pending: Map<string, string>): void {
    this.device.write(KEYS, [...pending].slice(-KEYS_KEPT));
  }
}

function createKey(): string {
  return `st_${Date.now().toString(36)}_${Math.random().toString(36).slice(2)}`;
}
