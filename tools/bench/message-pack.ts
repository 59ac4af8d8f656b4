/*
 * Walks a value recursively and appends it to one WireWriter, each part as a type byte followed by
 * its content. Strings, arrays and objects share writeHead, and numbers take a form chosen by
 * their range. Lengths must stay below 65,536 and integers between -2^31 and 2^32 - 1, because no
 * wider form is written.
 */
import { WireWriter } from '#shared/wire/byte-io';

/** Plain data as MessagePack, to compare sizes. Fractions take single precision; absent members are left out. */
export function toMessagePack(value: unknown): Uint8Array {
  const writer = new WireWriter(4096);
  write(writer, value);
  return writer.bytes();
}

function write(writer: WireWriter, value: unknown): void {
  if (typeof value === 'number') writeNumber(writer, value);
  else if (typeof value === 'string') {
    // The head needs the length in UTF-8 bytes, which exceeds the number of characters for Chinese
    // text.
    const bytes = new TextEncoder().encode(value);
    writeHead(writer, bytes.length, { small: 0xa0, smallLimit: 32, word: 0xda });
    writer.raw(bytes);
  } else if (Array.isArray(value)) {
    writeHead(writer, value.length, { small: 0x90, smallLimit: 16, word: 0xdc });
    for (const item of value) write(writer, item);
  } else if (typeof value === 'object' && value !== null) {
    // Filtered before the head is written, since the count there must match the members that
    // follow.
    const members = Object.entries(value).filter(([, member]) => member !== undefined);
    writeHead(writer, members.length, { small: 0x80, smallLimit: 16, word: 0xde });
    for (const member of members) for (const part of member) write(writer, part);
  } else writer.u8(value === true ? 0xc3 : value === false ? 0xc2 : 0xc0);
}

/** Short ones keep their length in the first byte. */
function writeHead(
  writer: WireWriter,
  length: number,
  { small, smallLimit, word }: { small: number; smallLimit: number; word: number },
): void {
  // A string of 5 bytes starts with 0xa0 | 5 = 0xa5.
  if (length < smallLimit) writer.u8(small | length);
  else writer.u8(word).raw(bigEndian(length, 2));
}

function writeNumber(writer: WireWriter, value: number): void {
  if (!Number.isInteger(value)) {
    const bytes = new Uint8Array(4);
    new DataView(bytes.buffer).setFloat32(0, value);
    // The range checks below rely on fractions being gone.
    writer.u8(0xca).raw(bytes);
  } else if (value >= -32 && value < 128) writer.u8(value & 255);
  else if (value >= 0 && value < 256) writer.u8(0xcc).u8(value);
  else if (value >= 0 && value < 65536) writer.u8(0xcd).raw(bigEndian(value, 2));
  else writer.u8(value < 0 ? 0xd2 : 0xce).raw(bigEndian(value, 4));
}

function bigEndian(value: number, size: number): Uint8Array {
  // The array keeps the low 8 bits of each shift: 300 in two bytes becomes 1, 44.
  return Uint8Array.from({ length: size }, (_, index) => value >>> (8 * (size - 1 - index)));
}
