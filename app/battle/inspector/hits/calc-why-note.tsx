/*
 * Adds a button that unfolds a short explanation of one part of the damage calculation.
 */
import { useState } from 'react';
import styles from '#app/battle/inspector/inspector.module.css';
import { say } from '#ui/language/i18n';

/**
 * Each topic holds the Chinese and then the English text, picked by index below. The numbers are
 * plain prose, not read from the combat rules, so a change to those rules must be carried over by
 * hand. By the resistance note, 100 points give 100/200 = 0.5 of the damage, and -50 points give 2
 * - 100/150, about 1.33.
 */
const NOTES = {
  resist: [
    '原理：先按固定顺序折算抗性 ①固定削减(可穿负) → ②百分比削减(仅正抗) → ③百分比穿透(仅正抗) → ④固定穿透(正抗下限0)，再代入 100/(100+R)（负抗为 2-100/(100-R)）。因此百分比穿透总比固定穿透先算，且每+100抗性等价+100%有效生命（收益线性、减伤%边际递减）。',
    'Resistance is worked down in a fixed order: 1. flat shred, even below 0; 2. percent shred; 3. percent penetration; 4. flat penetration, never below 0. What is left becomes the factor 100/(100+R), or 2-100/(100-R) below 0. Each 100 points are worth another full health bar.',
  ],
  modifiers: [
    '原理：所有百分比减伤乘算叠加 1-Π(1-dr)，避免叠到100%免疫；寒铁固定普攻格挡单次最多抵消当次伤害的40%；真实伤害跳过抗性与 Step 6 全部减伤/增伤，仅被全能护盾吸收。',
    'Percent reductions multiply, so they never add up to immunity. A flat block takes at most 40% of an attack. True damage skips resistance and all of this; only shields against everything stop it.',
  ],
  vamp: [
    '原理：物理吸血/法术吸血/全能吸血均按「折后伤害（护盾吸收前）」计算，因此打在护盾上依然能吸血；群体/DoT 法术吸血与全能吸血按 33% 折算，全能吸血对小兵按 50% 折算，最后乘以 (1-重伤)。',
    'Healing counts the damage before shields, so hits on a shield heal too. Area and lasting damage heal for 33%, omnivamp on minions for 50%. Grievous wounds cut the rest.',
  ],
} as const;

/**
 * Each note starts folded and remembers its own state, independent of other notes.
 */
export function CalcWhyNote({ topic }: { topic: keyof typeof NOTES }) {
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <button type="button" className={styles.link} aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
        {isOpen ? say('收起原理说明', 'Hide') : say('为什么这么算？', 'Why is that?')}
      </button>
      {isOpen && <p className={styles.box}>{say(NOTES[topic][0], NOTES[topic][1])}</p>}
    </>
  );
}
