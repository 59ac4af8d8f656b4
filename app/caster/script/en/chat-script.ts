import {
  ALLY_LINES,
  ALLY_REPLIES,
  CROWD_BADGES,
  CROWD_HEARS,
  CROWD_LINES,
  CROWD_WORDS,
  VIEWER_NAMES,
} from '#app/caster/script/en/chat-lines';
import { inEnglish } from '#app/caster/script/en/names';
import { SPEECH } from '#app/caster/script/en/speech';
import type { ChatScript } from '#app/caster/script/script';

/** Texts of bots and simulated viewers. As in a real chat, sentences may start with a small letter. */
export const CHAT_SCRIPT: ChatScript = {
  ...SPEECH,
  allyLines: inEnglish(ALLY_LINES),
  allyReplies: ALLY_REPLIES,
  crowdLines: inEnglish(CROWD_LINES),
  crowdBadges: CROWD_BADGES,
  crowdHears: CROWD_HEARS,
  crowdWords: CROWD_WORDS,
  viewerNames: VIEWER_NAMES,
};
