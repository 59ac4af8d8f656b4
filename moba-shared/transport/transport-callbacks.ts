/*
 * Gives a match source the registration half of `BattleTransport`, so that a subclass only has to
 * report what happens. Each `on…` method puts its argument into a protected field, and the
 * subclass calls that field when the matching message or state change occurs. Nothing is stored
 * for later: what is reported before a callback is set does not reach it.
 */
import type {
  ConnectionState,
  FrameCallback,
  MatchOverInfo,
  WelcomeMessage,
} from '#shared/transport/battle-transport';
import type { CmdAck } from '#shared/wire/command-record';

/** Stores the callbacks of a match source, one of each kind; a new one replaces the old. */
export abstract class TransportCallbacks {
  /**
   * All of these fields are undefined until set, so a subclass must call them with `?.`.
   */
  protected welcomeCallback?: (welcome: WelcomeMessage) => void;
  protected frameCallback?: FrameCallback;
  protected cmdAckCallback?: (ack: CmdAck) => void;
  protected pongCallback?: (clientTimeMs: number, serverTimeMs: number) => void;
  protected noticeCallback?: (code: string, detail?: string) => void;
  protected overCallback?: (over: MatchOverInfo) => void;
  protected stateCallback?: (state: ConnectionState) => void;

  onWelcome(callback: (welcome: WelcomeMessage) => void): void {
    this.welcomeCallback = callback;
  }

  onFrame(callback: FrameCallback): void {
    this.frameCallback = callback;
  }

  onCmdAck(callback: (ack: CmdAck) => void): void {
    this.cmdAckCallback = callback;
  }

  onPong(callback: (clientTimeMs: number, serverTimeMs: number) => void): void {
    this.pongCallback = callback;
  }

  onNotice(callback: (code: string, detail?: string) => void): void {
    this.noticeCallback = callback;
  }

  onOver(callback: (over: MatchOverInfo) => void): void {
    this.overCallback = callback;
  }

  onStateChange(callback: (state: ConnectionState) => void): void {
    this.stateCallback = callback;
  }
}
