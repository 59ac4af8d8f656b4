import { decodeUtf8, utf8Length, writeUtf8 } from '#shared/wire/utf8';

/** A type byte followed by one JSON object. */
export function encodeJsonFrame(kind: number, payload: object): Uint8Array<ArrayBuffer> {
  const text = JSON.stringify(payload);
  const bytes = new Uint8Array(1 + utf8Length(text));
  bytes[0] = kind;
  writeUtf8(text, bytes, 1);
  return bytes;
}

/** The object after the type byte. Throws if it is not a valid JSON object. */
export function decodeJsonFrame(bytes: Uint8Array): Record<string, unknown> {
  const payload: unknown = JSON.parse(decodeUtf8(bytes.subarray(1), true));
  if (typeof payload !== 'object' || payload === null || Array.isArray(payload)) {
    throw new RangeError('JSON 载荷必须是对象');
  }
  return payload as Record<string, unknown>;
}
