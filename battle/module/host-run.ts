/** What the shell drives from one start to the next: a battle, or the session of an adventure. */
export interface HostRun {
  /** The answer is the view as JSON. */
  frame(dtSec: number): string;
  /** One input of the player. */
  action(kind: string, x: number, y: number, n: number): unknown;
  /** News of the shell's real socket: "open", "close", or anything else for a message. */
  incoming(kind: string, data: string): void;
  /** The reply to a request of an adventure. */
  response?(id: number, text: string): void;
  /** A fresh access token. */
  updateAccess(token: string): void;
  /** Nothing is asked of it any more. */
  stop?(): void;
}
