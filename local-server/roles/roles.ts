/*
 * Stores the roles of an account, one per region, and changes their names and looks. Operations on
 * the caller's roles start from `rolesOf` or `ownRole`, while `findRole` looks up any id. Creating
 * and renaming both pass `requireFreeName` first and write `look` together with `name`, because
 * the search for similar names depends on the two agreeing. Refusals are thrown, so whatever
 * follows a failed check does not run.
 */
import { randomInt } from 'node:crypto';
import { SERVER_REGIONS } from '#shared/account/server-regions';
import {
  type CallingCard,
  DEFAULT_ROLE_LOOKS,
  RENAME_PRICE,
  type RenameCost,
  type RoleLooks,
  type RoleRecord,
} from '#shared/account-api/roles';
import { isEarnedFrame } from '#shared/economy/earned-frames';
import { gold, item } from '#shared/economy/reward-grants';
import { refuse } from '../frame/refusal';
import { dateText, type Server } from '../frame/server';
import { isLegible, lookOf } from '../frame/shown-text';
import type { Call } from '../frame/subject';
import { amountHeld } from '../wallet/holdings';
import { applyLedger, type LedgerEntry, wasClaimed } from '../wallet/ledger';
import { giveWelcomeGift } from '../wallet/welcome-gift';
import { changedRoles } from './presence';

const RENAME_CARD = item('rename_card', 1);
/** Until the player chooses another. */
const NEW_ROLE_FRAME = 'gold';

type RoleOwner = Pick<Call, 'server' | 'accountId'>;

interface RoleRow {
  id: string;
  account_id: string;
  region_id: string;
  name: string;
  avatar_hero_id: string;
  avatar_frame: string;
  equipped_title: string;
  signature: string;
  likes_received: number;
  credit_score: number;
  mastery_summary: string | null;
  created_at: number;
  last_active_at: number | null;
}

/** Returns the caller's role in a region, or without a region the role played last. */
export function ownRole(owner: RoleOwner, regionId?: string): RoleRecord {
  const role = rolesOf(owner).find((role) => regionId === undefined || role.regionId === regionId);
  return role ?? refuse('ROLE_REQUIRED');
}

export function rolesOf({ server, accountId }: RoleOwner): RoleRecord[] {
  // SQLite sorts NULL last in descending order, so roles without any activity follow the played
  // ones, newest first. `ownRole` takes the first match and depends on this order.
  const sql = 'SELECT * FROM roles WHERE account_id = ? ORDER BY last_active_at DESC, created_at DESC';
  return server.db.all<RoleRow>(sql, accountId).map(toRecord);
}

/** Returns the caller's role with this name, otherwise the role played last. */
export function roleNamed(owner: RoleOwner, name: string): RoleRecord {
  return rolesOf(owner).find((role) => role.name === name) ?? ownRole(owner);
}

/** Returns any player's role with the account that owns it. */
export function findRole(
  { db }: Server,
  roleId: string,
): { role: RoleRecord; accountId: string } | undefined {
  const row = db.get<RoleRow>('SELECT * FROM roles WHERE id = ?', roleId);
  return row && { role: toRecord(row), accountId: row.account_id };
}

export function createRole(
  owner: RoleOwner,
  wish: { regionId: string; name: string; avatarHeroId: string },
): RoleRecord {
  const { server, accountId } = owner;
  const { regionId, name, avatarHeroId } = wish;
  if (!SERVER_REGIONS.some((region) => region.id === regionId)) refuse('REGION_INVALID');
  // The table's UNIQUE (account_id, region_id) holds the same rule; this check turns it into a
  // refusal that the client can name.
  if (rolesOf(owner).some((role) => role.regionId === regionId)) refuse('ROLE_EXISTS');
  requireFreeName(server, name);
  const { equippedTitle, signature } = DEFAULT_ROLE_LOOKS;
  server.db.run(
    `INSERT INTO roles (id, account_id, region_id, name, look, avatar_hero_id, avatar_frame, equipped_title, signature, created_at)
     VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?)`,
    ...[drawRoleId(server), accountId, regionId, name, lookOf(name)],
    ...[avatarHeroId, NEW_ROLE_FRAME, equippedTitle, signature, server.clock.now()],
  );
  giveWelcomeGift(server, accountId);
  // Read back to include what the database filled in, such as the credit score of 100.
  return ownRole(owner, regionId);
}

export function renameRole(owner: RoleOwner, { regionId, name }: { regionId: string; name: string }) {
  const { server, accountId } = owner;
  const role = ownRole(owner, regionId);
  // Comes before the payment, so a refused name costs nothing. The role's own present name counts
  // as taken too.
  requireFreeName(server, name);
  const { cost, ...payment } = renamePayment(owner, role.roleId);
  const balances = applyLedger(server, { accountId, reason: 'rename', ...payment });
  server.db.run('UPDATE roles SET name = ?, look = ? WHERE id = ?', name, lookOf(name), role.roleId);
  changedRoles(server).add(role.roleId);
  return { role: { ...role, name }, balances, cost };
}

