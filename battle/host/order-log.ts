import type { DoctrineCommand } from '#core/model/doctrine';
import { WireReader, WireWriter } from '#shared/wire/byte-io';

/** A message from the player, and the tick after which it was received. */
export type LoggedOrder = { tick: number } & ({ batch: Uint8Array } | { doctrine: DoctrineCommand });

const BATCH = 0;
const DOCTRINE = 1;

/**
 * Everything a player sent to a match, in order. Together with the start configuration, it reproduces the
 * match.
 */
export class OrderLog {
  private readonly writer = new WireWriter(4096);
  private lastTick = 0;

  addBatch(tick: number, bytes: Uint8Array): void {
    this.begin(tick, BATCH).varint(bytes.length).raw(bytes);
  }

  addDoctrine(tick: number, command: DoctrineCommand): void {
    this.begin(tick, DOCTRINE).str(JSON.stringify(command));
  }

  bytes(): Uint8Array<ArrayBuffer> {
    return this.writer.bytes();
  }

  private begin(tick: number, kind: number): WireWriter {
    this.writer.varint(tick - this.lastTick).u8(kind);
    this.lastTick = tick;
    return this.writer;
  }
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
