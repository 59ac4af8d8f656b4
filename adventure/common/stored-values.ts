import { isRecord, listOf } from '#shared/text/outside-values';

/* Data from saves and servers is repaired field by field instead of being refused. */

export function isFiniteNumber(value: unknown): value is number {
  return Number.isFinite(value);
}

export function readNumber(value: unknown, fallback: number): number {
  return isFiniteNumber(value) ? value : fallback;
}

/** Also accepts numbers stored as text. Null counts as 0. */
export function readWhole(value: unknown, fallback: number): number {
  return Math.floor(
    readNumber(typeof value === 'string' || value === null ? Number(value) : value, fallback),
  );
}

export function readCount(value: unknown, fallback = 0): number {
  return Math.max(0, readWhole(value, fallback));
}

export function readSeconds(value: unknown): number {
  return Math.max(0, readNumber(value, 0));
}

export function readText(value: unknown, fallback: string): string {
  return typeof value === 'string' ? value : fallback;
}

export function readTexts(value: unknown): string[] {
  return listOf(value).filter((entry) => typeof entry === 'string');
}

export function mapValues<From, To>(
  record: Readonly<Record<string, From>>,
  convert: (value: From) => To,
): Record<string, To> {
  return Object.fromEntries(Object.entries(record).map(([key, value]) => [key, convert(value)]));
}

/** Copies plain data including all nested records. */
export function deepCopy<Data>(data: Data): Data {
  if (Array.isArray(data)) return data.map(deepCopy) as Data;
  return isRecord(data) ? (mapValues(data, deepCopy) as Data) : data;
}
