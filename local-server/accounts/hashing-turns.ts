import { FairLine } from '../frame/fair-line';
import { refuse } from '../frame/refusal';
import type { Call } from '../frame/subject';

/** Hashing uses a pool of four threads that is also needed for reading files. */
const HASHES_AT_ONCE = 2;
/** Maximum number of waiting requests from one address; the last one waits a second or two. */
const LONGEST_LINE = 20;

/** The account or session for which the secret is hashed, and the address of the request. */
export type Hasher = Pick<Call, 'server' | 'address'>;

const createHall = () => ({ running: 0, line: new FairLine<() => void>() });

/**
 * Hashes when it is this request's turn. Addresses alternate, so that many requests from one do not delay
 * the others.
 */
export async function hashInTurn<Result>(
  { server, address }: Hasher,
  hash: () => Promise<Result>,
): Promise<Result> {
  const hall = server.state(createHall);
  if (hall.line.lengthFor(address) >= LONGEST_LINE) refuse('RATE_LIMITED', { seconds: 3 });
  if (hall.running < HASHES_AT_ONCE) hall.running++;
  else await new Promise<void>((takeTurn) => hall.line.add(address, takeTurn));
  try {
    return await hash();
  } finally {
    const takeTurn = hall.line.next();
    if (takeTurn) takeTurn();
    else hall.running--;
  }
}
