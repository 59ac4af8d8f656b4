import { useState } from 'react';
import styles from '#app/battle/inspector/inspector.module.css';

const NOTES = {
  resist:
    '原理：先按固定顺序折算抗性 ①固定削减(可穿负) → ②百分比削减(仅正抗) → ③百分比穿透(仅正抗) → ④固定穿透(正抗下限0)，再代入 100/(100+R)（负抗为 2-100/(100-R)）。因此百分比穿透总比固定穿透先算，且每+100抗性等价+100%有效生命（收益线性、减伤%边际递减）。',
  modifiers:
    '原理：所有百分比减伤乘算叠加 1-Π(1-dr)，避免叠到100%免疫；寒铁固定普攻格挡单次最多抵消当次伤害的40%；真实伤害跳过抗性与 Step 6 全部减伤/增伤，仅被全能护盾吸收。',
  vamp: '原理：物理吸血/法术吸血/全能吸血均按「折后伤害（护盾吸收前）」计算，因此打在护盾上依然能吸血；群体/DoT 法术吸血与全能吸血按 33% 折算，全能吸血对小兵按 50% 折算，最后乘以 (1-重伤)。',
};

export function CalcWhyNote({ topic }: { topic: keyof typeof NOTES }) {
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <button type="button" className={styles.link} aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
        {isOpen ? '收起原理说明' : '为什么这么算？'}
      </button>
      {isOpen && <p className={styles.box}>{NOTES[topic]}</p>}
    </>
  );
}
