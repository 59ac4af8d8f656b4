/**
 * Builds the text in one scan from left to right: text outside braces is copied, and each
 * outermost pair of braces is replaced by its value or by the plural or select branch that fits. A
 * chosen branch goes through the same function again, so branches may contain placeholders of
 * their own.
 */
export type MessageParams = Readonly<Record<string, unknown>>;

/**
 * Fills `{name}`, `{n, plural, =0 {…} one {…} other {# …}}` and `{kind, select, a {…} other {…}}`. Never
 * throws: placeholders without a value and unclosed braces remain visible.
 */
export function formatMessage(template: string, params: MessageParams | undefined, locale: string): string {
  let text = '';
  let from = 0;
  for (let open = template.indexOf('{'); open >= 0; open = template.indexOf('{', from)) {
    const close = matchingBrace(template, open);
    if (close < 0) break;
    text += template.slice(from, open) + fillPlaceholder(template.slice(open + 1, close), params, locale);
    from = close + 1;
  }
  return text + template.slice(from);
}

function fillPlaceholder(body: string, params: MessageParams | undefined, locale: string): string {
  const [head = '', type, ...rest] = body.split(',');
  const name = head.trim();
  const isGiven = params !== undefined && Object.hasOwn(params, name);
  const value = isGiven ? params[name] : undefined;
  if (type === undefined) return isGiven ? String(value ?? '') : `{${name}}`;

  // Branch texts may contain commas, so the pieces behind the type are joined again: `n, plural,
  // other {a, b}` yields ` other {a, b}`.
  const branches = readBranches(rest.join(','));
  switch (type.trim()) {
    case 'plural':
      return formatMessage(pluralBranch(branches, Number(value ?? 0), locale), params, locale);
    case 'select':
      return formatMessage(branches.get(String(value ?? '')) ?? branches.get('other') ?? '', params, locale);
    default:
      return '';
  }
}

const pluralRules = new Map<string, Intl.PluralRules>();

function pluralBranch(branches: ReadonlyMap<string, string>, count: number, locale: string): string {
  const rules = pluralRules.get(locale) ?? new Intl.PluralRules(locale);
  pluralRules.set(locale, rules);
  const branch = branches.get(`=${count}`) ?? branches.get(rules.select(count)) ?? branches.get('other');
  // The `#` is replaced before the branch is formatted, so one inside a parameter value is kept,
  // while one in a nested plural gets the outer count.
  return branch?.replaceAll('#', count.toLocaleString(locale)) ?? '';
}

function readBranches(list: string): Map<string, string> {
  const branches = new Map<string, string>();
  // Sticky, so each label must begin where the previous branch ended. At anything else, reading
  // stops and the branches found so far are used.
  const opening = /\s*([^{\s]*)\s*\{/y;
  for (let found = opening.exec(list); found; found = opening.exec(list)) {
    const close = matchingBrace(list, opening.lastIndex - 1);
    if (close < 0) break;
    branches.set(found[1]!, list.slice(opening.lastIndex, close));
    opening.lastIndex = close + 1;
  }
  return branches;
}

function matchingBrace(text: string, open: number): number {
  let depth = 0;
  for (let at = open; at < text.length; at++) {
    if (text[at] === '{') depth++;
    else if (text[at] === '}' && --depth === 0) return at;
  }
  return -1;
}
