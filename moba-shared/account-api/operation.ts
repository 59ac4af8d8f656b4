export const API_BASE_PATH = '/api/v1';

/**
 * Who may call the operation: only signed-in players; everyone; everyone, but signed-in callers are
 * recognised; or everyone, and the reply starts a session.
 */
export type Access = 'session' | 'open' | 'optional' | 'sign-in';

/**
 * One operation of the account server. It defines both a method of the client and a route of the server.
 */
export interface Operation<Args extends unknown[], Request, Reply, A extends Access> {
  verb: 'GET' | 'POST';
  /** Relative to the base path. A part like ":name" is replaced by that field of the request. */
  path: string;
  access: A;
  /** The longest body that the method sends, in kilobytes. */
  maxKilobytes: number;
  /** If the reply is lost, the method repeats the request, and the server returns the first reply again. */
  isSettledOnce?: boolean;
  /** On a new day, the server takes a repeated request for a new one. */
  isDaily?: boolean;
  /** Although it changes something, the server may receive it twice, so it is also asked for again if it is late. */
  isRepeatable?: boolean;
  /** Converts the method's arguments into the request: the body of a POST, the query of a GET. */
  pack: (...args: Args) => Request;
  /** Never set; only carries the type of the reply. */
  reply?: Reply;
}

const MAX_KILOBYTES = 32;
/** Everybody can send these, so reading them must not take long. */
const MAX_KILOBYTES_OF_STRANGERS = 4;

export type AnyOperation = Operation<never, object, object, Access>;
export type RequestOf<O extends AnyOperation> = ReturnType<O['pack']>;
export type ReplyOf<O extends AnyOperation> = NonNullable<O['reply']>;

/** The client's methods for a table of operations. */
export type MethodsOf<Table extends Record<string, AnyOperation>> = {
  [Name in keyof Table]: (...args: Parameters<Table[Name]['pack']>) => Promise<ReplyOf<Table[Name]>>;
};

/** A request without fields, or a reply that only confirms success. */
export type Empty = Record<never, never>;

/** For requests that name nothing but the region. */
export const inRegion = (regionId: string) => ({ regionId });

/** An operation that reads. All fields of its request are strings, numbers or booleans. */
export const get = declare('GET');
/** An operation that changes something. */
export const post = declare('POST');

function declare(verb: 'GET' | 'POST') {
  return <Args extends unknown[] = [], Request extends object = Empty>(
    path: string,
    pack: (...args: Args) => Request = () => ({}) as Request,
  ) => ({
    answers: <Reply extends object = Empty>(): Operation<Args, Request, Reply, 'session'> => ({
      verb,
      path,
      pack,
      access: 'session',
      maxKilobytes: MAX_KILOBYTES,
    }),
  });
}

/** For saved worlds, recordings and other long requests. */
export function bulky<Args extends unknown[], Request, Reply, A extends Access>(
  maxKilobytes: number,
  operation: Operation<Args, Request, Reply, A>,
): Operation<Args, Request, Reply, A> {
  return { ...operation, maxKilobytes };
}

/**
 * For everything that is bought, claimed or reported, for new passwords, for keys that are shown once, and for codes
 * that work once. If a reply is lost, a second request must neither pay again, replace what was given nor be refused
 * because the first one has succeeded.
 */
export function settledOnce<Args extends unknown[], Request, Reply extends object>(
  operation: Operation<Args, Request, Reply, 'session'>,
): Operation<Args, Request, Reply, 'session'> {
  return { ...operation, isSettledOnce: true };
}

/** For what is paid anew each day. Yesterday's reply would report a success, but nothing would have been paid today. */
export function settledDaily<Args extends unknown[], Request, Reply extends object>(
  operation: Operation<Args, Request, Reply, 'session'>,
): Operation<Args, Request, Reply, 'session'> {
  return { ...settledOnce(operation), isDaily: true };
}

/**
 * For changes that may reach the server twice: what is already stored is stored again, a second role is refused, a
 * second new guest is never used, and the same save, run or sweep is recognised by its content or key. If the player
 * may change his mind, it is also settled once, so that a request that arrives late can't undo the next change.
 */
export function repeatable<Args extends unknown[], Request, Reply, A extends Access>(
  operation: Operation<Args, Request, Reply, A>,
): Operation<Args, Request, Reply, A> {
  return { ...operation, isRepeatable: true };
}

/** Allows callers without a session. */
export function allow<A extends Access, Args extends unknown[], Request, Reply>(
  access: A,
  operation: Operation<Args, Request, Reply, 'session'>,
): Operation<Args, Request, Reply, A> {
  return { ...operation, access, maxKilobytes: MAX_KILOBYTES_OF_STRANGERS };
}
