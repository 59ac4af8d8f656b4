/*
 * Forms parties and brings players into them, and carries invitations to custom rooms as well.
 * Every way into a party ends in `admit`: a new leader comes straight from `createParty`, guests
 * come through `join`, which makes the checks. An invitation is kept twice, in the `invitations`
 * of the party or room, which decide whether a guest may still accept, and in the guest's
 * `questions`, from which `askAgain` repeats it. Kicks and changes of leader, mode, title or
 * wishes first pass `restingParty` or `ledParty`, which refuse while a member is in any stage
 * other than a match.
 */
import { randomUUID } from 'node:crypto';
import type { BotTierId } from '#core/bots/difficulty/tier-profiles';
import { lanesToChoose, wishesIn } from '#shared/lanes/lane-wishes';
import type { RecruitCard } from '#shared/lobby/lobby-records';
import { type GameModeDef, getGameMode } from '#shared/matchmaking/game-modes';
import { refuse } from '../frame/refusal';
import { postChat, requirePatience } from './chat';
import { handOverParty, leaveCompany, leaveParty, settleQuestions, showParty } from './company';
import { joinRoom } from './custom-rooms';
import {
  type CustomRoom,
  drawCode,
  nowOf,
  type Party,
  type Player,
  type Question,
  requireFree,
  seatsOfRoom,
  tell,
} from './lobby';
import { profileOf } from './profiles';

const INVITATION_MS = 60_000;

export function createParty(leader: Player, modeId: string): void {
  const mode = partyMode(modeId);
  // Refuses before a code is drawn and the party is listed, so that a failed request leaves no
  // empty party behind.
  requireFree(leader);
  const party: Party = {
    partyId: randomUUID(),
    code: drawCode(leader.lobby),
    mode,
    title: '',
    leader,
    members: [],
    invitations: new Map(),
    isRecruiting: false,
  };
  leader.lobby.parties.set(party.code, party);
  // The leader is admitted like a guest, since `members` starts empty. This also takes him out of
  // the company he was in.
  admit(party, leader);
}

/** Whoever is in a custom room invites others there. */
export function inviteToParty(host: Player, roleId: string): void {
  // A party must be resting, a room is taken as it is. `about` keeps `partyId`, `modeId` and
  // `maxSize`, which go into the message unchanged.
  const { members, invitations, ...about } = goalOf(host.room ?? restingParty(host));
  const guest = reach(host, roleId);
  if (guest.stage || guest.playing === 'bots' || members.includes(guest)) refuse('PLAYER_BUSY');
  if (members.length >= about.maxSize) refuse('ROOM_FULL');
  const { name, avatarHeroId } = profileOf(host);
  const from = { fromRoleId: host.roleId, fromName: name, fromAvatarHeroId: avatarHeroId };
  const expiresAt = nowOf(host) + INVITATION_MS;
  // The guest may have been booked before, which holds after this has expired.
  const { until = expiresAt } = invitations.get(roleId) ?? {};
  // Only a later end replaces the stored one. An invitation at 0 ms lasts until 60,000; another at
  // 20,000 moves this to 80,000, while a reservation stays at infinity although the message names
  // the nearer expiry.
  invitations.set(roleId, { host, until: Math.max(until, expiresAt) });
  ask(guest, { t: 'party.invited', ...from, ...about, memberCount: members.length, expiresAt });
}

/** Asks a busy player to join the next match. Unlike other invitations, this one does not expire. */
export function reservePlayer(host: Player, roleId: string, modeId?: string): void {
  const guest = reach(host, roleId);
  // In a duel's party there is no second place that could be kept.
  const company = host.room ?? (host.party?.mode.partyMax === 1 ? undefined : host.party);
  const goal = company && goalOf(company);
  // Without a company nothing is stored here, and the guest only gets the question.
  goal?.invitations.set(roleId, { host, until: Number.POSITIVE_INFINITY });
  ask(guest, {
    t: 'party.reserved',
    fromRoleId: host.roleId,
    fromName: profileOf(host).name,
    partyId: goal?.partyId ?? '',
    modeId: host.room?.mode.id ?? partyMode(modeId ?? goal?.modeId ?? 'match_5v5').id,
  });
}

