import { decodeBase64 } from '#core/kernel/base64';
import type { DoctrineCommand } from '#core/model/doctrine';
import { WireReader, WireWriter } from '#shared/wire/byte-io';

/** A message from the player, and the tick after which it was received. */
export type LoggedOrder = { tick: number } & ({ batch: Uint8Array } | { doctrine: DoctrineCommand });

/** What a host reports of its running match: the orders since its last report, in base64. */
export interface OrderReport {
  seed: number;
  ticks: number;
  orders: string;
}

const BATCH = 0;
const DOCTRINE = 1;

/**
 * Everything a player sent to a match, in order. Together with the start configuration, it reproduces the
 * match.
 */
export class OrderLog {
  private readonly writer = new WireWriter(4096);
  private lastTick = 0;
  private taken = 0;

  addBatch(tick: number, bytes: Uint8Array): void {
    this.begin(tick, BATCH).varint(bytes.length).raw(bytes);
  }

  addDoctrine(tick: number, command: DoctrineCommand): void {
    this.begin(tick, DOCTRINE).str(JSON.stringify(command));
  }

  bytes(): Uint8Array<ArrayBuffer> {
    return this.writer.bytes();
  }

  /** Returns what has been added since the last call. */
  takeNew(): Uint8Array<ArrayBuffer> {
    const { buf, pos } = this.writer;
    const added = buf.slice(this.taken, pos);
    this.taken = pos;
    return added;
  }

  private begin(tick: number, kind: number): WireWriter {
    this.writer.varint(tick - this.lastTick).u8(kind);
    this.lastTick = tick;
    return this.writer;
  }
}

export function joinReports(reports: readonly OrderReport[]): Uint8Array {
  const log = new WireWriter();
  for (const { orders } of reports) log.raw(decodeBase64(orders)!);
  return log.bytes();
}

/** Throws on anything malformed. */
export function* readOrderLog(bytes: Uint8Array): Generator<LoggedOrder, void> {
  const reader = new WireReader(bytes);
  for (let tick = 0; !reader.eof; ) {
    tick += reader.varint();
    const kind = reader.u8();
    if (kind === BATCH) yield { tick, batch: reader.take(reader.varint()) };
    else if (kind === DOCTRINE) yield { tick, doctrine: JSON.parse(reader.str()) };
    else throw new RangeError(`Unknown order in a log, kind=${kind}`);
  }
}
