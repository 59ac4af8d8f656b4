/*
 * Checks that one book built from two tables translates a complete text by an exact entry or by a
 * pattern, and otherwise returns it unchanged.
 */
import { expect, test } from 'vitest';
import { PhraseBook } from '#shared/text/phrase-book';

const book = new PhraseBook([
  {
    青龙: 'Azure Dragon',
    今日已领取: 'Claimed today',
    '还需在线 {minutes} 分钟': '{minutes, plural, one {# more minute} other {# more minutes}} online',
  },
  {
    '{unit}已阵亡': '{unit} has fallen',
    '{unit}的{thing}已阵亡': "{unit}'s {thing} has fallen",
    '{player} 击败了 {unit}': '{player} slew {unit}',
    '{a}、{b}': '{a}, {b}',
    '(+{n}) {n} 层': '{n} stacks',
  },
]);

// `(+3) 4 层` stays as it is because both `{n}` of its pattern must match the same text.
test.each([
  ['今日已领取', 'Claimed today'],
  ['还需在线 1 分钟', '1 more minute online'],
  ['还需在线 15 分钟', '15 more minutes online'],
  ['青龙已阵亡', 'Azure Dragon has fallen'],
  ['青龙的Wolf已阵亡', "Azure Dragon's Wolf has fallen"],
  ['青龙 击败了 青龙', '青龙 slew Azure Dragon'],
  ['青龙、Wolf、青龙', 'Azure Dragon, Wolf, Azure Dragon'],
  ['(+3) 3 层', '3 stacks'],
  ['青龙、1500', 'Azure Dragon, 1,500'],
  ['(+3) 4 层', '(+3) 4 层'],
  ['白虎', '白虎'],
  ['A、B', 'A、B'],
  ['', ''],
])('%s reads "%s"', (source, english) => {
  expect(book.translate(source)).toBe(english);
  // A text not listed as an exact entry is now answered from the remembered results, which must
  // agree with the first answer.
  expect(book.translate(source)).toBe(english);
});
