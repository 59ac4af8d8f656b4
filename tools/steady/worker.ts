import { serveMatches } from '../match-pool';
import { playSteadyMatch } from './watched-match';

serveMatches(playSteadyMatch);
