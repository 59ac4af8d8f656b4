import { formatMessage } from '#shared/text/message-format';

/**
 * English texts by their Chinese original. A placeholder like `{minutes}` matches any text, which is
 * translated as well if possible. Placeholders starting with "player" contain text typed by players, which
 * is never translated.
 */
export type Phrases = Readonly<Record<string, string>>;

/** The Chinese and English name in a catalog record: `nameZh` and `nameEn`, or `zh` and `en`. */
export function twinsOf(record: object): [chinese: string, english: string][] {
  const texts = new Map(Object.entries(record));
  return [...texts].flatMap(([key, chinese]): [string, string][] => {
    const english = key === 'zh' ? texts.get('en') : key.endsWith('Zh') && texts.get(`${key.slice(0, -2)}En`);
    return typeof chinese === 'string' && typeof english === 'string' ? [[chinese, english]] : [];
  });
}

interface Pattern {
  readonly source: RegExp;
  readonly english: string;
  /** Number of fixed characters; the pattern with the most of them is used. */
  readonly weight: number;
}

const PLACEHOLDER = /\{(\w+)\}/;
const CHINESE = /\p{Script=Han}/u;
const MOST_REMEMBERED = 5000;
/** Chinese texts write large numbers without separators. */
const AMOUNT = /^\d{4,}$/;
const NAMES_OF_IDS: ReadonlySet<string> = new Set(['id', 'key', 'mmr', 'message']);

/** Finds the English translation of a complete Chinese text; fast enough to be called in every frame. */
export class PhraseBook {
  private readonly known = new Map<string, string>();
  /** By the first character of their texts or, if that is a placeholder, by the last. */
  private readonly patterns = new Map<string, Pattern[]>();
  private readonly remembered = new Map<string, string>();

  constructor(tables: readonly Phrases[]) {
    for (const phrases of tables) this.add(phrases);
  }

  add(phrases: Phrases): void {
    for (const [source, english] of Object.entries(phrases)) {
      if (PLACEHOLDER.test(source)) this.addPattern(source, english);
      else this.known.set(source, english);
    }
    this.remembered.clear();
  }

  /** Unknown texts are returned unchanged. */
  translate(text: string): string {
    const found = this.known.get(text) ?? this.remembered.get(text);
    if (found !== undefined || !CHINESE.test(text)) return found ?? text;
    const english = this.fillPattern(text);
    if (this.remembered.size >= MOST_REMEMBERED) this.remembered.clear();
    this.remembered.set(text, english);
    return english;
  }

  private addPattern(source: string, english: string): void {
    const parts = source.split(PLACEHOLDER);
    const names = new Set<string>();
    const expression = parts.map((part, index) => {
      if (index % 2 === 0) return part.replace(/[.*+?^${}()|[\]\\]/g, '\\$&');
      if (names.has(part)) return `\\k<${part}>`;
      names.add(part);
      return `(?<${part}>.+?)`;
    });
    const key = endKey(parts[0]!, parts.at(-1)!);
    const weight = parts.reduce((sum, part, index) => sum + (index % 2 === 0 ? part.length : 0), 0);
    const pattern = { source: new RegExp(`^${expression.join('')}$`, 's'), english, weight };
    this.patterns.set(key, [...(this.patterns.get(key) ?? []), pattern]);
  }

  private fillPattern(text: string): string {
    const candidates = [endKey(text, ''), endKey('', text), '']
      .flatMap((key) => this.patterns.get(key) ?? [])
      .sort((a, b) => b.weight - a.weight);
    for (const { source, english } of candidates) {
      const match = source.exec(text);
      if (!match) continue;
      const values = Object.entries(match.groups!).map(([name, value]) => [
        name,
        english.includes(`{${name}}`) ? this.fillIn(name, value) : value,
      ]);
      return formatMessage(english, Object.fromEntries(values), 'en-US');
    }
    return text;
  }

  private fillIn(name: string, value: string): string {
    if (name.startsWith('player')) return value;
    return AMOUNT.test(value) && !NAMES_OF_IDS.has(name)
      ? Number(value).toLocaleString('en-US')
      : this.translate(value);
  }
}

function endKey(start: string, end: string): string {
  return start ? `${start[0]}…` : end && `…${end.at(-1)}`;
}
