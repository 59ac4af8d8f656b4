export const API_BASE_PATH = '/api/v1';

/**
 * Who may call: only a signed-in player; anybody; anybody, though a signed-in caller is recognised; or anybody,
 * and the reply starts a session.
 */
export type Access = 'session' | 'open' | 'optional' | 'sign-in';

/** One operation of the account server: it makes a method of the client and a route of the server. */
export interface Operation<Args extends unknown[], Request, Reply, A extends Access> {
  verb: 'GET' | 'POST';
  /** Under the base path. A part ":name" carries the request's field of that name. */
  path: string;
  access: A;
  /** Turns the method's arguments into the request: the body of a POST, the query of a GET. */
  pack: (...args: Args) => Request;
  /** Never set: it only carries the type. */
  reply?: Reply;
}

export type AnyOperation = Operation<never, object, object, Access>;
export type RequestOf<O extends AnyOperation> = ReturnType<O['pack']>;
export type ReplyOf<O extends AnyOperation> = NonNullable<O['reply']>;

/** A client's method for each operation of a table. */
export type MethodsOf<Table extends Record<string, AnyOperation>> = {
  [Name in keyof Table]: (...args: Parameters<Table[Name]['pack']>) => Promise<ReplyOf<Table[Name]>>;
};

/** A request without fields, or the reply that tells nothing but that it was done. */
export type Empty = Record<never, never>;

/** A read. The fields of its request are texts, numbers and flags. */
export const get = declare('GET');
/** A change. */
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
    }),
  });
}

/** Opens an operation to callers without a session. */
export function allow<A extends Access, Args extends unknown[], Request, Reply>(
  access: A,
  operation: Operation<Args, Request, Reply, 'session'>,
): Operation<Args, Request, Reply, A> {
  return { ...operation, access };
}
