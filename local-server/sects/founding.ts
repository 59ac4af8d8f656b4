/*
 * Founds sects in two ways: at once for gold, or by gathering supporters before a deadline. Both
 * go through `register`, which reserves the name; a NULL `forming_until` marks a complete sect, a
 * time marks one that is still forming. A role supports one forming sect at a time, and the
 * support that reaches the target makes `promote` admit the supporters as members.
 */
import { randomUUID } from 'node:crypto';
import type { FormingSect, SectCharter } from '#shared/account-api/sects';
import { gold } from '#shared/economy/reward-grants';
import { NEW_SECT, SECT_FORMING, SECT_FOUNDING_GOLD } from '#shared/social/sect-rules';
import { refuse } from '../frame/refusal';
import type { Server } from '../frame/server';
import { lookOf } from '../frame/shown-text';
import { applyLedger } from '../wallet/ledger';
import { admit, congratulate, requireNoSect } from './membership';
import { type Actor, type Sect, summarize, tellMembers } from './sect-records';

const HOUR_MS = 3_600_000;

export function foundSect(actor: Actor, charter: SectCharter) {
  const { server, accountId, roleId } = actor;
  // Registering first means that a taken name or an existing membership is refused before gold is
  // spent.
  const sect = register(actor, charter, null);
  const balances = applyLedger(server, {
    accountId,
    reason: 'sect:found',
    spend: [gold(SECT_FOUNDING_GOLD)],
  });
  admit(server, sect, { roleId, role: 'leader' });
  return { balances, sect: summarize(server, sect) };
}

export function startForming(actor: Actor, charter: SectCharter): void {
  const { sectId } = register(actor, charter, actor.server.clock.now() + SECT_FORMING.hours * HOUR_MS);
  // The founder becomes the first supporter. Without one, the sect would stay off the list and be
  // deleted by the next `register`.
  back(actor, sectId);
}

/** The earliest remaining supporter counts as the sect's founder. */
export function listForming({ db, clock }: Server, regionId: string): FormingSect[] {
  // A complete sect has NULL in `forming_until`, for which the comparison is not true, so it is
  // left out.
  const sql =
    'SELECT id, record, forming_until FROM sects WHERE region_id = ? AND forming_until > ? ORDER BY rowid';
  return db
    .all<{ id: string; record: string; forming_until: number }>(sql, regionId, clock.now())
    .flatMap((row) => {
      const supporters = db.all<{ roleId: string; name: string }>(
        'SELECT id AS roleId, name FROM sect_supporters JOIN roles ON id = role_id WHERE sect_id = ? ORDER BY sect_supporters.rowid',
        row.id,
      );
      if (!supporters[0]) return [];
      // Hours are rounded up: 90 minutes show as 2, and a sect that is still listed shows at least
      // 1.
      return {
        ...(JSON.parse(row.record) as Sect),
        formingId: row.id,
        founderName: supporters[0].name,
        hoursLeft: Math.ceil((row.forming_until - clock.now()) / HOUR_MS),
        supporters,
        targetCount: SECT_FORMING.supporters,
      };
    });
}

export function toggleSupport(actor: Actor, formingId: string) {
  const { server, roleId, regionId } = actor;
  requireNoSect(server, roleId);
  const forming =
    listForming(server, regionId).find((sect) => sect.formingId === formingId) ?? refuse('NOT_FOUND');
  // Read before the change, so with new support it lacks this role, hence the + 1 below: if the
  // target were 5, four others would complete the sect.
  const others = forming.supporters.map((supporter) => supporter.roleId);
  const supported = !others.includes(roleId);
  if (supported) back(actor, formingId);
  else withdraw(actor);
  const isComplete = supported && others.length + 1 >= forming.targetCount;
  // The order decides who leads: `promote` makes the first id the leader, and the new supporter
  // comes last.
  const promotedSect = isComplete ? promote(server, formingId, [...others, roleId]) : undefined;
  return { supported, promotedSect, forming: listForming(server, regionId) };
}

function register(
  { server, roleId, regionId }: Actor,
  charter: SectCharter,
  formingUntil: number | null,
): Sect {
  const { db, clock } = server;
  requireNoSect(server, roleId);
  // The names of expired and cancelled sects become available again.
  db.run(
    'DELETE FROM sects WHERE forming_until <= ? OR (forming_until IS NOT NULL AND id NOT IN (SELECT sect_id FROM sect_supporters))',
    clock.now(),
  );
  const names = db.all<{ name: string }>('SELECT name FROM sects WHERE region_id = ?', regionId);
  // Compares looks rather than spelling, within the region and including forming sects, so '青云ー派'
  // is refused beside '青云一派'.
  if (names.some(({ name }) => lookOf(name) === lookOf(charter.nameZh))) refuse('SECT_EXISTS');
  const sect: Sect = { ...charter, ...NEW_SECT, sectId: randomUUID(), announcement: '' };
  const sql = 'INSERT OR IGNORE INTO sects VALUES (?, ?, ?, ?, ?)';
  // IGNORE skips a row that breaks a unique constraint instead of throwing, and the insert that
  // did not happen is then refused here.
  if (!db.run(sql, sect.sectId, regionId, sect.nameZh, formingUntil, JSON.stringify(sect)))
    refuse('SECT_EXISTS');
  return sect;
}

/** Replaces support for any other sect. */
function back(actor: Actor, sectId: string): void {
  const { server, roleId } = actor;
  // Has to come before the insert, since it removes whatever support the role has.
  withdraw(actor);
  server.db.run('INSERT INTO sect_supporters VALUES (?, ?)', roleId, sectId);
  tellMembers(server, sectId);
}

function withdraw({ server, roleId }: Actor): void {
  const sql = 'DELETE FROM sect_supporters WHERE role_id = ? RETURNING sect_id';
  const left = server.db.get<{ sect_id: string }>(sql, roleId);
  if (left) tellMembers(server, left.sect_id);
}

function promote(server: Server, sectId: string, roleIds: readonly string[]) {
  // Clearing the deadline also keeps the sect out of reach of the clean-up in `register`.
  const sql = 'UPDATE sects SET forming_until = NULL WHERE id = ? RETURNING record';
  const sect: Sect = JSON.parse(server.db.get<{ record: string }>(sql, sectId)!.record);
  for (const roleId of roleIds)
    admit(server, sect, { roleId, role: roleId === roleIds[0] ? 'leader' : 'disciple' });
  congratulate(server, sect, { roleId: roleIds[0]!, role: 'leader' });
  return summarize(server, sect);
}
