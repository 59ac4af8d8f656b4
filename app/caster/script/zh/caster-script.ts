import { BRIEFS } from '#app/caster/script/zh/briefs';
import { CAPTIONS } from '#app/caster/script/zh/captions';
import { ANSWER_LINES, VIEWER_WORDS } from '#app/caster/script/zh/chat-lines';
import { CLAIMS } from '#app/caster/script/zh/claims';
import { PLAYBOOK_DEBATES } from '#app/caster/script/zh/debates';
import { DESK_BANTER_PAIRS, HERO_DESK_PAIRS, PHASE_DESK_PAIRS } from '#app/caster/script/zh/desk-pairs';
import { HERO_LINES } from '#app/caster/script/zh/hero-lines';
import { heroTalk } from '#app/caster/script/zh/hero-talk';
import { KILL_LINES } from '#app/caster/script/zh/kill-lines';
import { LENS_LINES } from '#app/caster/script/zh/lens-lines';
import { CASTER_LEXICON, MACRO_LINES } from '#app/caster/script/zh/macro-lines';
import { OBJECTIVE_LINES } from '#app/caster/script/zh/objective-lines';
import { BLUE_PLAYER_PERSONAS, RED_PLAYER_PERSONAS } from '#app/caster/script/zh/player-personas';
import { CALLBACK_LINES, PAYOFF_LINES, PHASE_PLANS, REMARKS } from '#app/caster/script/zh/remarks';
import { SCENE_LINES } from '#app/caster/script/zh/scene-lines';
import { SPEECH } from '#app/caster/script/zh/speech';
import { WORDS } from '#app/caster/script/zh/words';

/** All texts of the casters. */
export const CASTER_SCRIPT = {
  ...SPEECH,
  // Lists of wordings, of which one is chosen at a time
  heroLines: HERO_LINES,
  killLines: KILL_LINES,
  objectiveLines: OBJECTIVE_LINES,
  lensLines: LENS_LINES,
  macroLines: MACRO_LINES,
  sceneLines: SCENE_LINES,
  answerLines: ANSWER_LINES,
  callbackLines: CALLBACK_LINES,
  payoffLines: PAYOFF_LINES,
  heroPairs: HERO_DESK_PAIRS,
  phasePairs: PHASE_DESK_PAIRS,
  banterPairs: DESK_BANTER_PAIRS,
  debates: PLAYBOOK_DEBATES,
  phasePlans: PHASE_PLANS,
  tempoAdvice: CASTER_LEXICON.tempoAndMindset,
  // Lines with one wording, and parts of other lines
  remarks: REMARKS,
  words: WORDS,
  captions: CAPTIONS,
  heroTalk,
  // Texts for the language model, and patterns for checking its answers
  briefs: BRIEFS,
  claims: CLAIMS,
  personas: { blue: BLUE_PLAYER_PERSONAS, red: RED_PLAYER_PERSONAS },
  viewerWords: VIEWER_WORDS,
};
