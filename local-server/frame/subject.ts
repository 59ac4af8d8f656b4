import type { Hono } from 'hono';
import type { GenericSchema } from 'valibot';
import type { WebSocket } from 'ws';
import type { Access, AnyOperation, Empty, ReplyOf, RequestOf } from '#shared/account-api/operation';
import type { Language } from './refusal';
import type { Server } from './server';

/** One subject of the server with its tables, handlers and sockets. */
export interface Subject {
  name: string;
  /** SQL scripts, each executed once, in order. Never change a released one; append another. */
  migrations?: readonly string[];
  handlers?: object;
  /** By path. A socket is closed unless `admitSocket` accepts its token in time. */
  sockets?: Record<string, (server: Server, socket: WebSocket) => void>;
  /** For requests or replies that are not JSON. */
  routes?(app: Hono, server: Server): void;
  /** Runs when all tables exist, before the first request. */
  start?(server: Server): void;
}

export interface Caller {
  accountId: string;
  sessionId: string;
}

export type Call<A extends Access = 'session'> = {
  server: Server;
  language: Language;
  /** The peer's network address. */
  address: string;
} & (A extends 'session' ? Caller : Partial<Caller>);

export interface Handler<Request, Reply, A extends Access> {
  /** Checked before the handler is called. Fields that are not listed are removed. */
  shape: GenericSchema<unknown, Request>;
  /** Runs in one transaction, up to its first `await`. */
  answer(call: Call<A>, request: Request): Answer<Reply> | Promise<Answer<Reply>>;
}

// biome-ignore lint/suspicious/noConfusingVoidType: a handler with nothing to tell returns nothing
type Answer<Reply> = Empty extends Reply ? Reply | void : Reply;

export type Handlers<Table extends Record<string, AnyOperation>> = {
  [Name in keyof Table]: Handler<
    Received<RequestOf<Table[Name]>>,
    ReplyOf<Table[Name]>,
    Table[Name]['access']
  >;
};

/** Undefined fields are not sent. */
type Received<Request> = {
  [Field in keyof Request as undefined extends Request[Field] ? never : Field]: Request[Field];
} & Partial<Request>;
