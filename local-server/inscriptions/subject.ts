/*
 * Answers the requests about rune pages and inscriptions from one stored record per account.
 * Shapes bound and clean the input, then the handlers read the store, apply a rule to it and write
 * the outcome back. Whatever spends or returns dust goes through `moveDust`, which writes only
 * when the rule succeeds.
 */
import * as v from 'valibot';
import { INSCRIPTION_CATALOG } from '#core/catalogs/inscription-catalog';
import { sanitizeInscriptionPage } from '#core/catalogs/inscription-page';
import {
  type InscriptionReset,
  type InscriptionResetRefusal,
  type InscriptionUpgrade,
  type InscriptionUpgradeRefusal,
  recycleInscriptionCopies,
  resetInscriptionCopies,
  upgradeInscriptionCopies,
  upgradeInscriptionsForPage,
} from '#core/content/inscriptions/inscription-inventory';
import type { INSCRIPTION_OPERATIONS } from '#shared/account-api/inscriptions';
import { type InscriptionStore, PAGE_NAME_LENGTH } from '#shared/inscriptions/inscription-store';
import { refuse } from '../frame/refusal';
import { HERO_ID, ID, list, NOTHING, text, wholeNumber } from '../frame/shapes';
import type { Call, Handlers, Subject } from '../frame/subject';
import { listPages, readStore, replacePages, writeStore } from './account-inscriptions';

/**
 * The primary key is what lets `writeStore` replace an account's row instead of adding a second
 * one.
 */
const TABLES = `
  CREATE TABLE inscriptions (account_id TEXT PRIMARY KEY REFERENCES accounts, data TEXT NOT NULL);
`;

/** Twice as many as a player can have, because saved and edited ones are sent together for recycling. */
const MOST_PAGES = 112;
const INSCRIPTION_ID = v.picklist(INSCRIPTION_CATALOG.map(({ id }) => id));
/**
 * Accepts input of any type and leaves it to the sanitizer to turn it into a page.
 */
const MATRIX = v.pipe(v.unknown(), v.transform(sanitizeInscriptionPage));
/**
 * Limits only sizes and hero ids. Whether the runes fit together and are unlocked is checked in
 * `replacePages`, as are the player's own page limit and the upper end of `activeIndex`.
 */
const PAGE = v.object({
  // Some characters count as two in the length of a text.
  name: text(2 * PAGE_NAME_LENGTH),
  tree: ID,
  keystone: ID,
  minors: list(ID, 3),
  secondaryTree: ID,
  secondaryMinors: list(ID, 2),
  shards: list(ID, 3),
  inscriptions: MATRIX,
  boundHeroIds: list(HERO_ID, HERO_ID.options.length),
});

const handlers: Handlers<typeof INSCRIPTION_OPERATIONS> = {
  runePages: { shape: NOTHING, answer: listPages },
  saveRunePages: {
    shape: v.object({ pages: list(PAGE, MOST_PAGES), activeIndex: wholeNumber() }),
    answer: replacePages,
  },
  inscriptionsState: {
    shape: NOTHING,
    answer(call) {
      const { inventory, dust } = readStore(call);
      return { inventory, dust };
    },
  },
  upgradeInscription: {
    shape: v.object({ id: INSCRIPTION_ID, mode: v.picklist(['step', 'max_one', 'max_all']) }),
    answer: (call, { id, mode }) =>
      moveDust<InscriptionUpgrade>(call, ({ inventory, dust }) =>
        upgradeInscriptionCopies(inventory, dust, id, mode),
      ),
  },
  upgradeInscriptionPage: {
    shape: v.object({ matrix: MATRIX }),
    answer: (call, { matrix }) =>
      moveDust<InscriptionUpgrade>(call, ({ inventory, dust }) =>
        upgradeInscriptionsForPage(matrix, inventory, dust),
      ),
  },
  resetInscription: {
    shape: v.object({ id: INSCRIPTION_ID, mode: v.picklist(['one', 'all']) }),
    answer: (call, { id, mode }) =>
      moveDust<InscriptionReset>(call, ({ inventory, dust }) =>
        resetInscriptionCopies(inventory, dust, id, mode),
      ),
  },
  recycleInscriptions: {
    shape: v.object({ pages: list(MATRIX, MOST_PAGES) }),
    answer: (call, { pages }) =>
      moveDust(call, ({ inventory, dust, pages: saved }) => {
        // The caller may not know pages that were saved on another device since.
        const savedMatrices = saved.flatMap(({ runePage }) => runePage.inscriptions ?? []);
        // Pages sent and pages saved both count here, so a copy used only on a saved page is still
        // known to the rule.
        return recycleInscriptionCopies(inventory, dust, [...pages, ...savedMatrices]);
      }),
  },
};

export const INSCRIPTIONS = { name: 'inscriptions', migrations: [TABLES], handlers } satisfies Subject;

/**
 * Dust only moves between the player's total and the copies, so the sum is constant and no ledger entry is
 * needed.
 */
function moveDust<Done extends InscriptionUpgrade | InscriptionReset>(
  call: Call,
  rule: (owned: InscriptionStore) => Done | InscriptionUpgradeRefusal | InscriptionResetRefusal,
): Done {
  // Reading, applying the rule and writing happen without an `await`, so they stay in the
  // handler's one transaction. A rule must therefore be synchronous.
  const store = readStore(call);
  const result = rule(store);
  if (result.ok) {
    // The pages are written back as they were read; `readStore` fits them to the changed copies
    // next time.
    writeStore(call, { ...store, inventory: result.inventory, dust: result.dust });
    return result;
  }
  if (result.reason === 'already_lv1') return refuse('ITEM_NOT_OWNED');
  if (result.reason === 'already_max') return refuse('ALREADY_OWNED');
  const currency = { zh: '铭文碎片', en: 'inscription dust' };
  // Only a lack of dust is left at this point, so `needed` exists. Nothing was written, so
  // `store.dust` is still the player's current total.
  return refuse('INSUFFICIENT_BALANCE', { currency, need: result.needed, have: store.dust });
}
