/*
 * Runs in each worker thread and answers match requests with reports.
 */
import { serveMatches } from '../matches/match-pool';
import { playWatchedMatch } from './watched-match';

serveMatches(playWatchedMatch);