/** Where invitations lead. Guests are told of a custom room as of a party. */
function goalOf(company: Party | CustomRoom) {
  const { invitations, mode } = company;
  if ('members' in company) {
    const { partyId, members } = company;
    return { partyId, modeId: mode.id, maxSize: mode.partyMax, members, invitations };
  }
  const { roomId, slots } = company;
  const members = seatsOfRoom(company).map(({ player }) => player);
  // Counts the places of both sides, so two sides of five give 10.
  const maxSize = slots.blue.length + slots.red.length;
  return { partyId: roomId, modeId: mode.id, maxSize, members, invitations };
}

/**
 * Tells a player who returns what he has been asked since then. What he hears while he is free isn't repeated any more.
 */
export function askAgain(guest: Player, since: number): void {
  for (const [hostId, { push, askedAt }] of guest.questions) {
    if (askedAt < since) continue;
    const isBlocked = guest.lobby.neighbours.isBlocked(guest.roleId, hostId);
    // Reservations have no expiry, so `push.t` is tested before `expiresAt` is read.
    const isOpen = !isBlocked && (push.t === 'party.reserved' || push.expiresAt > nowOf(guest));
    if (isOpen) tell(guest, push);
    // A question is dropped once it is closed or has been repeated to a free guest. While the
    // guest is in a stage, an open one stays, to be repeated after his next return. A `Map` allows
    // deleting entries during the loop.
    if (!isOpen || !guest.stage) guest.questions.delete(hostId);
  }
}

function ask(guest: Player, push: Question['push']): void {
  // Keyed by the host, so a new question replaces his earlier one, even if that was for another
  // party.
  guest.questions.set(push.fromRoleId, { push, askedAt: guest.lobby.server.clock.now() });
  tell(guest, push);
}

/**
 * The invitation and the questions are deleted only after joining has succeeded. A refusal, for
 * example because the party is full, throws before that and leaves them for another try. Declining
 * works even when the party no longer exists.
 */
export function answerInvitation(guest: Player, partyId: string, accepts: boolean): void {
  const { parties, rooms } = guest.lobby;
  const company = [...parties.values(), ...rooms.values()].find((one) => goalOf(one).partyId === partyId);
  if (accepts) {
    if (!company) refuse('PARTY_NOT_FOUND');
    // Whoever accepts again because the answer was lost is there already, and the invitation is gone.
    const { until = 0 } = company.invitations.get(guest.roleId) ?? {};
    // An invitation counts up to and including its `until`. A missing one counts as 0 and has thus
    // expired.
    if ((guest.party ?? guest.room) !== company && until < nowOf(guest)) refuse('INVITE_EXPIRED');
    if ('members' in company) join(company, guest);
    else joinRoom(guest, company.code);
  }
  company?.invitations.delete(guest.roleId);
  // Several hosts may have invited the guest to the same party; one answer settles them all.
  for (const [hostId, { push }] of guest.questions)
    if (push.partyId === partyId) guest.questions.delete(hostId);
}

export function joinPartyByCode(guest: Player, code: string): void {
  requirePatience(guest.lobby.server, guest.roleId);
  const party = guest.lobby.parties.get(code);
  // An unknown code gives `undefined`, which equals no region, so it meets the same refusal as a
  // party of another region.
  join(party?.leader.regionId === guest.regionId ? party : refuse('PARTY_NOT_FOUND'), guest);
}

export function kickMember(leader: Player, roleId: string): void {
  const member = followerOf(leader, roleId);
  leaveParty(member);
  tell(member, { t: 'notice', code: 'party_kicked' });
}

export function transferLeader(leader: Player, roleId: string): void {
  handOverParty(ledParty(leader), followerOf(leader, roleId));
}

export function setPartyMode(leader: Player, modeId: string, aiTier?: BotTierId): void {
  const party = ledParty(leader);
  const mode = partyMode(modeId);
  if (party.members.length > mode.partyMax) refuse('ROOM_FULL');
  // Members must confirm again after a change of the mode.
  if (mode !== party.mode) for (const member of party.members) member.ready = false;
  party.mode = mode;
  // Keeps the tier only if the mode offers it. Otherwise, or when none is sent, the earlier choice
  // is cleared.
  party.aiTier = mode.difficulties?.find((tier) => tier === aiTier);
  showParty(party);
}

