import { serveMatches } from '../match-pool';
import { playPolicyMatch } from './policy-match';

serveMatches(playPolicyMatch);
