export interface BattleEmote {
  /** Used in the Emote order. */
  id: number;
  /** Actions are performed by the hero, stickers are only shown above it. */
  kind: 'action' | 'sticker';
  label: string;
  shortLabel: string;
  glyph: string;
  accent: string;
  shout: string;
}

const EMOTES: [
  BattleEmote['kind'],
  label: string,
  shortLabel: string,
  glyph: string,
  accent: string,
  shout: string,
][] = [
  ['action', '剑意挑衅', '挑衅', '⚔️', '#ef4444', '何人敢接吾一剑！'],
  ['action', '云袖仙舞', '仙舞', '✨', '#a855f7', '御风凌波，仙姿卓绝'],
  ['action', '凯旋欢呼', '欢呼', '🎉', '#f59e0b', '势如破竹，畅快淋漓！'],
  ['action', '抱拳行礼', '抱拳', '🙏', '#0ea5e9', '承让了，道友！'],
  ['sticker', '绝妙一击', '妙哉', '👍', '#f97316', '妙哉！'],
  ['sticker', '稳住心态', '稳住', '🛡️', '#3b82f6', '稳住能赢！'],
  ['sticker', '疑惑问号', '问号', '❓', '#eab308', '？？？'],
  ['sticker', '仙途必胜', '必胜', '🏆', '#d97706', '此战必胜！'],
];

/** In the order shown on the wheel. */
export const BATTLE_EMOTES: readonly BattleEmote[] = EMOTES.map(
  ([kind, label, shortLabel, glyph, accent, shout], index) => ({
    id: index + 1,
    kind,
    label,
    shortLabel,
    glyph,
    accent,
    shout,
  }),
);
