import { expect, test } from 'vitest';
import { loadCasterScript, loadChatScript } from '#app/caster/script/script';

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

test.each([
  ['zh-CN', '李白', /undefined|，[，。！]/],
  ['en-US', 'Lyra', /undefined|\p{Script=Han}|\s[,.!]|,[,.!]|\s\s/u],
] as const)(
  'every bank has several wordings in %s, which read well without the facts that may be missing',
  async (locale, hero, flaw) => {
    const script = await loadCasterScript(locale);
    const chat = await loadChatScript(locale);
    for (const [name, bank] of Object.entries({
      ...script.heroLines,
      ...script.killLines,
      ...script.leadInLines,
      ...script.answerLines,
      ...script.callbackLines,
      ...script.lensLines,
      ...script.macroLines,
      ...script.sceneLines,
      ...script.objectiveLines,
      ...chat.crowdLines,
      ...chat.allyLines,
    })) {
      const wordings = (fact?: string) => {
        const facts = new Proxy(Object.create(null), {
          get: (_, key: string) => (MAY_BE_MISSING[name]?.includes(key) ? undefined : (fact ?? key)),
        });
        // Stickers are codes in brackets, which stay as they are in every language.
        return bank.map((template) => template(facts as never).replace(/ ?\[..\]$/, ''));
      };
      for (const line of wordings()) expect(line, name).not.toMatch(flaw);
      // No two variants may begin in the same way, whichever hero they mention.
      const stems = wordings(hero).map((line) => script.lineStem(line) || line);
      expect(new Set(stems).size, name).toBe(Math.max(2, stems.length));
    }
  },
);
