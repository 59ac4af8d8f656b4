/** Something the native app runs: a battle or an adventure session. */
export interface HostRun {
  /** The answer is the view as JSON. */
  frame(dtSec: number): string;
  /** One input of the player. */
  action(kind: string, x: number, y: number, n: number): unknown;
  /** An event of the app's socket: "open", "close" or a message. */
  incoming(kind: string, data: string): void;
  /** The reply to a request of an adventure. */
  response?(id: number, text: string): void;
  /** A fresh access token. */
  updateAccess(token: string): void;
  /** Called when it is no longer needed. */
  stop?(): void;
}
