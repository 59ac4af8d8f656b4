import { parentPort } from 'node:worker_threads';
import { type MatchRequest, playWatchedMatch } from './watched-match';

/** Plays the matches that it is sent, one after the other. */
parentPort?.on('message', (request: MatchRequest) => parentPort?.postMessage(playWatchedMatch(request)));
