/*
 * Turns ids, chat lines and times from the lobby into text for the player. Names are stored as
 * pairs with Chinese first, and one of the two is picked when a function is called, so a result
 * kept for later stays in the language of that moment.
 */
import { modeNames } from '#catalog/mode-cards';
import { withStickerGlyphs } from '#shared/chat/chat-stickers';
import { lobbyLineText } from '#shared/chat/ready-lines';
import type { LobbyChatLine } from '#shared/lobby/lobby-records';
import type { TextPair } from '#shared/text/text-pair';
import { isChinese, say } from '#ui/language/i18n';

/**
 * Keys are lower case because `gameModeLabel` lowers the id before the lookup: `RANKED_5V5` finds
 * `ranked_5v5`.
 */
const MODE_NAMES = new Map(
  Object.entries<TextPair>({
    '': ['仙境对战', 'Match'],
    ranked_5v5: ['仙阶排位 · 5V5', 'Ranked 5v5'],
    match_5v5: ['峡谷匹配 · 5V5', 'Normal 5v5'],
    ai_5v5: ['人机演武 · 5V5', 'Co-op vs AI'],
    aram_5v5: ['极地乱斗 · 5V5', 'ARAM 5v5'],
    clone_5v5: ['克隆秘境 · 5V5', 'Clone 5v5'],
    match_3v3: ['三才决斗 · 3V3', '3v3 Skirmish'],
    match_1v1: ['天梯论剑 · 1V1', '1v1 Duel'],
    custom: ['自定义房', 'Custom'],
  }),
);

/**
 * Passing `zh` overrides the current language. An unknown id comes back in lower case, so
 * `Foo_2V2` gives `foo_2v2`.
 */
export function gameModeLabel(modeId: string | null | undefined, zh = isChinese()): string {
  const id = modeId?.toLowerCase() ?? '';
  return MODE_NAMES.get(id)?.[zh ? 0 : 1] ?? id;
}

/** Like `gameModeLabel`, but modes without a label go by the name of their card. */
export function modeTitle(modeId: string): string {
  return MODE_NAMES.has(modeId) ? gameModeLabel(modeId) : say(...modeNames(modeId));
}

/** The name of a live match. */
export function matchLabel({ mapMode = '5v5', ruleset }: { mapMode?: string; ruleset?: string }): string {
  // Ranked is tested before the map, so a ranked match is named as such on any map: `3v3` gives
  // `3v3 Ranked` in English.
  if (ruleset === 'ranked') return say(`${mapMode.toUpperCase()} 巅峰排位`, `${mapMode} Ranked`);
  if (mapMode === 'aram') return say('极地大乱斗', 'ARAM');
  return `${mapMode.toUpperCase()} ${say('实时对局', 'Live Match')}`;
}

/** A line as plain text. For a recruiting party that says nothing, the mode is shown. */
export function chatLineText(line: LobbyChatLine): string {
  // `||` is needed here, as `??` would keep an empty text.
  return withStickerGlyphs(lobbyLineText(line)) || gameModeLabel(line.recruit?.modeId);
}

const REALM_NAMES = new Map(
  Object.entries<TextPair>({
    fanchen: ['凡尘', 'Mortal'],
    lianqi: ['炼气', 'Qi Condensation'],
    zhuji: ['筑基', 'Foundation'],
    jindan: ['金丹', 'Golden Core'],
    yuanying: ['元婴', 'Nascent Soul'],
    huashen: ['化神', 'Soul Formation'],
    dacheng: ['大乘', 'Mahayana'],
    jade: ['碧玉', 'Jade'],
    taiyi: ['太乙真仙', 'True Immortal'],
    daluo: ['大罗金仙', 'Golden Immortal'],
    tiandao: ['天道至尊', 'Heavenly Supreme'],
    bronze: ['青铜', 'Bronze'],
    silver: ['白银', 'Silver'],
    gold: ['黄金', 'Gold'],
    platinum: ['铂金', 'Platinum'],
    diamond: ['钻石', 'Diamond'],
    master: ['大师', 'Master'],
    grandmaster: ['宗师', 'Grandmaster'],
    challenger: ['登峰', 'Challenger'],
  }),
);

/** The server's texts contain ids of realms, which are replaced by names. */
export function localizeRealmNames(text: string): string {
  // Looks up whole words: `gold` in `gold III` becomes `Gold`, but `golden` and `gold2` stay, the
  // latter because a digit leaves no word boundary. An unknown word is paired with itself and so
  // survives in either language.
  return text.replace(/\b[a-z_]+\b/gi, (word) =>
    say(...(REALM_NAMES.get(word.toLowerCase()) ?? [word, word])),
  );
}

/** Accepts milliseconds since 1970 or a date string. */
export function formatRelativeTime(value: number | string | null | undefined, zh = true): string {
  // Null, 0 and an empty string become NaN and end as an empty text. `new Date(null)` would be a
  // valid date in 1970.
  const then = new Date(value || Number.NaN);
  if (Number.isNaN(then.getTime())) return '';
  // Rounded down, so 59 seconds are 0 minutes and 119 minutes are 1 hour. A time ahead of this
  // clock gives negative minutes and counts as just now.
  const minutes = Math.floor((Date.now() - then.getTime()) / 60_000);
  const hours = Math.floor(minutes / 60);
  if (minutes < 1) return zh ? '刚刚' : 'Just now';
  if (hours < 1) return zh ? `${minutes}分钟前` : `${minutes}m ago`;
  if (hours < 24) return zh ? `${hours}小时前` : `${hours}h ago`;
  // From 24 hours on, the local month and day are shown: 5 March gives `03-05`. `getMonth` counts
  // from 0.
  return [then.getMonth() + 1, then.getDate()].map((part) => String(part).padStart(2, '0')).join('-');
}
