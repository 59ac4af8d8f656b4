/*
 * Hands playSteadyMatch to the match pool as this worker's job.
 */
import { serveMatches } from '../matches/match-pool';
import { playSteadyMatch } from './watched-match';

serveMatches(playSteadyMatch);
