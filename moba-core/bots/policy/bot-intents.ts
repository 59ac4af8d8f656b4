/**
 * What a bot can be doing. The position in this list is the intent's index in the neural network's output,
 * so new intents must be added at the end.
 */
export const BOT_INTENTS = [
  'RETREAT',
  'RECALL',
  'FIGHT_ENGAGE',
  'KITE_POKE',
  'PEEL_ALLY',
  'OBJECTIVE_CONTEST',
  'HOLD_VISION',
  'INVADE_BUFF',
  'SIEGE_TOWER',
  'GANK_ROAM',
  'BUSH_AMBUSH',
  'JUNGLE_CLEAR',
  'WAVE_CONTROL',
  'CATCH_WAVE',
  'ADVANCE_MACRO',
] as const;
export type BotIntent = (typeof BOT_INTENTS)[number];

export const BotIntentIndex = Object.fromEntries(
  BOT_INTENTS.map((intent, index) => [intent, index]),
) as Readonly<Record<BotIntent, number>>;
