import { noteFault } from '../frame/fault-log';
import type { Server } from '../frame/server';

/** Access to a role's lobby socket for other subjects. */
export interface RoleLink {
  roleId: string;
  regionId: string;
  send(message: { t: string }): void;
}

const createLinks = () => new Map<string, RoleLink>();
const createChangedRoles = () => new Set<string>();

/**
 * Marks the role as online with this connection, which replaces earlier ones. The returned function ends
 * this.
 */
export function linkRole(server: Server, link: RoleLink): () => void {
  const links = server.state(createLinks);
  const { roleId } = link;
  // Players also come and go while the disk is full.
  const noteActivity = () => {
    try {
      server.db.run('UPDATE roles SET last_active_at = ? WHERE id = ?', server.clock.now(), roleId);
    } catch (error) {
      noteFault('lobby', error);
    }
  };
  links.set(roleId, link);
  noteActivity();
  return () => {
    if (links.get(roleId) !== link) return;
    links.delete(roleId);
    noteActivity();
  };
}

/** Whether friends are told that the player is offline. */
export function isInvisible({ db }: Server, roleId: string): boolean {
  return db.get('SELECT 1 FROM roles WHERE id = ? AND invisible', roleId) !== undefined;
}

export function setInvisible({ db }: Server, roleId: string, invisible: boolean): void {
  db.run('UPDATE roles SET invisible = ? WHERE id = ?', Number(invisible), roleId);
}

/** Sends the message after the current transaction has been committed. Returns whether the role is online. */
export function pushToRole<Message extends { t: string }>(
  server: Server,
  roleId: string,
  message: Message,
): boolean {
  const link = server.state(createLinks).get(roleId);
  if (link) server.db.afterCommit(() => link.send(message));
  return link !== undefined;
}

/** The roles with a new name, avatar or sect, of which the lobby has not told their parties and rooms yet. */
export function changedRoles(server: Server): Set<string> {
  return server.state(createChangedRoles);
}

export function onlineRoleIds(server: Server, regionId: string): string[] {
  const links = [...server.state(createLinks).values()];
  return links.filter((link) => link.regionId === regionId).map((link) => link.roleId);
}
