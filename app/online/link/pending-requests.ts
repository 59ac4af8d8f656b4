import { ApiError } from '#app/account/api-error';
import type { LobbyReply } from '#shared/lobby/lobby-messages';
import { say } from '#ui/language/i18n';

const REPLY_MS = 6000;
const LAST_LOOK_MS = 500;

/**
 * Calls `act` if no message has stopped it in time. A page that was suspended handles its overdue timers
 * before the messages that arrived in the meantime. Therefore the last part of the time only starts when the
 * first part is over.
 */
export function unlessHeard(withinMs: number, act: () => void): () => void {
  let timer = setTimeout(() => {
    timer = setTimeout(act, LAST_LOOK_MS);
  }, withinMs - LAST_LOOK_MS);
  return () => clearTimeout(timer);
}

/** Requests without a reply yet, by `rid`. */
export class PendingRequests {
  private readonly waiting = new Map<number, (failure?: Error) => void>();

  replyTo(rid: number): Promise<void> {
    return new Promise((resolve, reject) => {
      const end = (failure?: Error) => {
        stopWaiting();
        this.waiting.delete(rid);
        if (failure) reject(failure);
        else resolve();
      };
      const giveUp = () => end(new Error(say('大厅请求响应超时', 'The lobby did not reply in time')));
      const stopWaiting = unlessHeard(REPLY_MS, giveUp);
      this.waiting.set(rid, end);
    });
  }

  /** If nobody is waiting for a refused request, the refusal is reported to `onStray`. */
  settle({ rid, ok, code, params }: LobbyReply, onStray?: (text: string) => void): void {
    const end = this.waiting.get(rid);
    const refusal = code ? new ApiError(code, String(code), params) : undefined;
    const shownCode = code ?? 'UNKNOWN';
    if (ok) end?.();
    else if (end) end(refusal ?? new Error(say('操作未通过', 'That was refused')));
    else
      onStray?.(
        refusal?.message ?? say(`操作未通过（错误码 ${shownCode}）`, `That was refused (code ${shownCode})`),
      );
  }

  failAll(failure: Error): void {
    for (const end of this.waiting.values()) end(failure);
  }
}
