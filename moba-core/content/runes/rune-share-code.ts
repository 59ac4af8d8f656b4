/*
 * Turns a rune page and its name into one line of text and back. Encoding packs each inscription
 * colour into runs, writes JSON with short keys in plain ASCII and wraps it in URL-safe base64
 * behind a prefix. Decoding walks the same path in reverse and gives up with null at the first
 * check that fails. Both directions share the prefix, the version and the JSON keys, so a change
 * on one side needs its match on the other.
 */
import { INSCRIPTION_SLOTS_PER_COLOR } from '#core/catalogs/inscription-catalog';
import { createEmptyInscriptionPage, isInscriptionLevel } from '#core/catalogs/inscription-page';
import { decodeBase64, encodeBase64 } from '#core/kernel/base64';
import type { InscriptionSlot } from '#core/model/inscriptions';
import type { RunePage } from '#core/model/runes';

const PREFIX = 'MW1:';
/**
 * A code with another version is rejected, so raising this number makes every older code
 * unreadable.
 */
const VERSION = 1;
/**
 * Applied only when decoding; the encoder writes the name at full length.
 */
const MAX_NAME_LENGTH = 16;

export interface SharedRunePage {
  name?: string;
  runePage: RunePage;
}

/**
 * Encodes a page as text for the clipboard: base64url of JSON, with runs of equal inscriptions shortened.
 */
export function encodeRunePageShareCode(runePage: RunePage, name: string): string {
  // A page without inscriptions is written as an empty one, so the decoded page has them in any
  // case.
  const inscriptions = runePage.inscriptions ?? createEmptyInscriptionPage();
  const body = {
    v: VERSION,
    n: name,
    p: runePage.primaryTree,
    k: runePage.keystone,
    pm: runePage.primaryMinors,
    s: runePage.secondaryTree,
    sm: runePage.secondaryMinors,
    sh: runePage.shards,
    r: packSlots(inscriptions.red),
    b: packSlots(inscriptions.blue),
    g: packSlots(inscriptions.green),
  };
  // With non-ASCII characters escaped, each character is one byte.
  const json = JSON.stringify(body).replace(/[^\x20-\x7e]/g, escapeCharacter);
  return PREFIX + encodeBase64Url(json);
}

/**
 * Decodes a pasted share code; null when it is invalid. Only the form of the page is checked: validate its
 * runes before playing it.
 */
export function decodeRunePageShareCode(text: string): SharedRunePage | null {
  const code = text.trim();
  if (!code.startsWith(PREFIX)) return null;
  const body = parseBody(code.slice(PREFIX.length));
  // The optional access covers a null body; a JSON array also stops here, as it has no version.
  if (body?.v !== VERSION) return null;
  const { n, p, k, pm, s, sm, sh } = body;
  if (!isFilledText(p) || !isFilledText(k) || !isFilledText(s)) return null;
  if (!isTextList(pm, 3) || !isTextList(sm, 2) || !isTextList(sh, 3)) return null;
  const red = unpackSlots(body.r);
  const blue = unpackSlots(body.b);
  const green = unpackSlots(body.g);
  if (!red || !blue || !green) return null;
  const runePage: RunePage = {
    primaryTree: p,
    keystone: k,
    primaryMinors: pm,
    secondaryTree: s,
    secondaryMinors: sm,
    shards: sh,
    inscriptions: { red, blue, green },
  };
  // Spreading splits by code point, so the cut at 16 cannot halve an emoji. A blank or missing
  // name is left out.
  const name = typeof n === 'string' ? [...n.trim()].slice(0, MAX_NAME_LENGTH).join('') : '';
  return name ? { name, runePage } : { runePage };
}

function escapeCharacter(character: string): string {
  return `\\u${character.charCodeAt(0).toString(16).padStart(4, '0')}`;
}

function parseBody(encoded: string): Record<string, unknown> | null {
  const json = decodeBase64Url(encoded);
  if (json === null) return null;
  try {
    const body: unknown = JSON.parse(json);
    return typeof body === 'object' ? (body as Record<string, unknown> | null) : null;
  } catch {
    return null;
  }
}

function isFilledText(value: unknown): value is string {
  return typeof value === 'string' && value !== '';
}

function isTextList(value: unknown, length: number): value is string[] {
  return Array.isArray(value) && value.length === length && value.every((entry) => typeof entry === 'string');
}

/** Runs of equal slots as [id, level, count], or a number of empty slots. */
type PackedRun = [id: string, level: number, count: number] | number;

/**
 * Three slots of id "a" at level 2 followed by seven empty ones become [["a", 2, 3], 7].
 */
function packSlots(slots: readonly (InscriptionSlot | null)[]): PackedRun[] {
  const runs: PackedRun[] = [];
  for (const slot of slots) {
    const last = runs.at(-1);
    if (!slot) {
      if (typeof last === 'number') runs[runs.length - 1] = last + 1;
      else runs.push(1);
    } else if (Array.isArray(last) && last[0] === slot.id && last[1] === slot.level) last[2]++;
    else runs.push([slot.id, slot.level, 1]);
  }
  return runs;
}

/** Ten slots, or null when the runs are malformed or hold more. An absent list is an empty column. */
function unpackSlots(runs: unknown): (InscriptionSlot | null)[] | null {
  if (runs !== undefined && !Array.isArray(runs)) return null;
  const slots: (InscriptionSlot | null)[] = [];
  for (const run of (runs ?? []) as unknown[]) {
    const [id, level, count] = Array.isArray(run) ? run : [null, null, run];
    // The total is checked before anything is added, so a huge count cannot build a huge list.
    if (!Number.isInteger(count) || count < 1 || slots.length + count > INSCRIPTION_SLOTS_PER_COLOR)
      return null;
    if (id !== null && (!isFilledText(id) || !isInscriptionLevel(level))) return null;
    for (let n = 0; n < count; n++) slots.push(id === null ? null : { id, level });
  }
  // A short list is accepted: one run of three leaves seven empty slots behind it.
  while (slots.length < INSCRIPTION_SLOTS_PER_COLOR) slots.push(null);
  return slots;
}

function encodeBase64Url(ascii: string): string {
  const padded = encodeBase64([...ascii].map((character) => character.charCodeAt(0)));
  return padded.replaceAll('+', '-').replaceAll('/', '_').replaceAll('=', '');
}

function decodeBase64Url(text: string): string | null {
  // Standard base64 with +, / or = is refused; the dropped padding is not put back before
  // decoding.
  const bytes = /^[\w-]*$/.test(text) ? decodeBase64(text.replaceAll('-', '+').replaceAll('_', '/')) : null;
  return bytes && Array.from(bytes, (byte) => String.fromCharCode(byte)).join('');
}
