/*
 * Builds the short replies for the world operations from the same tables and the same reward book
 * as the regional ones. describeWorldSect flattens a sect with its members, and readWorldStatus
 * adds the caller's check-ins.
 */
import type { WorldSectRecord, WorldSectStatus } from '#shared/account-api/sects';
import { economyDayKey } from '#shared/economy/economy-day';
import { openBook } from '../events/account-book';
import type { Server } from '../frame/server';
import { CHECK_IN_ACTION } from './duties';
import { type Actor, membershipOf, membersOf, type Sect } from './sect-records';

/* The same sects in a shorter form, for requests without a region. */

const CREST_COLORS = ['#38bdf8', '#f5b731', '#34d399', '#f5826b', '#c29bf7', '#bdf5df'];

/**
 * Members keep the order of membersOf, so the leader comes first. Crest ids start at 1 and colors
 * at index 0: crest 2 gets '#f5b731'.
 */
export function describeWorldSect(server: Server, sect: Sect): WorldSectRecord {
  const { sectId, nameZh, mottoZh, crestId, level, contribution, nextLevelReq } = sect;
  const members = membersOf(server, sectId).map((member) => ({
    playerId: member.roleId,
    name: member.name,
    role: member.roleLabelZh,
    level: member.level,
    contribution: member.contribution,
  }));
  return {
    sectId,
    nameZh,
    mottoZh,
    crestId,
    level,
    contribution,
    nextLevelReq,
    members,
    nameEn: nameZh,
    mottoEn: mottoZh,
    color: CREST_COLORS[crestId - 1]!,
    memberCount: members.length,
  };
}

/**
 * Check-ins are counted in the account's book, so they remain visible to a player who has left his
 * sect.
 */
export function readWorldStatus(actor: Actor): WorldSectStatus {
  const book = openBook(actor);
  const sect = membershipOf(actor.server, actor.roleId)?.sect;
  return {
    todayKey: economyDayKey(book.keeper.now),
    checkedInToday: book.count(CHECK_IN_ACTION, 'day') > 0,
    totalCheckIns: book.count(CHECK_IN_ACTION, 'ever'),
    sectId: sect?.sectId ?? null,
    mySect: sect ? describeWorldSect(actor.server, sect) : null,
  };
}
