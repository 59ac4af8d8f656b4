import {
  ALLY_CHAT_LINES,
  ALLY_REPLIES,
  AUDIENCE_REACTION_LINES,
  CROWD_BADGES,
  CROWD_HEARS,
  CROWD_REACTION_LINES,
  CROWD_WORDS,
  SIMULATED_VIEWER_NAMES,
} from '#app/caster/script/zh/chat-lines';
import { SPEECH } from '#app/caster/script/zh/speech';

/** Texts of bots and simulated viewers. */
export const CHAT_SCRIPT = {
  ...SPEECH,
  allyLines: { ...ALLY_CHAT_LINES, ...CROWD_REACTION_LINES },
  allyReplies: ALLY_REPLIES,
  crowdLines: { ...AUDIENCE_REACTION_LINES, ...CROWD_REACTION_LINES },
  crowdBadges: CROWD_BADGES,
  crowdHears: CROWD_HEARS,
  crowdWords: CROWD_WORDS,
  viewerNames: SIMULATED_VIEWER_NAMES,
};
