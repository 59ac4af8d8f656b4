/*
 * Keeps the build plans a player saves for a hero, and passes the use of bag items on to
 * `consumeItem`. Plans are stored as one JSON text per account and hero, so saving replaces the
 * whole set. Item ids are checked against the catalog on saving and filtered again on reading.
 */
import * as v from 'valibot';
import { ITEM_DEFS_BY_ID } from '#core/catalogs/item-catalog';
import {
  BUILD_PLAN_IDS,
  BUILD_SLOTS,
  type BuildPlan,
  type COLLECTION_OPERATIONS,
} from '#shared/account-api/collection';
import { HERO_ID, ID, list, text, wholeNumber } from '../frame/shapes';
import type { Handlers, Subject } from '../frame/subject';
import { consumeItem } from './bag';

const TABLES = `
  CREATE TABLE build_plans (
    account_id TEXT NOT NULL REFERENCES accounts, hero_id TEXT NOT NULL, plans TEXT NOT NULL,
    PRIMARY KEY (account_id, hero_id)
  );
`;

const PLAN = v.object({ name: text(32), items: list(v.picklist([...ITEM_DEFS_BY_ID.keys()]), BUILD_SLOTS) });

const handlers: Handlers<typeof COLLECTION_OPERATIONS> = {
  builds: {
    shape: v.object({ heroId: HERO_ID }),
    answer({ server, accountId }, { heroId }) {
      const sql = 'SELECT plans FROM build_plans WHERE account_id = ? AND hero_id = ?';
      // A hero without saved plans has no row, which reads as an empty list.
      const { plans = '[]' } = server.db.get<{ plans: string }>(sql, accountId, heroId) ?? {};
      // An update of the game may have removed items since.
      const builds = (JSON.parse(plans) as BuildPlan[]).map((plan) => ({
        ...plan,
        items: plan.items.filter((itemId) => ITEM_DEFS_BY_ID.has(itemId)),
      }));
      return { builds };
    },
  },
  saveBuilds: {
    shape: v.object({ heroId: HERO_ID, builds: list(PLAN, BUILD_PLAN_IDS.length) }),
    answer({ server, accountId }, { heroId, builds }) {
      // Ids come from the position in the list, which the shape keeps within `BUILD_PLAN_IDS`.
      // `v.object` drops unknown keys, so a request can't bring an id that would replace this one.
      const plans = builds.map((plan, position) => ({ id: BUILD_PLAN_IDS[position], ...plan }));
      server.db.run(
        'INSERT OR REPLACE INTO build_plans VALUES (?, ?, ?)',
        accountId,
        heroId,
        JSON.stringify(plans),
      );
    },
  },
  useInventoryItem: {
    shape: v.object({
      itemId: ID,
      count: wholeNumber(1, 9999),
      choiceHeroId: v.optional(HERO_ID),
      targetHeroId: v.optional(HERO_ID),
    }),
    answer: (call, use) => ({ message: consumeItem(call, use) }),
  },
};

export const COLLECTION = { name: 'collection', migrations: [TABLES], handlers } satisfies Subject;
