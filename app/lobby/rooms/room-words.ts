import { type ModeNames, modeNames } from '#catalog/mode-cards';
import { say } from '#ui/language/i18n';

const USUAL_RULES: ReadonlyMap<string, ModeNames> = new Map([
  ['match', ['匹配', 'Normal']],
  ['ranked', ['排位', 'Ranked']],
]);

/** The name of a room's map or rules. Maps that are named after a team size are shown as that size. */
export function roomChoiceName(id: string): string {
  return say(...(USUAL_RULES.get(id) ?? modeNames(id)));
}
