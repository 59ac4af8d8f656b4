import { decodeUtf8, utf8Length, writeUtf8 } from '#shared/wire/utf8';

/**
 * Writes the basic types of the network format, all little-endian, into a buffer that grows as needed.
 * Every method returns the writer.
 */
export class WireWriter {
  buf: Uint8Array<ArrayBuffer>;
  /** Bytes written so far. */
  pos = 0;

  /** A good estimate of the message size avoids enlarging the buffer. */
  constructor(capacity = 1024) {
    this.buf = new Uint8Array(Math.max(16, capacity));
  }

  get length(): number {
    return this.pos;
  }

  /** Ensures space for this many more bytes. */
  ensure(count: number): void {
    if (this.pos + count > this.buf.length) this.grow(count);
  }

  /** Writes the low 8 bits. */
  u8(value: number): this {
    if (this.pos + 1 > this.buf.length) this.grow(1);
    this.buf[this.pos++] = value;
    return this;
  }

  /** Writes the low 16 bits. */
  u16(value: number): this {
    if (this.pos + 2 > this.buf.length) this.grow(2);
    this.buf[this.pos++] = value;
    this.buf[this.pos++] = value >> 8;
    return this;
  }

  /** Values outside the signed range wrap. */
  i16(value: number): this {
    return this.u16(value);
  }

  /** Writes the low 32 bits. */
  u32(value: number): this {
    if (this.pos + 4 > this.buf.length) this.grow(4);
    const word = value | 0;
    this.buf[this.pos++] = word;
    this.buf[this.pos++] = word >> 8;
    this.buf[this.pos++] = word >> 16;
    this.buf[this.pos++] = word >> 24;
    return this;
  }

  /** An unsigned integer, 7 bits per byte, least significant first. Fractions are truncated. */
  varint(value: number): this {
    if (!(value >= 0 && value < Infinity)) throw new RangeError(`varint 需要非负整数，收到 ${value}`);
    if (this.pos + 5 > this.buf.length) this.grow(5);
    if (value < 0x80000000) {
      let rest = value | 0;
      while (rest > 127) {
        this.buf[this.pos++] = (rest & 127) | 128;
        rest >>>= 7;
      }
      this.buf[this.pos++] = rest;
      return this;
    }
    let rest = Math.floor(value);
    while (rest > 127) {
      const next = Math.floor(rest / 128);
      this.u8((rest - next * 128) | 128);
      rest = next;
    }
    return this.u8(rest);
  }

  /** A signed integer: 0, -1, 1, -2 ... become 0, 1, 2, 3 ... Fractions are rounded, halves upward. */
  svarint(value: number): this {
    const whole = Math.round(value);
    return this.varint(whole >= 0 ? whole * 2 : whole * -2 - 1);
  }

  /** UTF-8 text preceded by its length in bytes. */
  str(text: string): this {
    const length = utf8Length(text);
    this.varint(length).ensure(length);
    this.pos = writeUtf8(text, this.buf, this.pos);
    return this;
  }

  raw(bytes: Uint8Array): this {
    this.ensure(bytes.length);
    this.buf.set(bytes, this.pos);
    this.pos += bytes.length;
    return this;
  }

  /** A copy of the written bytes. */
  bytes(): Uint8Array<ArrayBuffer> {
    return this.buf.slice(0, this.pos);
  }

  private grow(count: number): void {
    let capacity = this.buf.length * 2;
    while (capacity < this.pos + count) capacity *= 2;
    const grown = new Uint8Array(capacity);
    grown.set(this.buf.subarray(0, this.pos));
    this.buf = grown;
  }
}

/**
 * Reads the format of `WireWriter`. Throws a range error at the end of the input; the reader cannot be used
 * afterwards.
 */
export class WireReader {
  /** Offset of the next byte. */
  pos = 0;
  private readonly view: Uint8Array;

  constructor(view: Uint8Array) {
    this.view = view;
  }

  get offset(): number {
    return this.pos;
  }

  get remaining(): number {
    return this.view.length - this.pos;
  }

  get eof(): boolean {
    return this.pos >= this.view.length;
  }

  /** Throws unless this many bytes remain. */
  need(count: number): void {
    if (this.pos + count > this.view.length) this.failShort(count);
  }

  /** Returns the next bytes without copying; copy them to keep them. */
  take(count: number): Uint8Array {
    this.need(count);
    const start = this.pos;
    this.pos += count;
    return this.view.subarray(start, this.pos);
  }

  u8(): number {
    if (this.pos + 1 > this.view.length) this.failShort(1);
    return this.view[this.pos++]!;
  }

  u16(): number {
    if (this.pos + 2 > this.view.length) this.failShort(2);
    return this.view[this.pos++]! | (this.view[this.pos++]! << 8);
  }

  i16(): number {
    return (this.u16() << 16) >> 16;
  }

  u32(): number {
    if (this.pos + 4 > this.view.length) this.failShort(4);
    const low = this.view[this.pos++]! | (this.view[this.pos++]! << 8) | (this.view[this.pos++]! << 16);
    return low + this.view[this.pos++]! * 0x1000000;
  }

  varint(): number {
    let value = 0;
    let weight = 1;
    for (let i = 0; i < 8; i++) {
      const byte = this.u8();
      if (byte < 128) return value + byte * weight;
      value += (byte & 127) * weight;
      weight *= 128;
    }
    throw new RangeError('varint 过长（超过 8 字节）');
  }

  svarint(): number {
    const value = this.varint();
    return value % 2 === 0 ? value / 2 : (value + 1) / -2;
  }

  /** A varint that must be a safe integer, so that it can be encoded again without loss. */
  amount(field: string): number {
    const value = this.varint();
    if (value > Number.MAX_SAFE_INTEGER) throw new RangeError(`字段 ${field} 越界：${value}`);
    return value;
  }

  /** The same for signed integers. */
  signedAmount(field: string): number {
    const value = this.svarint();
    if (Math.abs(value) > Number.MAX_SAFE_INTEGER / 2) throw new RangeError(`字段 ${field} 越界：${value}`);
    return value;
  }

  /** Invalid UTF-8 is replaced by replacement characters. */
  str(): string {
    return decodeUtf8(this.take(this.varint()));
  }

  private failShort(count: number): never {
    throw new RangeError(`包长度不足：需要 ${count} 字节，剩余 ${this.remaining}`);
  }
}
