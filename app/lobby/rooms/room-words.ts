import { say } from '#ui/language/i18n';

const NAMES: ReadonlyMap<string, readonly [zh: string, en: string]> = new Map([
  ['aram', ['大乱斗', 'ARAM']],
  ['royale', ['边境突围', 'Royale']],
  ['match', ['匹配', 'Normal']],
  ['ranked', ['排位', 'Ranked']],
  ['urf', ['无限火力', 'URF']],
  ['clone', ['克隆大作战', 'Clones']],
  ['doom', ['末日', 'Doom']],
  ['doom_bots', ['末日人机', 'Doom bots']],
]);

/** Of a room's map or rules. A map that is only a team size shows as that. */
export function roomChoiceName(id: string): string {
  const names = NAMES.get(id);
  return names ? say(...names) : id.toUpperCase();
}
