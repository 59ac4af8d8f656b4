/*
 * Moves players into, through and out of sects. A request to join ends either in admit or in a
 * waiting application, which reviewApplication deletes and, on approval, turns into a call of
 * admit. Leaving and being kicked both end in dismiss, and changes of rank go through appoint. The
 * functions share no state but the database. Since tellMembers looks up its recipients when it is
 * called, its place before or after a write decides who hears of the change.
 */
import type { MailParams } from '#shared/account-api/mail';
import type { SectApplication } from '#shared/account-api/sects';
import { SECT_ROLES, type SectRoleId } from '#shared/social/sect-roles';
import {
  allowedMemberActions,
  mayReviewApplications,
  type SectMemberAction,
  sectCapacity,
  sectRank,
} from '#shared/social/sect-rules';
import { levelOf } from '../accounts/accounts';
import { refuse } from '../frame/refusal';
import type { Server } from '../frame/server';
import { requirePatience } from '../lobby/chat';
import { sendMail } from '../mail/mail';
import { changedRoles } from '../roles/presence';
import { mailEarnedRewards } from './quests';
import {
  type Actor,
  foundedSects,
  memberIdsOf,
  membershipOf,
  membersOf,
  requireMembership,
  type Sect,
  tellMembers,
} from './sect-records';

export function requireNoSect(server: Server, roleId: string): void {
  if (membershipOf(server, roleId)) refuse('SECT_ALREADY_IN');
}

/**
 * The id of a sect that is still forming, or that belongs to another region, counts as unknown.
 */
export function findSect({ server, regionId }: Actor, sectId: string): Sect {
  return foundedSects(server, regionId).find((sect) => sect.sectId === sectId) ?? refuse('NOT_FOUND');
}

/** Whether the player can join without approval. */
export function takesAtOnce(actor: Actor, sect: Sect): boolean {
  return (
    sect.autoApprove && levelOf(actor.server, actor.accountId) >= sect.minLevel && hasRoom(actor.server, sect)
  );
}

/**
 * With autoApprove, admit checks for a free place itself. Otherwise a full sect refuses the
 * application at once, and the place is checked again on approval.
 */
export function askToJoin(actor: Actor, sect: Sect, message = ''): 'joined' | 'applied' {
  const { server, roleId } = actor;
  requireNoSect(server, roleId);
  if (levelOf(actor.server, actor.accountId) < sect.minLevel)
    refuse('LEVEL_TOO_LOW', { level: sect.minLevel });
  requirePatience(server, roleId);
  if (sect.autoApprove) {
    admit(server, sect, { roleId, role: 'disciple' });
    return 'joined';
  }
  requireRoom(server, sect);
  // Applying again to the same sect replaces the message and moves the player to the end of the
  // list, since the new row gets a new rowid.
  server.db.run('INSERT OR REPLACE INTO sect_applications VALUES (?, ?, ?)', roleId, sect.sectId, message);
  tellMembers(server, sect.sectId);
  return 'applied';
}

/** Deletes the new member's other applications and support for new sects. */
export function admit(
  server: Server,
  sect: Sect,
  { roleId, role }: { roleId: string; role: SectRoleId },
): void {
  const { db } = server;
  // Time may pass between application and approval. The player can have joined elsewhere or the
  // sect can have filled up, so both are checked here too.
  requireNoSect(server, roleId);
  requireRoom(server, sect);
  db.run('INSERT INTO sect_members (role_id, sect_id, role) VALUES (?, ?, ?)', roleId, sect.sectId, role);
  changedRoles(server).add(roleId);
  // RETURNING names the sects that lose an applicant or a supporter, so that they are told as
  // well. The Set below tells a sect once even if the player had also applied to the one he joins.
  const lapsed = ['sect_applications', 'sect_supporters'].flatMap((table) =>
    db.all<{ sect_id: string }>(`DELETE FROM ${table} WHERE role_id = ? RETURNING sect_id`, roleId),
  );
  for (const sectId of new Set([sect.sectId, ...lapsed.map((row) => row.sect_id)]))
    tellMembers(server, sectId);
  if (role === 'disciple') writeTo(server, roleId, 'welcome', { sectName: sect.nameZh });
}

