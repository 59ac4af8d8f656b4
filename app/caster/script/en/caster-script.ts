import { BRIEFS, EVENT_BRIEFS } from '#app/caster/script/en/briefs';
import { CAPTIONS } from '#app/caster/script/en/captions';
import { ANSWER_LINES, VIEWER_WORDS } from '#app/caster/script/en/chat-lines';
import { CLAIMS } from '#app/caster/script/en/claims';
import { PLAYBOOK_DEBATES } from '#app/caster/script/en/debates';
import { DESK_BANTER_PAIRS, HERO_DESK_PAIRS, PHASE_DESK_PAIRS } from '#app/caster/script/en/desk-pairs';
import { sentence } from '#app/caster/script/en/grammar';
import { HERO_LINES } from '#app/caster/script/en/hero-lines';
import { heroTalk } from '#app/caster/script/en/hero-talk';
import { KILL_LINES } from '#app/caster/script/en/kill-lines';
import { LENS_LINES } from '#app/caster/script/en/lens-lines';
import { MACRO_LINES, TEMPO_ADVICE } from '#app/caster/script/en/macro-lines';
import { inEnglish } from '#app/caster/script/en/names';
import { OBJECTIVE_LINES } from '#app/caster/script/en/objective-lines';
import { PERSONAS } from '#app/caster/script/en/player-personas';
import { CALLBACK_LINES, PAYOFF_LINES, PHASE_PLANS, REMARKS } from '#app/caster/script/en/remarks';
import { SCENE_CLAUSES, SCENE_LINES } from '#app/caster/script/en/scene-lines';
import { SPEECH } from '#app/caster/script/en/speech';
import { WORDS } from '#app/caster/script/en/words';
import type { CasterScript } from '#app/caster/script/script';

/** All texts of the casters. */
export const CASTER_SCRIPT: CasterScript = {
  ...SPEECH,
  heroLines: inEnglish(HERO_LINES, sentence),
  killLines: inEnglish(KILL_LINES, sentence),
  objectiveLines: inEnglish(OBJECTIVE_LINES, sentence),
  lensLines: inEnglish(LENS_LINES, sentence),
  macroLines: inEnglish(MACRO_LINES, sentence),
  sceneLines: { ...inEnglish(SCENE_CLAUSES), ...inEnglish(SCENE_LINES, sentence) },
  answerLines: inEnglish(ANSWER_LINES, sentence),
  callbackLines: inEnglish(CALLBACK_LINES, sentence),
  payoffLines: inEnglish(PAYOFF_LINES, sentence),
  heroPairs: HERO_DESK_PAIRS,
  phasePairs: PHASE_DESK_PAIRS,
  banterPairs: DESK_BANTER_PAIRS,
  debates: PLAYBOOK_DEBATES,
  phasePlans: inEnglish(PHASE_PLANS, sentence),
  tempoAdvice: TEMPO_ADVICE,
  remarks: inEnglish(REMARKS, sentence),
  words: inEnglish(WORDS),
  captions: inEnglish(CAPTIONS, sentence),
  heroTalk,
  briefs: { ...inEnglish(BRIEFS, sentence), ...EVENT_BRIEFS },
  claims: CLAIMS,
  personas: PERSONAS,
  viewerWords: VIEWER_WORDS,
};