export function dressRole(owner: RoleOwner, regionId: string, looks: Partial<RoleLooks>): RoleRecord {
  const { server, accountId } = owner;
  // Looks that are not given keep their stored value, which lets the update below write all four
  // columns each time.
  const role = { ...ownRole(owner, regionId), ...looks };
  if (looks.equippedTitle && !amountHeld(server, accountId, { type: 'title', id: looks.equippedTitle })) {
    refuse('ITEM_NOT_OWNED');
  }
  const { avatarFrame = '' } = looks;
  // Ownership is looked up just for earned frames. The default above covers a request that leaves
  // the frame alone.
  if (isEarnedFrame(avatarFrame) && !amountHeld(server, accountId, item(avatarFrame, 1)))
    refuse('ITEM_NOT_OWNED');
  server.db.run(
    'UPDATE roles SET avatar_hero_id = ?, avatar_frame = ?, equipped_title = ?, signature = ? WHERE id = ?',
    ...[role.avatarHeroId, role.avatarFrame, role.equippedTitle, role.signature, role.roleId],
  );
  changedRoles(server).add(role.roleId);
  return role;
}

export function readCallingCard({ server, accountId }: RoleOwner): CallingCard | undefined {
  const row = server.db.get<{ card: string }>(
    'SELECT card FROM calling_cards WHERE account_id = ?',
    accountId,
  );
  return row && JSON.parse(row.card);
}

/** Returns why a name is not allowed, or undefined. Names are unique across all regions. */
export function roleNameFault({ db }: Server, name: string) {
  // Counts code points, 2 to 12, so '月影_2·a' has 6. Spaces may stand inside but not at the ends,
  // and digits alone are refused because role ids look like that.
  const wellFormed = /^[\p{L}\p{N}_· -]{2,12}$/u.test(name) && name === name.trim() && !/^\d+$/.test(name);
  // Hangul fillers such as U+3164 are letters to \p{L}, so the pattern alone would let a blank
  // name through.
  if (!wellFormed || !isLegible(name)) return 'ROLE_NAME_INVALID';
  // `name` is compared with NOCASE, which folds ASCII letters; `look` finds twins from other
  // scripts, such as 'Раola' with two Cyrillic letters for 'Paola'.
  const sql = 'SELECT 1 FROM roles WHERE name = ? OR look = ?';
  return db.get(sql, name, lookOf(name)) ? 'ROLE_NAME_TAKEN' : undefined;
}

/** Adds the missing values for roles created before `look` was stored. */
export function fillInLooks({ db }: Server): void {
  db.transaction(() => {
    // Selects just the rows without a look, so running it again changes nothing.
    for (const { id, name } of db.all<RoleRow>('SELECT id, name FROM roles WHERE look IS NULL'))
      db.run('UPDATE roles SET look = ? WHERE id = ?', lookOf(name), id);
  });
}

/** Consists of digits only, because screens use this to distinguish players from the system. */
function drawRoleId(server: Server): string {
  for (;;) {
    // The upper bound is exclusive: ids run from 100000000 to 999999999, nine digits without a
    // leading zero. One that exists already is drawn again.
    const roleId = String(randomInt(1e8, 1e9));
    if (!findRole(server, roleId)) return roleId;
  }
}

function requireFreeName(server: Server, name: string): void {
  const fault = roleNameFault(server, name);
  if (fault) refuse(fault);
}

/** The first change of a role's name is free. Later ones cost a card from the bag, or gold. */
function renamePayment(
  { server, accountId }: RoleOwner,
  roleId: string,
): { cost: RenameCost } & Pick<LedgerEntry, 'once' | 'spend'> {
  // The key names the role, so each role of an account has its own free change. Passing `once` to
  // the ledger uses it up, and from then on this function asks for payment.
  const once = { key: `free-rename:${roleId}`, refusal: 'FORBIDDEN' } as const;
  if (!wasClaimed(server, accountId, once.key)) return { cost: { kind: 'free', amount: 0 }, once };
  // A card in the bag is used before gold.
  if (amountHeld(server, accountId, RENAME_CARD))
    return { cost: { kind: 'rename_card', amount: 1 }, spend: [RENAME_CARD] };
  return {
    cost: { kind: 'spirit_stone', amount: RENAME_PRICE },
    spend: [gold(RENAME_PRICE)],
  };
}

/**
 * Leaves out `account_id`, which is why `findRole` returns it separately, and turns NULL columns
 * into undefined, so that JSON replies omit them.
 */
function toRecord(row: RoleRow): RoleRecord {
  return {
    roleId: row.id,
    regionId: row.region_id,
    name: row.name,
    avatarHeroId: row.avatar_hero_id,
    avatarFrame: row.avatar_frame,
    equippedTitle: row.equipped_title,
    signature: row.signature,
    likesReceived: row.likes_received,
    creditScore: row.credit_score,
    masterySummary: row.mastery_summary === null ? undefined : JSON.parse(row.mastery_summary),
    createdAt: dateText(row.created_at),
    lastActiveAt: row.last_active_at === null ? undefined : dateText(row.last_active_at),
  };
}
