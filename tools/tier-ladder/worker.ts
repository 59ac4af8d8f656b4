/*
 * Hands playLadderMatch to the match pool as this worker's job.
 */
import { serveMatches } from '../matches/match-pool';
import { playLadderMatch } from './ladder-match';

serveMatches(playLadderMatch);
