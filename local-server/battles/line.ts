import type { WebSocket } from 'ws';
import { encodeServerMessage, type Sent } from './wire';

/**
 * About half a minute of frames. Clients that are further behind are disconnected, because a reconnect is
 * faster.
 */
const MAX_UNREAD_BYTES = 512 * 1024;
/** Clients do not reconnect after this code. */
const CLOSED_FOR_GOOD = 4018;

/** The connection to a player or spectator. */
export class Line {
  constructor(readonly socket: WebSocket) {}

  send(message: Sent): void {
    const { socket } = this;
    if (socket.bufferedAmount > MAX_UNREAD_BYTES) socket.terminate();
    else if (socket.readyState === socket.OPEN) socket.send(encodeServerMessage(message));
  }

  notice(code: string, detail?: string): void {
    this.send({ t: 'notice', code, detail });
  }

  /** Sends a last message and closes the connection permanently, at once or after a while. */
  end(last: Sent, afterMs = 0): void {
    this.send(last);
    const close = () => this.socket.close(CLOSED_FOR_GOOD);
    if (afterMs > 0) setTimeout(close, afterMs).unref();
    else close();
  }

  turnAway(code: keyof typeof REFUSALS): void {
    this.end({ t: 'error', code, message: REFUSALS[code] });
  }
}

const REFUSALS = {
  not_in_match: '对局已结束或已被中止',
  replaced: '该对局连接已被新设备接管',
  spectate_forbidden: '不能观战自己所在的对局',
  spectators_full: '观战席已满',
  version_mismatch: '客户端版本不符，请刷新后重试',
};
