import { serveMatches } from '../match-pool';
import { playLadderMatch } from './ladder-match';

serveMatches(playLadderMatch);
