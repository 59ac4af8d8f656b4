/*
 * Lets the match pool run `playPolicyMatch` for the matches it serves.
 */
import { serveMatches } from '../matches/match-pool';
import { playPolicyMatch } from './policy-match';

serveMatches(playPolicyMatch);
