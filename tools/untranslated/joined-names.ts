import { parseSync } from 'rolldown/utils';
import { isNode, type Node } from './chinese-texts.ts';

interface JoinedName {
  line: number;
  /** The expression, as the code has it. */
  text: string;
}

const CHINESE = /\p{Script=Han}/u;
const NAME = /(^|\.)\w*([nN]ame|[tT]itle|[lL]abel|[sS]ummary|[rR]eason|Zh)$/;

/**
 * Names that an English text contains exactly as its Chinese twin does, as in
 * ``say(`已退出 ${name}`, `Left ${name}`)``. Those that a player typed are right; all others must be translated
 * before. A name that the file gets from a function counts as translated.
 */
export function namesJoinedAsTheyAre(file: string, source: string): JoinedName[] {
  const found: JoinedName[] = [];
  const answers = new Set<string>();
  visit(parseSync(file, source).program as unknown as Node);
  return found.filter(({ text }) => !answers.has(text));

  function visit(node: Node): void {
    if (node.type === 'VariableDeclarator' && (node.init as Node | null)?.type === 'CallExpression')
      answers.add(textOf(node.id as Node));
    const children = Object.values(node).flat().filter(isNode);
    for (const [index, chinese] of children.entries()) {
      const english = children[index + 1];
      if (!english || !CHINESE.test(textOf(chinese)) || CHINESE.test(textOf(english))) continue;
      const joined = new Set(joinedIn(chinese).map(textOf));
      for (const part of joinedIn(english)) {
        const text = textOf(part);
        if (NAME.test(text) && joined.has(text))
          found.push({ line: source.slice(0, part.start).split('\n').length, text });
      }
    }
    children.forEach(visit);
  }

  function textOf({ start, end }: Node): string {
    return source.slice(start, end);
  }
}

function joinedIn({ type, expressions }: Node): Node[] {
  return type === 'TemplateLiteral' ? (expressions as Node[]) : [];
}
