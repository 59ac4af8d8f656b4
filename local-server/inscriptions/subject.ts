import type { INSCRIPTION_OPERATIONS } from '#shared/account-api/inscriptions';
import { NOTHING } from '../frame/shapes';
import type { Handlers, Subject } from '../frame/subject';
import { amountHeld } from '../wallet/holdings';

const FREE_RUNE_PAGES = 6;

const handlers: Handlers<typeof INSCRIPTION_OPERATIONS> = {
  runePages: {
    shape: NOTHING,
    answer: ({ server, accountId }) => ({
      pages: [],
      limit: FREE_RUNE_PAGES + amountHeld(server, accountId, { type: 'item', id: 'rune_page_slot' }),
    }),
  },
};

export const INSCRIPTIONS = { name: 'inscriptions', handlers } satisfies Subject;
