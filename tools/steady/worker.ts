import { parentPort } from 'node:worker_threads';
import { playSteadyMatch, type SteadyReport, type SteadyRequest } from './watched-match';

/** What a worker tells: how far it is, then how the match went. */
export type SteadyMessage = { tick: number } | { report: SteadyReport };

const port = parentPort!;
port.on('message', (request: SteadyRequest) => {
  const tell = (message: SteadyMessage) => port.postMessage(message);
  tell({ report: playSteadyMatch(request, (tick) => tell({ tick })) });
});
