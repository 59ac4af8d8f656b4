import { playBotMatch } from './bot-match';
import { playStagedBattle } from './staged-battle';

/** The matches that other engines can be asked to play. Each engine must return the same numbers. */
export const plays = { playBotMatch, playStagedBattle };

/** Makes them available in engines without modules. */
Object.assign(globalThis, plays);
