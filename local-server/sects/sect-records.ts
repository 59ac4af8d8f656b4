/*
 * Stores sects and answers who belongs to them. A sect's charter, settings and growth are one JSON
 * text in the record column, while ranks and contributions are columns of sect_members. Readers
 * parse the record anew, so a change to a Sect object lasts only once saveSect has written it. The
 * primary keys allow a role one membership and one supported sect, but applications to several
 * sects. Deleting a sect takes its members, applications and supporters along through the
 * cascades.
 */
import type { OwnSect, SectCharter, SectMember, SectSettings, SectSummary } from '#shared/account-api/sects';
import { economyWeek } from '#shared/economy/economy-day';
import { SECT_ROLES, type SectRoleId } from '#shared/social/sect-roles';
import { type SectGrowth, sectCapacity, sectRank } from '#shared/social/sect-rules';
import { refuse } from '../frame/refusal';
import type { Server } from '../frame/server';
import type { Call } from '../frame/subject';
import { presenceOf } from '../lobby/attendance';
import { pushToRole } from '../roles/presence';
import { ownRole } from '../roles/roles';

/** Sects with a `forming_until` have not been founded yet. They have supporters instead of members. */
export const SECT_TABLES = `
  CREATE TABLE sects (
    id TEXT PRIMARY KEY, region_id TEXT NOT NULL, name TEXT NOT NULL COLLATE NOCASE, forming_until INTEGER,
    record TEXT NOT NULL,
    UNIQUE (region_id, name)
  );
  CREATE TABLE sect_members (
    role_id TEXT PRIMARY KEY REFERENCES roles, sect_id TEXT NOT NULL REFERENCES sects ON DELETE CASCADE,
    role TEXT NOT NULL, contribution INTEGER NOT NULL DEFAULT 0,
    week INTEGER NOT NULL DEFAULT 0, weekly INTEGER NOT NULL DEFAULT 0
  );
  CREATE INDEX sect_members_of_sect ON sect_members (sect_id);
  CREATE TABLE sect_applications (
    role_id TEXT NOT NULL REFERENCES roles, sect_id TEXT NOT NULL REFERENCES sects ON DELETE CASCADE,
    message TEXT NOT NULL,
    PRIMARY KEY (sect_id, role_id)
  );
  CREATE TABLE sect_supporters (
    role_id TEXT PRIMARY KEY REFERENCES roles, sect_id TEXT NOT NULL REFERENCES sects ON DELETE CASCADE
  );
`;

/**
 * The parsed form of the record column. Members are not part of it and have to be queried.
 */
export interface Sect extends SectCharter, SectSettings, SectGrowth {
  sectId: string;
}

/** The caller's role in one region. */
export interface Actor extends Pick<Call, 'server' | 'accountId'> {
  roleId: string;
  regionId: string;
}

export interface Membership {
  sect: Sect;
  role: SectRoleId;
}

/**
 * The region is the one ownRole returns, not the wished one, so that role and region belong
 * together even when no wish is given.
 */
export function actorOf(call: Pick<Call, 'server' | 'accountId'>, wishedRegionId?: string): Actor {
  const { roleId, regionId } = ownRole(call, wishedRegionId);
  return { server: call.server, accountId: call.accountId, roleId, regionId };
}

/**
 * A null region makes IFNULL compare region_id with itself, which is true for each row and so
 * gives the sects of all regions.
 */
export function foundedSects({ db }: Server, regionId: string | null): Sect[] {
  const sql =
    'SELECT record FROM sects WHERE region_id = IFNULL(?, region_id) AND forming_until IS NULL ORDER BY rowid';
  return db.all<{ record: string }>(sql, regionId).map(({ record }) => JSON.parse(record));
}

/**
 * Needs no test of forming_until, because a forming sect has rows in sect_supporters and not in
 * sect_members.
 */
export function membershipOf({ db }: Server, roleId: string): Membership | undefined {
  const sql = 'SELECT record, role FROM sect_members JOIN sects ON id = sect_id WHERE role_id = ?';
  const row = db.get<{ record: string; role: SectRoleId }>(sql, roleId);
  return row && { sect: JSON.parse(row.record), role: row.role };
}

/** Returns the caller's sect if the caller's rank is high enough, otherwise refuses. */
export function requireMembership(
  { server, roleId }: Actor,
  mayAct = (_role: SectRoleId) => true,
): Membership {
  const membership = membershipOf(server, roleId) ?? refuse('SECT_NOT_IN');
  return mayAct(membership.role) ? membership : refuse('SECT_PERMISSION_DENIED');
}

/**
 * Writes the record alone. The name column, which keeps names unique in a region, stays as it is,
 * so a new nameZh in the record would not be reserved.
 */
export function saveSect(server: Server, sect: Sect): void {
  server.db.run('UPDATE sects SET record = ? WHERE id = ?', JSON.stringify(sect), sect.sectId);
  tellMembers(server, sect.sectId);
}

export function memberIdsOf({ db }: Server, sectId: string): string[] {
  return db
    .all<{ id: string }>('SELECT role_id AS id FROM sect_members WHERE sect_id = ?', sectId)
    .map(({ id }) => id);
}

/** Informs the members, or the supporters of a new sect, after the transaction has been committed. */
export function tellMembers(server: Server, sectId: string): void {
  // The recipients are read now, even though the message goes out later. Call this after adding a
  // member but before removing one, so that both are told.
  const supporters = server.db.all<{ id: string }>(
    'SELECT role_id AS id FROM sect_supporters WHERE sect_id = ?',
    sectId,
  );
  for (const roleId of [...memberIdsOf(server, sectId), ...supporters.map(({ id }) => id)])
    pushToRole(server, roleId, { t: 'sect.changed', sectId });
}

/** Sorted by rank, then by contribution. */
export function membersOf(server: Server, sectId: string): SectMember[] {
  // The weekly figure counts only if it was written in the current week: a row with weekly 300
  // from last week shows 0. The sort by rank is stable and keeps the order of the query among
  // equals, so an elder with 50 stands before disciples with 900 and 200, in that order.
  return server.db
    .all<Omit<SectMember, 'roleLabelZh' | 'status'>>(
      `SELECT role_id AS roleId, name, role, avatar_hero_id AS avatarHeroId, level, contribution,
         IIF(week = ?, weekly, 0) AS weeklyContribution
       FROM sect_members JOIN roles ON roles.id = role_id JOIN accounts ON accounts.id = account_id
       WHERE sect_id = ? ORDER BY contribution DESC, sect_members.rowid`,
      ...[economyWeek(server.clock.now()), sectId],
    )
    .map((member) => ({
      ...member,
      roleLabelZh: SECT_ROLES[member.role].zh,
      status: presenceOf(server, member.roleId),
    }))
    .sort((a, b) => sectRank(b.role) - sectRank(a.role));
}

/**
 * Takes the first member as leader, which holds because membersOf sorts by rank. A sect without
 * members gets an empty leader name.
 */
export function describeOwnSect(server: Server, sect: Sect): OwnSect {
  const members = membersOf(server, sect.sectId);
  return {
    ...sect,
    members,
    leaderName: members[0]?.name ?? '',
    memberCount: members.length,
    maxMembers: sectCapacity(sect.level),
    weeklyActivity: members.reduce((sum, member) => sum + member.weeklyContribution, 0),
  };
}

/** The data visible to players outside the sect. */
export function summarize(server: Server, sect: Sect): SectSummary {
  // Leaves out by name, so a field added to OwnSect is visible to outsiders until it is listed
  // here.
  const { members: _, announcement: __, ...summary } = describeOwnSect(server, sect);
  return summary;
}
