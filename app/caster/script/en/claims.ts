/*
 * Gives the patterns that detect claims about kills and results in a line, and splits a kill
 * sentence into a killer part and a victim part. The parts are stretches of text, not bare names,
 * so a caller still has to look for heroes in them.
 */
import { MULTI_KILLS } from '#app/caster/script/en/speech';
import type { CasterScript } from '#app/caster/script/script';

const KILL_VERB =
  /\b(?:kill(?:s|ed)|slays?|slain|takes? (?:down|out)|taken (?:down|out)|took (?:down|out)|finish(?:es|ed)|cuts? down|drops|dropped|deletes?d?|eliminate[sd]?|executes?d?)\b/i;
/** In "Vagner falls to Lyra", the victim comes first. */
const FALL = /\b(?:falls?|fell|goes down|went down|dies|died|loses?|lost) to\b/i;

/** Patterns for checking what a line from the language model claims. */
export const CLAIMS: CasterScript['claims'] = {
  unknowable: /\bsolo kill|\bace\b|\bsteals?\b|\bstolen\b/i,
  firstBlood: /first blood/i,
  namesTheBlow:
    /\b(ultimate|ult|skill|auto-?attack|smite|ignite|flash)\b.{0,24}\b(kills?|finish(es)?|takes? (down|out)|ends|lands)\b/i,
  feats: [...MULTI_KILLS, 'solo kill', 'first blood', 'kills ', 'killed', 'slain', 'steals'],
  result:
    /\bkill|\bslain|first blood|double|triple|quadra|penta|\bace\b|victory|\bwins?\b|\bwon\b|destroy|(?<!\bto )\b(break|secure|steal)s?\b|takes? (down|out)|falls|finish|goes down|is down/i,
  partsOfKill(text) {
    const fall = FALL.exec(text);
    // This runs before the verb search because the victim stands first here.
    if (fall) return { victim: text.slice(0, fall.index), killer: text.slice(fall.index) };
    const verb = KILL_VERB.exec(text);
    if (!verb) return undefined;
    const [before, after] = [text.slice(0, verb.index), text.slice(verb.index + verb[0].length)];
    // "Vagner was slain by Lyra" leaves " by Lyra" after the verb, so the sides swap; "Lyra kills
    // Vagner" keeps the killer in front.
    return /^\s*by\b/i.test(after) ? { victim: before, killer: after } : { killer: before, victim: after };
  },
};
