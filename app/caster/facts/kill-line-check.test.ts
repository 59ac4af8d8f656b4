/*
 * Runs the kill line checks against the loaded Chinese and English scripts, so the word patterns
 * of both languages are tested along with the logic. The first table judges lines about a double
 * kill without first blood, the second lines that may claim a feat their brief lacks.
 */
import { expect, test } from 'vitest';
import { isFeatInvented, isKillLineWrong } from '#app/caster/facts/kill-line-check';
import { loadCasterScript } from '#app/caster/script/script';

const CHINESE = {
  killerName: '李白',
  victimName: '莱拉',
  lethalSkillName: '踏月而来',
};
const ENGLISH = { killerName: 'Li Bai', victimName: 'Lyra', lethalSkillName: 'Moonlit Stride' };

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
  ['Li Bai takes down Lyra!', false],
  ['Lyra takes down Li Bai!', true],
  ['Lyra was killed by Li Bai!', false],
  ['Li Bai falls to Lyra!', true],
  ['Double kill for Li Bai!', false],
  ['Triple kill for Li Bai!', true],
  ['First blood to Li Bai!', true],
  ['A flash, and it kills Lyra!', true],
  ['What a fight!', false],
])('"%s" of a double kill is wrong: %s', async (text, isWrong) => {
  // A single Han character selects the Chinese script and names, so the table needs no language
  // column.
  const isChinese = /\p{Script=Han}/u.test(text);
  const script = await loadCasterScript(isChinese ? 'zh-CN' : 'en-US');
  // A claim is its index in the script's word list plus 2: '双杀' gives 2 and fits, '三杀' gives 3 and
  // is wrong.
  const facts = { ...(isChinese ? CHINESE : ENGLISH), firstBloodAllowed: false, multiKill: 2 };
  expect(isKillLineWrong(text, facts, script)).toBe(isWrong);
});

test.each([
  ['莱拉刚才五杀了', true],
  ['莱拉双杀之后更有钱了', false],
  ['莱拉的线控得好', false],
])('"%s" invents an achievement, if the writer knows of a double kill: %s', async (text, isInvented) => {
  const script = await loadCasterScript('zh-CN');
  expect(isFeatInvented(text, '1分20秒 莱拉完成双杀', script)).toBe(isInvented);
});
