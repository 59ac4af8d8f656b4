/*
 * Gathers the subjects of the server and joins every API operation to the handler that answers it.
 * The handlers of all subjects are merged into one table, which is then looked up by operation
 * name to give `ROUTED_OPERATIONS`. The types follow the same path, so an operation that no
 * subject handles fails to compile instead of failing at a request.
 */
import { SESSION_OPERATIONS } from '#shared/account-api/accounts';
import type { Access, AnyOperation } from '#shared/account-api/operation';
import { OPERATIONS } from '#shared/account-api/operations';
import { ACCOUNTS } from './accounts/subject';
import { ADVENTURE } from './adventure/subject';
import { BATTLES } from './battles/subject';
import { CHAT } from './chat/subject';
import { COLLECTION } from './collection/subject';
import { EVENTS } from './events/subject';
import type { Handler, Subject } from './frame/subject';
import { INSCRIPTIONS } from './inscriptions/subject';
import { LOBBY } from './lobby/subject';
import { MATCHES } from './matches/subject';
import { REWARDS } from './rewards/subject';
import { ROLES } from './roles/subject';
import { SECTS } from './sects/subject';
import { SERVICE } from './service/subject';
import { SETTINGS } from './settings/subject';
import { SOCIAL } from './social/subject';
import { STORE } from './store/subject';
import { WALLET } from './wallet/subject';
import { WORLD } from './world/subject';

/**
 * `as const` keeps the type of each subject, and with it the names of its handlers.
 */
const LISTED = [
  // The order does not matter: tables can refer to others that are created later.
  ACCOUNTS,
  ADVENTURE,
  BATTLES,
  CHAT,
  COLLECTION,
  EVENTS,
  INSCRIPTIONS,
  LOBBY,
  REWARDS,
  MATCHES,
  ROLES,
  SECTS,
  SERVICE,
  SETTINGS,
  SOCIAL,
  STORE,
  WALLET,
  WORLD,
] as const;

/**
 * The same list under the wider type. The check of handlers uses `LISTED`, since the names are
 * lost here.
 */
export const SUBJECTS: readonly Subject[] = LISTED;

/**
 * Applied to a union of subjects, this gives the handler names of all of them together. A subject
 * without handlers adds nothing.
 */
type HandledBy<S> = S extends { handlers: infer Table } ? keyof Table : never;

const ALL_OPERATIONS = { ...SESSION_OPERATIONS, ...OPERATIONS };

/** If an operation has no handler, the type checker reports it here. */
const HANDLERS: Record<keyof typeof ALL_OPERATIONS, Handler<object, object, Access>> = Object.assign(
  {},
  ...SUBJECTS.map((subject) => subject.handlers),
) as Record<HandledBy<(typeof LISTED)[number]>, Handler<object, object, Access>>;

/**
 * `Object.entries` types names as plain strings, hence the cast. The names come from
 * `ALL_OPERATIONS`, which also defines the keys of `HANDLERS`.
 */
export const ROUTED_OPERATIONS = Object.entries<AnyOperation>(ALL_OPERATIONS).map(([name, operation]) => ({
  operation,
  handler: HANDLERS[name as keyof typeof HANDLERS],
}));
