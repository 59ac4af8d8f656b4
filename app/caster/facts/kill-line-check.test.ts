import { expect, test } from 'vitest';
import { isFeatInvented, isKillLineWrong } from '#app/caster/facts/kill-line-check';
import { CASTER_SCRIPT } from '#app/caster/script/zh/caster-script';

test.each([
  ['李白击败了莱拉', false],
  ['莱拉击败了李白', true],
  ['莱拉被李白击杀了', false],
  ['李白被莱拉击杀了', true],
  ['李白双杀', false],
  ['李白三杀', true],
  ['李白拿到一血', true],
  ['李白完成单杀', true],
  ['李白闪现上去击杀莱拉', true],
  ['李白的技能踏月而来带走莱拉', false],
  ['这波太漂亮了', false],
])('"%s" of a double kill is wrong: %s', (text, isWrong) => {
  const facts = {
    killerName: '李白',
    victimName: '莱拉',
    firstBloodAllowed: false,
    multiKill: 2,
    lethalSkillName: '踏月而来',
  };
  expect(isKillLineWrong(text, facts, CASTER_SCRIPT)).toBe(isWrong);
});

test.each([
  ['莱拉刚才五杀了', true],
  ['莱拉双杀之后更有钱了', false],
  ['莱拉的线控得好', false],
])('"%s" makes up a feat, for a writer who knows of a double kill: %s', (text, isInvented) => {
  expect(isFeatInvented(text, '1分20秒 莱拉完成双杀', CASTER_SCRIPT)).toBe(isInvented);
});
