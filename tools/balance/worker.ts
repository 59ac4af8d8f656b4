import { serveMatches } from '../match-pool';
import { playScoredMatch } from './scored-match';

serveMatches(playScoredMatch);
