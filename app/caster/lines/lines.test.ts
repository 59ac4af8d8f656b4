/*
 * Runs the same checks over the line banks spread into one object, without knowing what a single
 * line says. Facts are simulated by a proxy, so a template can ask for any name and still gets a
 * string, or undefined where the table of optional facts allows it. The resulting texts are
 * checked for gaps left by absent facts and for openings that repeat within a bank.
 */
import { expect, test } from 'vitest';
import {
  ALLY_CHAT_LINES,
  ANSWER_LINES,
  AUDIENCE_REACTION_LINES,
  CROWD_REACTION_LINES,
} from '#app/caster/lines/chat-lines';
import { HERO_LINES } from '#app/caster/lines/hero-lines';
import { KILL_LINES } from '#app/caster/lines/kill-lines';
import { LEAD_IN_LINES } from '#app/caster/lines/lead-in-lines';
import { LENS_LINES } from '#app/caster/lines/lens-lines';
import { MACRO_LINES } from '#app/caster/lines/macro-lines';
import { OBJECTIVE_LINES } from '#app/caster/lines/objective-lines';
import { SCENE_LINES } from '#app/caster/lines/scene-lines';
import { lineStem } from '#app/caster/memory/line-forms';

/**
 * Bank name to the facts its templates must cope without. A fact not listed here is supplied in
 * the test, so a new optional fact stays unchecked until it is added.
 */
const MAY_BE_MISSING = {
  carrySpotlightLead: ['itemName'],
  lens_ult_1: ['named'],
  lens_dmg_1: ['cue'],
  lens_tank_1: ['share'],
  lens_sup_1: ['share'],
  solo_hot: ['item', 'cue'],
  solo_clr: ['kit'],
  qa_hero: ['item', 'touch'],
  qa_mvp: ['damage', 'cue'],
  killLead: ['skill'],
  fallLead: ['killer'],
  firstBloodFemale: ['hpPct'],
  killFollowFemale: ['extra'],
  fightLead: ['skill'],
  burstTradeLead: ['skill'],
  turret_dive_swap: ['other', 'seconds'],
  cc_chain: ['other', 'seconds'],
  parry_block: ['other', 'seconds'],
  epicContestLead: ['detail'],
  monsterFightFemale: ['extra'],
} as Record<string, string[]>;

test('every bank has several wordings, which read well without the facts that may be missing', () => {
  for (const [name, bank] of Object.entries({
    ...HERO_LINES,
    ...KILL_LINES,
    ...LEAD_IN_LINES,
    ...ANSWER_LINES,
    ...AUDIENCE_REACTION_LINES,
    ...CROWD_REACTION_LINES,
    ...ALLY_CHAT_LINES,
    ...LENS_LINES,
    ...MACRO_LINES,
    ...SCENE_LINES,
    ...OBJECTIVE_LINES,
  })) {
    // Without an argument, a fact reads as its own name, so `c.hero` gives "hero"; with one, the
    // facts that are supplied all share that value.
    const wordings = (fact?: string) => {
      const facts = new Proxy(
        {},
        { get: (_, key: string) => (MAY_BE_MISSING[name]?.includes(key) ? undefined : (fact ?? key)) },
      );
      return bank.map((template) => template(facts as never));
    };
    // Besides a literal "undefined", this catches a comma directly followed by another comma, a
    // full stop or an exclamation mark, as an omitted clause would leave.
    for (const line of wordings()) expect(line, name).not.toMatch(/undefined|，[，。！]/);
    // Whomever they are about, no two may begin in the same way.
    const stems = wordings('李白').map((line) => lineStem(line) || line);
    // A bank of three needs three distinct stems. The minimum of 2 makes a bank with a single
    // wording fail, since 1 is not 2.
    expect(new Set(stems).size, name).toBe(Math.max(2, stems.length));
  }
});
