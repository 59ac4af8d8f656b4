import { serveMatches } from '../match-pool';
import { playWatchedMatch } from './watched-match';

serveMatches(playWatchedMatch);