/** The next member in rank becomes the new leader. The sect is deleted when its last member leaves. */
export function leaveSect(actor: Actor): void {
  const { server, roleId } = actor;
  const { sect, role } = requireMembership(actor);
  // Has to come before dismiss, after which the leaver has no row and would not be told.
  tellMembers(server, sect.sectId);
  dismiss(server, sect, roleId);
  // membersOf puts the highest rank first, then the highest contribution. If a leader leaves two
  // elders with 300 and 500, the one with 500 takes over.
  const [heir] = membersOf(server, sect.sectId);
  if (!heir) server.db.run('DELETE FROM sects WHERE id = ?', sect.sectId);
  else if (role === 'leader') appoint(server, heir.roleId, 'leader');
}

export function applicationsTo({ db }: Server, sectId: string): SectApplication[] {
  return db.all(
    `SELECT role_id AS id, name, avatar_hero_id AS avatarHeroId, level, message
     FROM sect_applications JOIN roles ON roles.id = role_id JOIN accounts ON accounts.id = account_id
     WHERE sect_id = ? ORDER BY sect_applications.rowid`,
    sectId,
  );
}

export function reviewApplication(actor: Actor, roleId: string, approve: boolean): void {
  const { server } = actor;
  const { sect } = requireMembership(actor, mayReviewApplications);
  // If two officers decide on one application, the second finds no row to delete and is refused.
  if (!server.db.run('DELETE FROM sect_applications WHERE sect_id = ? AND role_id = ?', sect.sectId, roleId))
    refuse('NOT_FOUND');
  if (approve) admit(server, sect, { roleId, role: 'disciple' });
  else tellMembers(server, sect.sectId);
}

export function manageMember(
  actor: Actor,
  { roleId, action, seenRole }: { roleId: string; action: SectMemberAction; seenRole?: string },
): void {
  const { server } = actor;
  const { sect, role } = requireMembership(actor);
  const other = membershipOf(server, roleId);
  if (other?.sect.sectId !== sect.sectId) refuse('NOT_FOUND');
  // Stops an officer who acts on an outdated view from promoting or demoting a member twice.
  if (seenRole && seenRole !== other.role) refuse('VERSION_CONFLICT');
  // The last branches rely on this check, as they look only at the present rank: a disciple going
  // up and a vice leader going down both become elder.
  if (!allowedMemberActions(role, other.role).includes(action)) refuse('SECT_PERMISSION_DENIED');
  tellMembers(server, sect.sectId);
  if (action === 'kick') {
    dismiss(server, sect, roleId);
    writeTo(server, roleId, 'kicked', { sectName: sect.nameZh });
  } else if (action === 'transfer_leader') {
    appoint(server, roleId, 'leader');
    appoint(server, actor.roleId, 'vice_leader');
  } else if (other.role !== 'elder') appoint(server, roleId, 'elder');
  else appoint(server, roleId, action === 'promote' ? 'vice_leader' : 'disciple');
}

function hasRoom(server: Server, { sectId, level }: Sect): boolean {
  return memberIdsOf(server, sectId).length < sectCapacity(level);
}

function requireRoom(server: Server, sect: Sect): void {
  if (!hasRoom(server, sect)) refuse('SECT_FULL');
}

/**
 * Reads the old rank before the update, because the comparison would otherwise find no rise. A
 * demotion sends no mail.
 */
function appoint(server: Server, roleId: string, role: SectRoleId): void {
  const { sect, role: before } = membershipOf(server, roleId)!;
  server.db.run('UPDATE sect_members SET role = ? WHERE role_id = ?', role, roleId);
  if (sectRank(role) > sectRank(before)) congratulate(server, sect, { roleId, role });
}

export function congratulate(
  server: Server,
  sect: Sect,
  { roleId, role }: { roleId: string; role: SectRoleId },
): void {
  const { zh, en } = SECT_ROLES[role];
  writeTo(server, roleId, 'promoted', { sectName: sect.nameZh, role: { zh, en } });
}

/** Others decide about a member who may be away. */
function writeTo(
  server: Server,
  roleId: string,
  news: 'welcome' | 'promoted' | 'kicked',
  params: MailParams,
): void {
  sendMail(server, roleId, { category: 'sect', topic: `sect.${news}`, params });
}

function dismiss(server: Server, sect: Sect, roleId: string): void {
  mailEarnedRewards(server, sect, roleId);
  server.db.run('DELETE FROM sect_members WHERE role_id = ?', roleId);
  changedRoles(server).add(roleId);
}
