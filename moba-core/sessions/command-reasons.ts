/*
 * Explains command results to the player in Chinese. A message that comes with the result wins;
 * otherwise the code selects a text from the table.
 */
import type { CommandCode, CommandResult } from '#core/model/unit-command';

/** A result with a reason to show to the player. */
export type ExplainedResult = CommandResult & { reasonZh: string };

const REASONS: ReadonlyMap<string, string> = new Map<CommandCode, string>([
  ['OK', ''],
  ['E_BAD_ARG', '不满足购买或施法条件'],
  ['E_NO_GOLD', '缺金币'],
  ['E_INV_FULL', '背包已满'],
  ['E_NOT_IN_SHOP', '需回补给点'],
  ['E_NOT_LEARNED', '技能未学习'],
  ['E_NO_RESOURCE', '法力不足'],
  ['E_COOLDOWN', '技能冷却中'],
  ['E_OUT_OF_RANGE', '距离不足'],
  ['E_STATE', '当前状态无法施法'],
  ['E_DEAD', '角色已阵亡'],
  ['E_NO_TARGET', '目标无效或不可见'],
  ['E_NOT_VISIBLE', '目标无效或不可见'],
  ['E_NO_POINTS', '无可用技能点'],
  ['E_UNDO_EMPTY', '无可撤销交易'],
]);

export function commandErrorReasonZh(code: string, message?: string): string {
  // `||` also skips an empty message, while `??` keeps the empty text of OK and replaces only
  // codes that the table lacks.
  return message || (REASONS.get(code) ?? '操作不可用');
}

export function explain(result: CommandResult): ExplainedResult {
  return { ...result, reasonZh: commandErrorReasonZh(result.code, result.message) };
}