export function setMemberWishes(member: Player, wishes: Partial<Pick<Player, 'lanes' | 'ready'>>): void {
  const party = restingParty(member);
  // Copies whatever keys `wishes` has onto the player, so callers must pass nothing but `lanes`
  // and `ready`. The party is looked up first, so that a refusal changes nothing.
  Object.assign(member, wishes);
  showParty(party);
}

export function setPartyTitle(leader: Player, title: string | undefined): void {
  const party = ledParty(leader);
  party.title = title ?? party.title;
  showParty(party);
}

/** Any member can invite more players, but only the leader can set the party's title. */
export function recruit(member: Player, title: string | undefined): void {
  const party = restingParty(member);
  if (party.members.length >= party.mode.partyMax) refuse('ROOM_FULL');
  const card = { ...recruitCardOf(party), ...(title && { title }) };
  postChat(member.lobby.server, member.roleId, {
    channel: 'recruit',
    text: card.title,
    recruit: card,
  });
  // Set after posting, so that a refused message doesn't mark the party as recruiting.
  party.isRecruiting = true;
  if (party.leader === member) setPartyTitle(member, title);
}

export function remindReady(leader: Player): void {
  const late = ledParty(leader).members.filter((member) => member !== leader && !member.ready);
  requirePatience(leader.lobby.server, leader.roleId);
  tell(late, { t: 'notice', code: 'party_remind_ready' });
}

export function recruitCardOf({ mode, members, title, code }: Party): RecruitCard {
  // Only first wishes count. If two members both have the jungle first, just that one lane leaves
  // the list.
  const wished = members.map(({ lanes }) => wishesIn(mode.id, lanes)[0]);
  const lanesNeeded = lanesToChoose(mode.id).filter((lane) => !wished.includes(lane));
  return { modeId: mode.id, memberCount: members.length, maxSize: mode.partyMax, title, lanesNeeded, code };
}

/** A party cannot change while it is joining a match. */
export function isResting({ members }: Party): boolean {
  return members.every(({ stage }) => !stage || stage.kind === 'match');
}

export function ledParty(leader: Player): Party {
  const party = restingParty(leader);
  return party.leader === leader ? party : refuse('NOT_PARTY_LEADER');
}

function restingParty({ party }: Player): Party {
  if (!party) refuse('PARTY_NOT_FOUND');
  return isResting(party) ? party : refuse('ALREADY_IN_QUEUE');
}

/**
 * Never finds the leader, so he can neither kick himself nor hand the party to himself.
 */
function followerOf(leader: Player, roleId: string): Player {
  return (
    ledParty(leader).members.find((member) => member !== leader && member.roleId === roleId) ??
    refuse('NOT_FOUND')
  );
}

function partyMode(modeId: string): GameModeDef {
  const mode = getGameMode(modeId);
  return mode && !mode.disabled && !mode.local && mode.ruleset !== 'custom'
    ? mode
    : refuse('MODE_UNAVAILABLE');
}

/** Invisible players are treated like players who are away. */
function reach({ lobby, roleId, regionId }: Player, otherRoleId: string): Player {
  requirePatience(lobby.server, roleId);
  if (lobby.neighbours.isBlocked(roleId, otherRoleId)) refuse('BLOCKED');
  const other = lobby.players.get(otherRoleId);
  // Unknown, offline and invisible players and those of other regions get the same code, so the
  // host can't tell which it is.
  return other?.line && !other.invisible && other.regionId === regionId ? other : refuse('PLAYER_BUSY');
}

function join(party: Party, guest: Player): void {
  // Comes before `requireFree`, so that a repeated acceptance ends quietly.
  if (guest.party === party) return;
  requireFree(guest);
  if (!isResting(party)) refuse('PLAYER_BUSY');
  if (guest.lobby.neighbours.isBlocked(guest.roleId, party.leader.roleId)) refuse('BLOCKED');
  if (party.members.length >= party.mode.partyMax) refuse('ROOM_FULL');
  admit(party, guest);
}

function admit(party: Party, player: Player): void {
  leaveCompany(player);
  // The player isn't in `members` yet, so the list holds only those who were there before him.
  settleQuestions(player, party.members);
  // A leader who is away now has as much time to come back as anybody else.
  party.leader.awaySince = nowOf(player);
  player.party = party;
  party.members.push(player);
  showParty(party);
}
