import { refuse } from '../frame/refusal';
import type { Call } from '../frame/subject';

/** Hashing takes its threads from a pool of four that also reads files for everybody. */
const HASHES_AT_ONCE = 2;
/** Of one address. The last in it waits a second or two. */
const LONGEST_LINE = 20;

/** For whom it is done, and from where it was asked. */
export type Hasher = Pick<Call, 'server' | 'address'>;

const createHall = () => ({ running: 0, lines: new Map<string, (() => void)[]>() });

/** Hashes when its turn comes. Addresses take turns, so that a flood from one of them holds up no other. */
export async function hashInTurn<Result>(
  { server, address }: Hasher,
  hash: () => Promise<Result>,
): Promise<Result> {
  const hall = server.state(createHall);
  const line = hall.lines.get(address) ?? [];
  if (line.length >= LONGEST_LINE) refuse('RATE_LIMITED', { seconds: 3 });
  if (hall.running < HASHES_AT_ONCE) hall.running++;
  else
    await new Promise<void>((takeTurn) => {
      line.push(takeTurn);
      hall.lines.set(address, line);
    });
  try {
    return await hash();
  } finally {
    callNext(hall);
  }
}

/** Whoever else waits at the same address goes behind all others. */
function callNext(hall: ReturnType<typeof createHall>): void {
  const { lines } = hall;
  const [next] = lines;
  if (!next) {
    hall.running--;
    return;
  }
  const [address, line] = next;
  const takeTurn = line.shift()!;
  lines.delete(address);
  if (line.length > 0) lines.set(address, line);
  takeTurn();
}
