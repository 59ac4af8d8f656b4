import { parseSync } from 'rolldown/utils';

interface ChineseText {
  line: number;
  /** Expressions in templates are replaced by a number. */
  text: string;
}

export type Node = { type: string; start: number; end: number } & Record<string, unknown>;

const CHINESE = /\p{Script=Han}/u;
/** An identifier such as the "warn" of a toast, not a text. */
const KEY = /^[a-z][\w-]*$/;

/**
 * The Chinese texts of a file that have no English one next to them, and names such as `hero.nameZh` that a
 * view shows in both languages.
 */
export function chineseTextsAlone(file: string, source: string): ChineseText[] {
  if (!CHINESE.test(source) && !/\w+Zh\b/.test(source)) return [];
  const found: ChineseText[] = [];
  visit(parseSync(file, source).program as unknown as Node);
  return found;

  function visit(node: Node): void {
    if (node.type === 'JSXExpressionContainer') findShownNames(node.expression as Node);
    if (node.type === 'JSXAttribute' && (node.name as Node).name === 'key') return;
    const text = textOf(node);
    if (text !== undefined) {
      if (CHINESE.test(text)) found.push({ line: lineOf(node), text });
      if (node.type !== 'TemplateLiteral') return;
    }
    const groups = Object.values(node).map((child) =>
      (Array.isArray(child) ? child : [child]).filter(isNode),
    );
    for (const children of groups) {
      for (const child of children) if (!hasTwin(child, children)) visit(child);
    }
    function hasTwin(child: Node, siblings: readonly Node[]): boolean {
      const isSaid = /^say\b/.test(source.slice(node.start, node.end));
      return isChinese(child) && (isChoice(node) || siblings.some((other) => isTwin(child, other, isSaid)));
    }
  }

  function findShownNames(node: Node): void {
    if (/Function|JSXElement|Conditional|ObjectExpression/.test(node.type)) return;
    if (node.type === 'CallExpression' && /^(say|translate)$/.test(String((node.callee as Node).name)))
      return;
    const text = source.slice(node.start, node.end);
    if (/^[\w.?!]*Zh$/.test(text)) found.push({ line: lineOf(node), text });
    else Object.values(node).flat().filter(isNode).forEach(findShownNames);
  }

  function lineOf({ start }: Node): number {
    return source.slice(0, start).split('\n').length;
  }

  function isChinese(node: Node): boolean {
    return CHINESE.test(source.slice(node.start, node.end));
  }

  /** Matches `zh ? '…' : '…'` with the other language in the other branch. */
  function isChoice({ type, test, consequent, alternate }: Node): boolean {
    if (type !== 'ConditionalExpression') return false;
    const { start, end } = test as Node;
    return (
      /zh|chinese|locale/i.test(source.slice(start, end)) &&
      isChinese(consequent as Node) !== isChinese(alternate as Node)
    );
  }

  /**
   * Matches two arguments, two elements of a row, or two properties whose names differ only in the language.
   */
  function isTwin(chinese: Node, other: Node, isSaid: boolean): boolean {
    if (other === chinese || isChinese(other)) return false;
    if (chinese.type !== 'Property') {
      const text = textOf(other) ?? '';
      return other.start > chinese.start && /[A-Za-z]/.test(text) && (isSaid || !KEY.test(text));
    }
    const key = nameOf(chinese);
    return [key.replace(/Zh$/, 'En'), key.replace(/^zh$/, 'en'), `${key}En`].some(
      (name) => name !== key && name === nameOf(other),
    );
  }
}

function nameOf({ key }: Node): string {
  const { name, value } = (key ?? {}) as { name?: string; value?: unknown };
  return name ?? String(value);
}

function textOf(node: Node): string | undefined {
  if (node.type === 'Literal') return typeof node.value === 'string' ? node.value : undefined;
  if (node.type === 'JSXText') return String(node.value).trim();
  if (node.type !== 'TemplateLiteral') return undefined;
  return (node.quasis as { value: { cooked: string } }[]).map(({ value }) => value.cooked).join('7');
}

export function isNode(value: unknown): value is Node {
  return typeof value === 'object' && value !== null && 'type' in value;
}
