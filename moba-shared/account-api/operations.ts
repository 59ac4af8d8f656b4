/*
 * Merges the operation tables of the neighbouring modules into one flat object. The spreads run
 * from top to bottom, so if two tables shared a key, the later one would silently replace the
 * earlier one. A name must therefore be unique across the tables, as with `joinSocialSect` and
 * `joinSect`. A new table takes effect here once it is both imported and spread.
 */
import { ACCOUNT_OPERATIONS } from './accounts';
import { CHAT_OPERATIONS } from './chat';
import { COLLECTION_OPERATIONS } from './collection';
import { EVENT_OPERATIONS } from './events';
import { FRIEND_OPERATIONS } from './friends';
import { INSCRIPTION_OPERATIONS } from './inscriptions';
import { LOBBY_OPERATIONS } from './lobby';
import { MAIL_OPERATIONS } from './mail';
import { BATTLE_OPERATIONS, MATCH_OPERATIONS } from './matches';
import { REWARD_OPERATIONS } from './rewards';
import { ROLE_OPERATIONS } from './roles';
import { SECT_OPERATIONS } from './sects';
import { SERVICE_OPERATIONS } from './service';
import { SETTINGS_OPERATIONS } from './settings';
import { ROSTER_OPERATIONS, STAGE_OPERATIONS } from './stages';
import { STORE_OPERATIONS } from './store';
import { SUPPORT_OPERATIONS } from './support';
import { WALLET_OPERATIONS } from './wallet';
import { WORLD_OPERATIONS } from './world';
import { COOP_OPERATIONS } from './world-coop';

/** All operations called by screens, by the name of the client's method. */
export const OPERATIONS = {
  ...ACCOUNT_OPERATIONS,
  ...CHAT_OPERATIONS,
  ...COLLECTION_OPERATIONS,
  ...COOP_OPERATIONS,
  ...EVENT_OPERATIONS,
  ...INSCRIPTION_OPERATIONS,
  ...LOBBY_OPERATIONS,
  ...REWARD_OPERATIONS,
  ...BATTLE_OPERATIONS,
  ...MATCH_OPERATIONS,
  ...ROLE_OPERATIONS,
  ...ROSTER_OPERATIONS,
  ...SECT_OPERATIONS,
  ...SERVICE_OPERATIONS,
  ...SETTINGS_OPERATIONS,
  ...STAGE_OPERATIONS,
  ...STORE_OPERATIONS,
  ...FRIEND_OPERATIONS,
  ...MAIL_OPERATIONS,
  ...SUPPORT_OPERATIONS,
  ...WALLET_OPERATIONS,
  ...WORLD_OPERATIONS,
};

/**
 * Inferred from the table, so it keeps the exact arguments and reply of each entry, which
 * `MethodsOf` needs for its signatures.
 */
export type Operations = typeof OPERATIONS;
