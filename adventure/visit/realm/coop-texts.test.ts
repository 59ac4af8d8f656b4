import { afterAll, beforeAll, expect, test } from 'vitest';
import { CoopRealmPanel, type CoopRealmPort } from '#adventure/visit/realm/coop-realm';
import { readRealmState } from '#adventure/visit/realm/coop-state';
import { COOP_REALM_TYPES } from '#adventure/visit/realm/coop-texts';
import { translate } from '#shared/text/translate';
import { setLocale } from '#ui/language/i18n';

beforeAll(() => setLocale('en-US'));
afterAll(() => setLocale('zh-CN'));

const PORT = { heroId: 'pk_jianxian', name: 'Ann' } as CoopRealmPort;
const FIGHTER = {
  heroId: 'pk_jianxian',
  hp: 1,
  maxHp: 1,
  mp: 1,
  maxMp: 1,
  spells: ['s_flash', 's_ignite'],
  items: ['i_zhonya'],
  skillRanks: { Q: 1, W: 1, E: 0, R: 1 },
  cooldowns: [2, ...Array(20).fill(0)],
};
const RECEIPT = { victory: true, stars: 3, members: [{ playerId: 'ann', rewardEligible: true }] };
const STAGES = [
  { status: 'lobby' },
  { status: 'active', bossChanneling: true, northGateThreat: 1 },
  { status: 'active', assistedRun: true, mediumCarrierId: 'ann', shackledPlayerId: 'ann' },
  { status: 'active', mediumCarrierId: 'bob', shackledPlayerId: 'bob', cauldronMaxHp: 1 },
  { status: 'over', receipt: RECEIPT },
  { status: 'over', assistedRun: true, receipt: { ...RECEIPT, assistedRun: true } },
  { status: 'over', receipt: {} },
];

test.each(COOP_REALM_TYPES)('$realmType speaks English in every stage', ({ realmType }) => {
  const panel = new CoopRealmPanel();
  const rooms = [{ realmType, leaderName: 'Bob', count: 1 }];
  const members = [
    { ...FIGHTER, playerId: 'ann', name: 'Ann' },
    { ...FIGHTER, playerId: 'bob', name: 'Bob', aiTakeover: true },
    { ...FIGHTER, playerId: 'cai', name: 'Cai', connected: false },
  ];
  const texts = [undefined, ...STAGES].flatMap((stage) => {
    const instance = stage && { ...stage, realmType, members, leaderId: 'bob' };
    panel.state = readRealmState({ playerId: 'ann', rooms, instance });
    return panel.cells(PORT, () => {}).flatMap(({ title, detail = '' }) => [title, detail]);
  });
  expect(texts.map(translate).filter((text) => /\p{Script=Han}/u.test(text))).toEqual([]);
});
