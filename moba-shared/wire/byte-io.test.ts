/*
 * Checks the binary writer and reader of the network format, and the UTF-8 functions for text.
 * Fixed bytes pin down the format itself, which a mere round trip could not do, since writer and
 * reader might share a mistake. The UTF-8 functions are measured against the platform's own
 * encoder and decoder.
 */
import { describe, expect, it } from 'vitest';
import { WireReader, WireWriter } from '#shared/wire/byte-io';
import { decodeUtf8, encodeUtf8 } from '#shared/wire/utf8';

const hex = (bytes: Uint8Array) => Buffer.from(bytes).toString('hex');
/**
 * Starts with a tiny buffer, so that longer output also exercises its growth.
 */
const written = (write: (writer: WireWriter) => void) => {
  const writer = new WireWriter(1);
  write(writer);
  return writer.bytes();
};

describe('wire primitives', () => {
  // Fixed widths wrap and put the low byte first: 65537 leaves 1, written as 0100. A varint holds
  // seven bits per byte, lowest first: 300 is 2 * 128 + 44, hence ac 02. An svarint rounds, then
  // maps 0, -1, 1, -2 to 0, 1, 2, 3, so 64 becomes 128 and needs two bytes.
  it.each([
    ['u8', -1, 'ff'],
    ['u16', 65537, '0100'],
    ['i16', -2, 'feff'],
    ['i16', 32768, '0080'],
    ['u32', -1, 'ffffffff'],
    ['u32', 0x12345678, '78563412'],
    ['varint', 0, '00'],
    ['varint', 127.9, '7f'],
    ['varint', 128, '8001'],
    ['varint', 300, 'ac02'],
    ['varint', 2 ** 31, '8080808008'],
    ['varint', 2 ** 53 - 1, 'ffffffffffffff0f'],
    ['svarint', -0.5, '00'],
    ['svarint', -1, '01'],
    ['svarint', 2.5, '06'],
    ['svarint', -2.5, '03'],
    ['svarint', -64, '7f'],
    ['svarint', 64, '8001'],
  ] as const)('%s writes %d as %s', (primitive, value, bytes) => {
    expect(hex(written((writer) => writer[primitive](value)))).toBe(bytes);
  });

  it('reads back what it wrote, from a window of a larger buffer', () => {
    const text = '龙A🐉';
    const bytes = written((w) =>
      w
        .u8(7)
        .u16(65535)
        .i16(-300)
        .u32(4e9)
        .varint(2 ** 53 - 1)
        .svarint(-70)
        .str(text),
    );
    // Ten bytes of 255 on either side expose a reader that ignores where its window begins or
    // ends.
    const padded = new Uint8Array(bytes.length + 20).fill(255);
    padded.set(bytes, 10);
    const reader = new WireReader(padded.subarray(10, 10 + bytes.length));
    // The bytes carry no types, so the reads must follow the order of the writes.
    expect([reader.u8(), reader.u16(), reader.i16(), reader.u32()]).toEqual([7, 65535, -300, 4e9]);
    expect([reader.varint(), reader.svarint(), reader.str()]).toEqual([2 ** 53 - 1, -70, text]);
    expect(reader.eof).toBe(true);
    expect(() => reader.u8()).toThrow('包长度不足：需要 1 字节，剩余 0');
  });

  it('keeps every byte as it grows, and hands out copies', () => {
    const writer = new WireWriter(2).raw(new Uint8Array(1000).fill(9));
    const copy = writer.bytes();
    // Changes the writer's own buffer after the copy was taken; the copy must not follow.
    writer.buf[0] = 0;
    expect(copy.every((byte) => byte === 9) && copy.length === 1000).toBe(true);
  });

  // Nine bytes of 255 all announce another one, so the varint never ends. In the text case the
  // length says 5, but one byte follows.
  it.each([
    [() => new WireWriter().varint(-1), 'varint 需要非负整数，收到 -1'],
    [() => new WireWriter().varint(Number.NaN), 'varint 需要非负整数，收到 NaN'],
    [() => new WireReader(new Uint8Array(9).fill(255)).varint(), 'varint 过长（超过 8 字节）'],
    [() => new WireReader(new Uint8Array([5, 65])).str(), '包长度不足：需要 5 字节，剩余 1'],
    [() => new WireReader(new Uint8Array(3)).u32(), '包长度不足：需要 4 字节，剩余 3'],
  ])('refuses %s', (act, message) => {
    // Given an error, `toThrow` compares the whole message; given a string, it accepts a part.
    expect(act).toThrow(new RangeError(message));
  });
});

describe('UTF-8', () => {
  it('agrees with the platform on any bytes and any text', () => {
    // A fixed seed makes a failure repeatable.
    let seed = 1;
    const random = (limit: number) => {
      seed = (Math.imul(seed, 48271) & 0x7fffffff) >>> 0;
      return seed % limit;
    };
    const leads = [
      0x41, 0x80, 0xbf, 0xc0, 0xc3, 0xe0, 0xe9, 0xed, 0xef, 0xf0, 0xf4, 0xf5, 0x9f, 0xa0, 0x90, 0x8f,
    ];
    for (let round = 0; round < 2000; round++) {
      const bytes = Uint8Array.from({ length: random(12) }, () => leads[random(leads.length)]!);
      expect(decodeUtf8(bytes)).toBe(new TextDecoder().decode(bytes));
      // The range 0xd700 to 0xe6ff includes the surrogates, and unpaired ones must be replaced as
      // the platform does it.
      const text = String.fromCharCode(...Array.from({ length: random(8) }, () => 0xd700 + random(0x1000)));
      expect(encodeUtf8(text)).toEqual(new TextEncoder().encode(text));
    }
    // 48,000 bytes, far more than the random samples.
    const long = '穹沙冲突🐉'.repeat(3000);
    expect(decodeUtf8(encodeUtf8(long))).toBe(long);
  });

  it('refuses malformed text in strict mode', () => {
    // 0xc3 needs a second byte. The position in the message counts from 0.
    expect(() => decodeUtf8(new Uint8Array([65, 0xc3]), true)).toThrow('第 1 字节 0xc3');
  });
});
