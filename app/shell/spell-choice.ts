import { useSelections } from '#app/shell/selections-model';
import { SPELL_ORDER } from '#catalog/spell-texts';
import { isSpellAllowedIn } from '#shared/lobby/mode-spells';

export const SPELL_TIPS_ZH: ReadonlyMap<string, string> = new Map([
  ['s_flash', '核心保命与开团仙术，支持技能闪现与越墙追击。'],
  ['s_ignite', '压制高回复对手，对拼斩杀与提供视野极佳。'],
  ['s_tp', '边路支援与兵线运营利器，中后期绕后开团。'],
  ['s_heal', '双人路对拼反杀神技，关键时刻救下残血队友。'],
  ['s_barrier', '面对爆发刺客时的稳妥护盾，冷却时间较短。'],
  ['s_exhaust', '针对刺客进场与高攻速射手，直接削弱 35% 输出。'],
  ['s_cleanse', '对抗强控开团阵容必备，解控后享 3 秒高韧性。'],
  ['s_ghost', '战士与法师持续拉扯追击核心，团战绕场输出。'],
  ['s_smite', '打野必备，控龙抢玄冥魔尊，受控状态仍可释放。'],
  ['s_clarity', '高耗蓝法师与大乱斗续航神器，兼顾队友蓝量。'],
  ['s_snowball', '大乱斗开团神技，远程标记后瞬间二段突进。'],
]);

/** Accepts the id of a queue or of a battle mode. */
export function allowedSpells(modeId: string): string[] {
  return SPELL_ORDER.filter((id) => isSpellAllowedIn(modeId, id));
}

/** The spells that a player starts with in a mode. Spells that the mode forbids are replaced. */
export function startingSpells(
  modeId: string,
  brought: readonly string[] = ['s_flash', 's_ignite'],
): string[] {
  if (modeId.includes('aram')) return ['s_snowball', 's_flash'];
  const allowed = allowedSpells(modeId);
  const spare = allowed.filter((id) => !brought.includes(id));
  return brought.map((id) => (allowed.includes(id) ? id : spare.shift()!));
}

/**
 * Keeps the spells of a match for the next ones, unless the player has left the offered ones as they were, or its mode
 * doesn't admit those that he usually carries: a jungler still has Smite after a match on the bridge.
 */
export function rememberSpells(modeId: string, spells: string[], offered?: readonly string[]): void {
  if (String(spells) === String(offered)) return;
  const { spells: usual } = useSelections.getState();
  const admitted = startingSpells(modeId, usual);
  if (usual.every((id, slot) => id === admitted[slot])) useSelections.setState({ spells });
}
