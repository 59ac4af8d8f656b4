/*
 * Supplies the named skill sequences of a hero, each with its steps, texts in two languages and a
 * bonus score. Three heroes have hand-written lists in a map keyed by hero id; for any other hero,
 * two generic combos are built from its id, name and skill names. The two sources are never mixed,
 * so a hero in the map does not get the generic ones. Nothing here recognises or scores a played
 * combo: the lists are only data, which the hero profile passes on.
 */
import type { HeroData } from '#core/heroes/data/hero-data';
import type { SkillKey } from '#core/model/basics';

/** A skill, "A" for an auto attack or "D" for a flash. */
export type ComboToken = SkillKey | 'A' | 'D';

export interface SignatureCombo {
  readonly id: string;
  readonly nameZh: string;
  readonly nameEn: string;
  readonly difficulty: 1 | 2;
  /**
   * In order of play. The tips spell out the same sequence by hand, so a change here needs a
   * change of both tips.
   */
  readonly steps: readonly ComboToken[];
  readonly tipZh: string;
  readonly tipEn: string;
  /**
   * Goes with the difficulty: 250 or 300 for combos of difficulty 1 and 380 for those of
   * difficulty 2.
   */
  readonly bonusScore: number;
}

const heroSignatureCombos: ReadonlyMap<string, readonly SignatureCombo[]> = new Map<string, SignatureCombo[]>(
  [
    [
      'pk_jianxian',
      [
        {
          id: 'jx_qaew',
          nameZh: '破风重剑·旋风铁壁',
          nameEn: 'Windbreak Spin Weave',
          difficulty: 1,
          steps: ['Q', 'A', 'E', 'W'],
          tipZh: 'Q 破风重剑加速接强化普攻沉默→E 旋风剑轮持续破甲→W 玄甲护道抗伤换血！',
          tipEn: 'Q haste empowered AA silence → E spin armor shred → W bastion shield!',
          bonusScore: 300,
        },
        {
          id: 'jx_qwer',
          nameZh: '破风旋风·天剑斩杀',
          nameEn: 'River-Cleaving Judgment',
          difficulty: 2,
          steps: ['Q', 'W', 'E', 'R'],
          tipZh: 'Q 沉默起手→W 铁壁抗伤→E 旋风破甲→R 天穹断剑真伤收割！',
          tipEn: 'Q silence → W bastion → E spin shred → R true damage execute!',
          bonusScore: 380,
        },
      ],
    ],
    [
      'vagner',
      [
        {
          id: 'vg_qwer',
          nameZh: '烈焰界域·移形换位',
          nameEn: 'Arcane Crucible Swap',
          difficulty: 2,
          steps: ['Q', 'W', 'E', 'R'],
          tipZh: 'Q 烈焰点燃起手→W 护盾加速进场→E 烈焰界域封走位→R 位置互换拉敌入火！',
          tipEn: 'Q ignite → W shield haste → E flame ring → R position swap pull!',
          bonusScore: 380,
        },
      ],
    ],
    [
      'lyra',
      [
        {
          id: 'ly_qewr',
          nameZh: '织网星梭·命运交织',
          nameEn: 'Starweb Fate Weave',
          difficulty: 2,
          steps: ['Q', 'E', 'W', 'R'],
          tipZh: 'Q 织梦星梭消耗→E 织网束缚定身→W 星佑之绫护盾→R 命运交织群体定身反打！',
          tipEn: 'Q star shuttle → E star web root → W shield → R fate weave root!',
          bonusScore: 380,
        },
      ],
    ],
  ],
);

/**
 * Hand-written lists are returned as the shared arrays of the map, while the generic ones are
 * built anew in each call.
 */
export function signatureCombosOf(hero: HeroData): readonly SignatureCombo[] {
  return heroSignatureCombos.get(hero.id) ?? defaultSignatureCombos(hero);
}

/** Used for heroes without their own combos. */
function defaultSignatureCombos({ id, name, skills }: HeroData): SignatureCombo[] {
  // A skill with an empty name appears in the Chinese texts as its slot letter, such as "Q". The
  // English tips use the letters anyway.
  const skill = (slot: SkillKey) => skills[slot].name || slot;
  return [
    {
      id: `${id}_core`,
      nameZh: `${name}·本命四连`,
      nameEn: `${id.toUpperCase()} Core Combo`,
      difficulty: 1,
      steps: ['Q', 'A', 'W', 'E'],
      tipZh: `${skill('Q')}起手穿插普攻→衔接${skill('W')}与${skill('E')}打满节奏爆发！`,
      tipEn: 'Open with Q → weave AA → chain W and E for maximum DPS!',
      bonusScore: 250,
    },
    {
      id: `${id}_flash_ult`,
      nameZh: `${skill('R')}·技能闪现爆发`,
      nameEn: `${id.toUpperCase()} Ult-Flash`,
      difficulty: 2,
      steps: ['R', 'D', 'Q', 'A'],
      // Most ultimates would be cancelled by a flash before they are released.
      tipZh: `施放${skill('R')}后缩地闪现贴近→接${skill('Q')}与普攻收割！`,
      tipEn: 'Cast R, then Flash → follow up with Q and AA!',
      bonusScore: 380,
    },
  ];
}
