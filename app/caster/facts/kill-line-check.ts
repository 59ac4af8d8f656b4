import { MULTI_KILL_WORDS } from '#app/caster/facts/wording';

export interface KillFacts {
  killerName: string;
  victimName: string;
  firstBloodAllowed: boolean;
  multiKill?: number;
  lethalSkillName?: string;
}

/** Claims that nobody has told the writer the truth of. */
const UNKNOWABLE = /单杀|团灭|抢龙|五连绝世/;
const FIRST_BLOOD = /一血|第一滴血/;
const NAMES_THE_BLOW = /(大招|技能|普攻|平A|惩戒|点燃|闪现).{0,8}(命中|收掉|带走|击败|击杀|终结|收下)/i;
const KILL_VERB = /击败|击杀了?|带走|收掉|斩落|拿下了|终结了/;

/** Whether a written line contradicts a kill, or claims more than is known of it. Such a line must not air. */
export function isKillLineWrong(text: string, facts: KillFacts): boolean {
  const { killerName, victimName, firstBloodAllowed, multiKill = 1, lethalSkillName } = facts;
  if (UNKNOWABLE.test(text) || (!firstBloodAllowed && FIRST_BLOOD.test(text))) return true;
  const claimed = MULTI_KILL_WORDS.findIndex((word) => text.includes(word));
  if (claimed >= 0 && claimed + 2 !== multiKill) return true;
  if (NAMES_THE_BLOW.test(text) && !(lethalSkillName && text.includes(lethalSkillName))) return true;

  const verb = KILL_VERB.exec(text);
  if (!verb) return false;
  const before = text.slice(0, verb.index);
  const passive = before.lastIndexOf('被');
  const [killerPart, victimPart] =
    passive < 0
      ? [before, text.slice(verb.index + verb[0].length)]
      : [before.slice(passive), before.slice(0, passive)];
  return !killerPart.includes(killerName) || !victimPart.includes(victimName);
}

const FEATS = [...MULTI_KILL_WORDS, ...['单杀', '团灭', '抢龙', '一血', '第一滴血', '击杀', '击败', '斩落']];

/** Whether a line that calls no kill speaks of a feat all the same, though its writer was told of none. */
export function isFeatInvented(text: string, brief: string): boolean {
  return FEATS.some((feat) => text.includes(feat) && !brief.includes(feat));
}
