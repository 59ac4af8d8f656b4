/*
 * Lets the workers started by tools/balance.ts answer requests with scored matches.
 */
import { serveMatches } from '../matches/match-pool';
import { playScoredMatch } from './scored-match';

serveMatches(playScoredMatch);
