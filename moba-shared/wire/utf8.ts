/**
 * An own implementation of UTF-8, because the battle module runs in script engines without a text encoder,
 * and all engines must produce the same bytes.
 */

const REPLACEMENT = 0xfffd;
/** Number of code units converted at once, because engines limit the number of arguments. */
const BLOCK = 4096;

export function utf8Length(text: string): number {
  let length = text.length;
  for (let i = 0; i < text.length; i++) {
    const unit = text.charCodeAt(i);
    if (unit < 0x80) continue;
    if (unit < 0x800) length += 1;
    else {
      length += 2;
      // A surrogate pair is one character of four bytes.
      if (isLead(unit) && isTrail(text.charCodeAt(i + 1))) i++;
    }
  }
  return length;
}

/** Writes the text into the target, which must be large enough; returns the offset after the text. */
export function writeUtf8(text: string, target: Uint8Array, offset: number): number {
  let at = offset;
  for (let i = 0; i < text.length; i++) {
    let code = text.charCodeAt(i);
    if (code < 0x80) {
      target[at++] = code;
      continue;
    }
    if (code < 0x800) {
      target[at++] = 0xc0 | (code >> 6);
      target[at++] = 0x80 | (code & 63);
      continue;
    }
    if (isLead(code) && isTrail(text.charCodeAt(i + 1))) {
      code = 0x10000 + ((code - 0xd800) << 10) + (text.charCodeAt(++i) - 0xdc00);
      target[at++] = 0xf0 | (code >> 18);
      target[at++] = 0x80 | ((code >> 12) & 63);
    } else {
      if (code >= 0xd800 && code < 0xe000) code = REPLACEMENT;
      target[at++] = 0xe0 | (code >> 12);
    }
    target[at++] = 0x80 | ((code >> 6) & 63);
    target[at++] = 0x80 | (code & 63);
  }
  return at;
}

export function encodeUtf8(text: string): Uint8Array<ArrayBuffer> {
  const bytes = new Uint8Array(utf8Length(text));
  writeUtf8(text, bytes, 0);
  return bytes;
}

/**
 * Decodes the bytes and removes a leading byte-order mark. Invalid sequences are replaced by U+FFFD; in
 * strict mode they throw a range error.
 */
export function decodeUtf8(bytes: Uint8Array, strict = false): string {
  const units = new Uint16Array(Math.min(bytes.length, BLOCK) + 1);
  let text = '';
  let count = 0;
  let at = bytes[0] === 0xef && bytes[1] === 0xbb && bytes[2] === 0xbf ? 3 : 0;
  while (at < bytes.length) {
    if (count >= BLOCK) {
      text += String.fromCharCode.apply(null, units.subarray(0, count) as unknown as number[]);
      count = 0;
    }
    const first = bytes[at++]!;
    if (first < 0x80) {
      units[count++] = first;
      continue;
    }
    // The range of the second byte is limited, to exclude overlong forms, surrogates and code points that
    // are too large.
    let more = 0;
    let code = 0;
    let low = 0x80;
    let high = 0xbf;
    if (first >= 0xc2 && first <= 0xdf) {
      more = 1;
      code = first & 31;
    } else if (first >= 0xe0 && first <= 0xef) {
      more = 2;
      code = first & 15;
      if (first === 0xe0) low = 0xa0;
      else if (first === 0xed) high = 0x9f;
    } else if (first >= 0xf0 && first <= 0xf4) {
      more = 3;
      code = first & 7;
      if (first === 0xf0) low = 0x90;
      else if (first === 0xf4) high = 0x8f;
    }
    const start = at;
    while (more > 0 && at < bytes.length && bytes[at]! >= low && bytes[at]! <= high) {
      code = (code << 6) | (bytes[at++]! & 63);
      low = 0x80;
      high = 0xbf;
      more--;
    }
    if (more > 0 || at === start) {
      if (strict) throw new RangeError(`UTF-8 文本无效：第 ${start - 1} 字节 0x${first.toString(16)}`);
      code = REPLACEMENT;
    }
    if (code >= 0x10000) {
      units[count++] = 0xd800 + ((code - 0x10000) >> 10);
      units[count++] = 0xdc00 + (code & 0x3ff);
    } else units[count++] = code;
  }
  return text + String.fromCharCode.apply(null, units.subarray(0, count) as unknown as number[]);
}

function isLead(unit: number): boolean {
  return unit >= 0xd800 && unit < 0xdc00;
}

/** Returns false for NaN, which is read after the end of a text. */
function isTrail(unit: number): boolean {
  return unit >= 0xdc00 && unit < 0xe000;
}
