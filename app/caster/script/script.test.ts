/*
 * Checks the caster and chat texts of both languages by rendering them and looking for flaws,
 * without fixing the wording of every line. The first test fills each bank with made-up facts, so
 * new banks in the listed groups are covered without further work. The later tests feed real
 * Chinese event details and names to the loaded scripts and compare the results with patterns or
 * exact sentences. The locale is shared state: tests that depend on it set it first, and the hook
 * below puts it back.
 */
import { afterEach, expect, test } from 'vitest';
import { nameInEnglish } from '#app/caster/script/en/names';
import { loadCasterScript, loadChatScript } from '#app/caster/script/script';
import { HERO_COMMENTARY_KITS } from '#catalog/heroes/hero-commentary';
import { MAP_AREA_ZONES } from '#core/map/map-areas';
import { ULTIMATE_SLOT } from '#core/model/unit-command';
import { setLocale } from '#ui/language/i18n';

// Without this reset, a test that switches to English would leave its locale to the tests after
// it.
afterEach(() => setLocale('zh-CN'));

/**
 * Lists, by bank name, the facts that are undefined in every rendering of that bank. A template
 * that reads an optional fact passes only if it reads well without it, so a newly optional fact
 * belongs here.
 */
const MAY_BE_MISSING = {
  carrySpotlightLead: ['itemName'],
  lens_ult_1: ['named'],
  lens_dmg_1: ['cue'],
  lens_tank_1: ['share'],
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

// Each row gives a locale, a hero name and a pattern for bad output. Apart from a printed
// "undefined", the Chinese pattern finds a comma followed by another mark. The English one finds
// leftover Chinese characters, spaces before punctuation, doubled marks and doubled spaces.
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
        // Answers any property a template reads, so no list of facts is needed. Without an
        // argument each fact is its own name, and `c.hero` renders as "hero". With one, every fact
        // that isn't listed as missing becomes that same text.
        const facts = new Proxy(Object.create(null), {
          get: (_, key: string) => (MAY_BE_MISSING[name]?.includes(key) ? undefined : (fact ?? key)),
        });
        // Stickers are codes in brackets, which stay as they are in every language.
        return bank.map((template) => template(facts as never).replace(/ ?\[..\]$/, ''));
      };
      for (const line of wordings()) expect(line, name).not.toMatch(flaw);
      // Some names bring their own article and preposition.
      for (const line of wordings('the bridge')) expect(line, name).not.toMatch(/\b(on on|their the)\b/);
      // No two variants may begin in the same way, whichever hero they mention.
      const stems = wordings(hero).map((line) => script.lineStem(line) || line);
      // Repeated stems shrink the set: three wordings with two equal stems give 2 instead of 3.
      // The minimum of 2 also fails a bank with a single wording, whose set has size 1.
      expect(new Set(stems).size, name).toBe(Math.max(2, stems.length));
    }
  },
);

// The details stay Chinese in both locales, as `briefs.event` takes them in that form. Each
// phrased event has to match `claims.result`, so a new verb for a result must be known to that
// pattern too.
test.each(['zh-CN', 'en-US'] as const)(
  'a line that repeats what the model is told of a play gives away how it ended in %s',
  async (locale) => {
    await setLocale(locale);
    const { briefs, claims } = await loadCasterScript(locale);
    const event = { timeSec: 1, x: 0, y: 0, team: 'blue', targetName: '莱拉' } as const;
    for (const [kind, detail, actorName] of [
      ['kill', '孙悟空击杀莱拉', '孙悟空'],
      ['tower_destroy', '蓝方推倒红方中路一塔'],
      ['objective_kill', '蓝方拿下元素灵龙'],
      ['objective_kill', '孙悟空用惩戒抢下元素灵龙', '孙悟空'],
      ['objective_kill', '元素灵龙倒下'],
    ] as const)
      expect(briefs.event({ ...event, kind, detail, actorName })).toMatch(claims.result);
  },
);

// Each gist must be 4 to 8 characters long and free of digits. A hero without talk yields
// undefined, which fails as well.
test('Chinese casters say in a few words what an ultimate is for', async () => {
  const { heroTalk } = await loadCasterScript('zh-CN');
  for (const id of HERO_COMMENTARY_KITS.keys())
    expect(heroTalk(id)?.skillGists[ULTIMATE_SLOT]).toMatch(/^\D{4,8}$/);
});

test('English casters have a name for every camp', async () => {
  await setLocale('en-US');
  const names = MAP_AREA_ZONES.flatMap(({ info }) => [info.zh, info.shortZh]);
  // Any Chinese character left in a result means that the name was not translated. Comparing the
  // list with an empty one shows the untranslated names in the failure message.
  expect(names.filter((name) => /\p{Script=Han}/u.test(nameInEnglish(name)))).toEqual([]);
});

test('English texts fit the number and the names that they are given', async () => {
  await setLocale('en-US');
  const { briefs, words, sceneLines } = await loadCasterScript('en-US');
  const event = { timeSec: 1, x: 0, y: 0, actorName: '孙悟空', targetName: '孙悟空' };
  // Covers an epic monster secured by a hero, one stolen with Smite, and one that falls with
  // nobody named.
  const epicDeeds = ['孙悟空拿下元素灵龙', '双方拼惩戒，孙悟空用惩戒抢下九渊大龙', '元素灵龙倒下'];
  expect(epicDeeds.map((detail) => briefs.event({ ...event, kind: 'objective_kill', detail }))).toEqual([
    'Wukong secures the dragon!',
    'Wukong steals the Abyssal Dragon!',
    'The dragon is down!',
  ]);
  const structures = ['蓝方推倒红方中路一塔', '蓝方推倒红方门牙塔', '蓝方推倒红方中路高地水晶'];
  const falls = structures.map((detail) =>
    briefs.event({ ...event, team: 'blue', kind: 'tower_destroy', detail }),
  );
  expect(falls).toEqual([
    "Blue break Red's mid outer turret!",
    "Blue break Red's nexus turret!",
    "Blue break Red's mid inhibitor!",
  ]);
  // The killer may be a turret or unknown, and each case needs its own sentence.
  const killers = ['防御塔', undefined];
  expect(killers.map((actorName) => briefs.event({ ...event, actorName, kind: 'kill', detail: '' }))).toEqual(
    ['The turret takes down Wukong!', 'Wukong is down!'],
  );
  // The empty strings stand for absent facts and must leave no gaps in the headline.
  const headline = { killer: '', killerTeam: 'DEMON', verb: briefs.verbs.tower, victim: '防御塔', zone: '' };
  const more = { killerSide: '', victimSide: '', victimTeam: '', health: undefined };
  const feat = { isFirstBlood: false, multiKill: 0, isSteal: false };
  expect(briefs.feedHeadline({ ...headline, ...more, ...feat })).toBe('The Demons break the turret!');
  const leads = [8, 11, 12].map((thousand) => words.goldLead({ team: 'Blue', gold: `${thousand}k` }));
  // 8 and 11 begin with a vowel sound and take "an", whereas 12 takes "a".
  expect(leads.join()).not.toMatch(/\ba (8|11)k|an 12k/);
  expect(sceneLines.cmp_wave.map((line) => line({ team: 'Blue', count: 1 })).join()).not.toContain('minions');
});
