import { playBotMatch } from './bot-match';
import { playStagedBattle } from './staged-battle';

/** What other engines can be asked to play; the numbers that come back are to be the same in each of them. */
export const plays = { playBotMatch, playStagedBattle };

/** The entry of the script for engines without modules. */
Object.assign(globalThis, plays);
