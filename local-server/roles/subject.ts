/*
 * Declares the role operations: the tables they need, the shape that each request must have and
 * the function that answers it. A request is checked against its shape before `answer` runs, and
 * the rules on names and ownership are left to the functions in `roles`. `ROLES` bundles all this
 * with `fillInLooks` as the step at start.
 */
import * as v from 'valibot';
import type { ROLE_OPERATIONS } from '#shared/account-api/roles';
import { HERO_ID, ID, list, NOTHING, text } from '../frame/shapes';
import { shownText } from '../frame/shown-text';
import type { Handlers, Subject } from '../frame/subject';
import { createRole, dressRole, fillInLooks, ownRole, readCallingCard, renameRole, rolesOf } from './roles';

const TABLES = `
  CREATE TABLE roles (
    id TEXT PRIMARY KEY,
    account_id TEXT NOT NULL REFERENCES accounts,
    region_id TEXT NOT NULL,
    name TEXT NOT NULL UNIQUE COLLATE NOCASE,
    avatar_hero_id TEXT NOT NULL,
    avatar_frame TEXT NOT NULL,
    equipped_title TEXT NOT NULL,
    signature TEXT NOT NULL,
    likes_received INTEGER NOT NULL DEFAULT 0,
    credit_score INTEGER NOT NULL DEFAULT 100,
    mastery_summary TEXT,
    created_at INTEGER NOT NULL,
    last_active_at INTEGER,
    UNIQUE (account_id, region_id)
  );
  CREATE TABLE calling_cards (account_id TEXT PRIMARY KEY REFERENCES accounts, card TEXT NOT NULL);
`;

/**
 * The column may be NULL, since roles that exist before this migration have no value until
 * `fillInLooks` computes one. The index is not unique, so it is `roleNameFault` that refuses equal
 * looks.
 */
const LOOKS = `
  ALTER TABLE roles ADD COLUMN look TEXT;
  CREATE INDEX roles_by_look ON roles (look);
`;

const INVISIBLE_ROLES = 'ALTER TABLE roles ADD COLUMN invisible INTEGER NOT NULL DEFAULT 0;';

/**
 * Role names get this loose limit because `roleNameFault` applies the stricter one of 12
 * characters.
 */
const WORD = text(64);
const SHOWN_WORD = shownText(64);

const handlers: Handlers<typeof ROLE_OPERATIONS> = {
  roles: { shape: NOTHING, answer: (call) => ({ roles: rolesOf(call) }) },
  createRole: {
    shape: v.object({ regionId: ID, name: WORD, avatarHeroId: HERO_ID }),
    answer: (call, wish) => ({ role: createRole(call, wish) }),
  },
  roleMe: {
    shape: v.object({ regionId: v.optional(ID) }),
    answer: (call, { regionId }) => ({ role: ownRole(call, regionId) }),
  },
  renameRole: { shape: v.object({ regionId: ID, name: WORD }), answer: renameRole },
  updateProfile: {
    shape: v.object({
      regionId: ID,
      avatarHeroId: v.optional(HERO_ID),
      avatarFrame: v.optional(ID),
      equippedTitle: v.optional(WORD),
      signature: v.optional(shownText(120)),
    }),
    // Splitting off the region leaves just the looks that were sent; `dressRole` keeps the stored
    // value for absent keys.
    answer: (call, { regionId, ...looks }) => ({ role: dressRole(call, regionId, looks) }),
  },
  getLoadout: {
    shape: NOTHING,
    answer: (call) => ({ loadout: { callingCard: readCallingCard(call) } }),
  },
  updateLoadout: {
    shape: v.object({
      callingCard: v.object({
        showcaseHeroId: v.optional(HERO_ID),
        playTime: SHOWN_WORD,
        tags: list(SHOWN_WORD, 16),
        lanes: list(SHOWN_WORD, 5),
      }),
    }),
    answer({ server, accountId }, { callingCard }) {
      // Replaces the whole card: without a `showcaseHeroId` in the request, an earlier one is
      // gone.
      server.db.run(
        'INSERT OR REPLACE INTO calling_cards VALUES (?, ?)',
        accountId,
        JSON.stringify(callingCard),
      );
    },
  },
};

/**
 * The order of the migrations counts, since the later two alter the table that the first creates.
 */
export const ROLES = {
  name: 'roles',
  migrations: [TABLES, LOOKS, INVISIBLE_ROLES],
  handlers,
  start: fillInLooks,
} satisfies Subject;
