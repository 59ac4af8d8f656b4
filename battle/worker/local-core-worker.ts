/*
 * Joins the page to one WorkerMatch: messages from the page go to its receive method, and its
 * reports are posted back with their transfer lists.
 */
import type { LocalCoreInMessage } from '#battle/worker/protocol';
import { WorkerMatch } from '#battle/worker/worker-match';

/** Entry point of the worker that runs local matches. */

const page = self as unknown as {
  onmessage: ((event: MessageEvent<LocalCoreInMessage>) => void) | null;
  postMessage(message: unknown, transfer?: Transferable[]): void;
};
const match = new WorkerMatch((message, transfer = []) => page.postMessage(message, transfer));
page.onmessage = ({ data }) => match.receive(data);
