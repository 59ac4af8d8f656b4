/**
 * Allows only one request at a time. A repeated request keeps its key until it succeeds, so that the server
 * can distinguish a retry from a second purchase.
 */
export class IdempotentRequestGate {
  private readonly pending = new Map<string, string>();
  private busy = false;

  get inFlight(): boolean {
    return this.busy;
  }

  async request<Reply>(body: object, send: (idempotencyKey: string) => Promise<Reply>): Promise<Reply> {
    if (this.busy) throw new Error('上一笔挑战操作正在确认中');
    const text = JSON.stringify(body);
    const key = this.pending.get(text) ?? createKey();
    this.pending.set(text, key);
    this.busy = true;
    try {
      const reply = await send(key);
      this.pending.delete(text);
      return reply;
    } finally {
      this.busy = false;
    }
  }
}

function createKey(): string {
  return `st_${Date.now().toString(36)}_${Math.random().toString(36).slice(2)}`;
}
