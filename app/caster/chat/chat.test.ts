/*
 * Pins down when the simulated chats speak and what they recognise, from kill-feed entries and
 * caster lines to the words of the player. The helper snapshot builds a small HUD snapshot, and
 * time comes from its match seconds or from an injected clock, so no test has to wait. The last
 * test loads the chat script by language; the other chat tests use the Chinese one.
 */
import { expect, test } from 'vitest';
import { AiTeammateChat } from '#app/caster/chat/ai-teammate-chat';
import { findName } from '#app/caster/chat/names-in-text';
import { ViewerBarrage } from '#app/caster/chat/viewer-barrage';
import type { ActiveCasterLine } from '#app/caster/desk/caster-line';
import { loadChatScript } from '#app/caster/script/script';
import { CHAT_SCRIPT } from '#app/caster/script/zh/chat-script';
import { buildMapLayout } from '#core/map/map-layouts';
import type { Locale } from '#shared/text/locale';
import type { HudSnapshot, KillFeedEntry } from '#shared/view/hud-snapshot';
import { DUMMY_SUBTYPE } from '#shared/wire/wire-enums';

const MAP = buildMapLayout('classic_5v5');

/**
 * The kill's id is the match time, so a second call with the same time repeats the same entry. The
 * player is 我 with id 0, which leaves 甲 and 乙 as allies. The entry has no `kind`, which isHeroKill
 * reads as a kill.
 */
function snapshot(matchTimeSec: number, kill?: Partial<KillFeedEntry>): HudSnapshot {
  const entry = {
    killerName: '甲',
    killerHeroId: 'libai',
    killerTeam: 'blue',
    victimName: '丁',
    multiKill: 1,
  };
  return {
    matchTimeSec,
    viewerTeam: 'blue',
    localHeroId: 0,
    blueKills: 0,
    redKills: 0,
    rosterHeroes: ['我', '甲', '乙'].map((name, id) => ({
      id,
      name,
      heroId: 'libai',
      kind: 'hero',
      team: 'blue',
      alive: true,
    })),
    killFeed: kill ? [{ ...entry, id: matchTimeSec, timeSec: matchTimeSec, ...kill }] : [],
  } as HudSnapshot;
}

// The last row dates the kill to 98, seven seconds before the snapshot at 105.
test.each<[string, Partial<KillFeedEntry>, number]>([
  ['another plain kill', {}, 0],
  ['a triple kill', { multiKill: 3 }, 1],
  ['a triple kill that is old news', { multiKill: 3, timeSec: 98 }, 0],
])('five seconds after a kill, the crowd meets %s', (_, kill, messages) => {
  const crowd = new ViewerBarrage(MAP, CHAT_SCRIPT);
  expect(crowd.ingestHud(snapshot(100, {}), '天庭', '妖盟')).toHaveLength(1);
  expect(crowd.ingestHud(snapshot(105, kill), '天庭', '妖盟')).toHaveLength(messages);
  // The same kill id comes again, so even the triple kill brings no second message.
  expect(crowd.ingestHud(snapshot(105, kill), '天庭', '妖盟')).toEqual([]);
});

// The roster names are 我, 甲 and 乙, so 李白 can only be recognised through the hero id.
test('the crowd recognises the hero in a line of the casters, whatever the player is called', () => {
  const crowd = new ViewerBarrage(MAP, CHAT_SCRIPT);
  crowd.ingestHud(snapshot(100), '天庭', '妖盟');
  const line = { id: '1', emotion: 'hype', text: '李白丝血逃生！' } as ActiveCasterLine;
  expect(crowd.ingestCasterLine(line, 101)[0]?.text).toContain('李白');
});

// The letters of "Lan" also occur in "lane", "plan" and "balanced"; Chinese beside Latin letters
// is no obstacle, and the dots of a name are literal.
test.each([
  ['Which lane is winning? What is the plan, is it balanced?', 'Lan', -1],
  ['how is lan doing', 'Lan', 7],
  ['李白mvp吗', '李白', 0],
  ['Is A.G.I.S. strong?', 'A.G.I.S.', 3],
])('"%s" mentions %s at %d', (text, name, place) => {
  expect(findName(text, name)).toBe(place);
});

test('a teammate praises another, and then all keep quiet for a while', () => {
  let nowMs = 0;
  const team = new AiTeammateChat(MAP, () => nowMs, CHAT_SCRIPT);
  // 甲 made the kill and 我 is the player, so 乙 is the only possible sender.
  expect(team.ingestHud(snapshot(100, { isFirstBlood: true }))).toMatchObject([
    { sender: '乙', channel: 'team', text: expect.stringContaining('甲') },
  ]);
  nowMs = 17_000;
  expect(team.ingestHud(snapshot(117, { multiKill: 2 }))).toEqual([]);
  // Exactly 18 seconds after the praise, the gap counts as over.
  nowMs = 18_000;
  expect(team.ingestHud(snapshot(118, { multiKill: 3 }))[0]?.text).toContain('三杀');
});

test('the first class of words answers the player, once in five seconds', () => {
  const team = new AiTeammateChat(MAP, () => 0, CHAT_SCRIPT);
  const dragonLines = CHAT_SCRIPT.allyReplies.find(({ topic }) => topic === 'rep_drg')?.lines;
  // The message holds both thanks and a call for the dragon, so the order of allyReplies decides.
  expect(dragonLines).toContain(team.reactToPlayerChat('谢谢，打龙', snapshot(100))?.text);
  expect(team.reactToPlayerChat('集合', snapshot(101))).toBeUndefined();
});

test('a practice dummy keeps silent', () => {
  const hud = snapshot(100);
  const rosterHeroes = hud.rosterHeroes!.map((unit) => ({ ...unit, subType: DUMMY_SUBTYPE }));
  const team = new AiTeammateChat(MAP, () => 0, CHAT_SCRIPT);
  expect(team.reactToPlayerChat('集合', { ...hud, rosterHeroes })).toBeUndefined();
});

// Rows without a language run in both. They cover negated calls (别上), a question that contains 不要,
// and 上 as part of a lane's name.
test.each<[string, string, Locale?]>([
  ['我回城补状态，稳住别开团！', 'rep_ret'],
  ['别上！', 'rep_gen'],
  ['不要越塔', 'rep_gen'],
  ['要不要上？', 'rep_rally'],
  ['上路消失了，小心', 'rep_ret'],
  ['敌方上单、上半区都不见了，马上撤退', 'rep_ret'],
  ['马上集合', 'rep_rally'],
  ['速来抢夺裂隙先锋！', 'rep_drg'],
  ['上，别撤退', 'rep_rally'],
  ['go back', 'rep_ret', 'en-US'],
  ['go dragon', 'rep_drg', 'en-US'],
  ["let's go!", 'rep_rally', 'en-US'],
])('"%s" is answered by the lines of %s', async (text, topic, language) => {
  // Ready-made messages arrive in Chinese in every language.
  for (const locale of language ? [language] : (['zh-CN', 'en-US'] as const)) {
    const { allyReplies } = await loadChatScript(locale);
    expect(allyReplies.find(({ words }) => words.test(text))?.topic).toBe(topic);
  }
});
