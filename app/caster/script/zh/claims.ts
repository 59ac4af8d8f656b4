import { MULTI_KILLS } from '#app/caster/script/zh/speech';

const KILL_VERB = /击败|击杀了?|带走|收掉|斩落|拿下了|终结了/;

/** Patterns for checking what a line from the language model claims. */
export const CLAIMS = {
  /** Feats that the model's input never mentions, so it must not claim them. */
  unknowable: /单杀|团灭|抢龙|五连绝世/,
  firstBlood: /一血|第一滴血/,
  namesTheBlow: /(大招|技能|普攻|平A|惩戒|点燃|闪现).{0,8}(命中|收掉|带走|击败|击杀|终结|收下)/i,
  feats: [...MULTI_KILLS, '单杀', '团灭', '抢龙', '一血', '第一滴血', '击杀', '击败', '斩落'],
  /** Matches text that says how a play ended, which must not be said before it happens. */
  result:
    /击杀|击败|斩落|拿下|一血|第一滴血|双杀|三杀|四杀|五杀|团灭|胜利|获胜|告破|推掉|推倒|摧毁|倒下|抢下|带走|收下|收掉|终结|阵亡/,
  /**
   * Splits a sentence into the part with the killer and the part with the victim. Undefined if it is not
   * about a kill.
   */
  partsOfKill(text: string): { killer: string; victim: string } | undefined {
    const verb = KILL_VERB.exec(text);
    if (!verb) return undefined;
    const before = text.slice(0, verb.index);
    const passive = before.lastIndexOf('被');
    return passive < 0
      ? { killer: before, victim: text.slice(verb.index + verb[0].length) }
      : { killer: before.slice(passive), victim: before.slice(0, passive) };
  },
};
