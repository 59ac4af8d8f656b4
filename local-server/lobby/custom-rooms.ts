import { randomUUID } from 'node:crypto';
import type { BotTierId } from '#core/bots/difficulty/tier-profiles';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { enemyTeam, type PlayTeam } from '#core/model/basics';
import type { CustomMemberFields } from '#shared/lobby/lobby-messages';
import { GAME_MODE_OPTIONS, GAME_MODES, type GameModeDef } from '#shared/matchmaking/game-modes';
import { MATCHMAKING_CONFIG } from '#shared/matchmaking/matchmaking-config';
import { askForWork } from '../frame/allowance';
import { refuse } from '../frame/refusal';
import { requirePatience } from './chat';
import { leaveCompany, leaveRoom, settleQuestions, showRoom } from './company';
import {
  type CustomRoom,
  drawCode,
  isBusy,
  isElsewhere,
  type Lobby,
  nowOf,
  type Player,
  type RoomSeat,
  requireFree,
  type Seat,
  seatsOfRoom,
  tell,
} from './lobby';
import { hasRoomFor, launchMatch, type SeatPick } from './matches';
import { ALL_HEROES, heroPoolOf, profileOf } from './profiles';
import { SIDES, seatTeams, shuffled, teamSizeOf } from './seating';

type Choices = typeof GAME_MODE_OPTIONS.custom;

interface RoomWish {
  mapMode: Choices['mapModes'][number];
  ruleset: Choices['rulesets'][number];
  aiTier?: BotTierId;
}

export function createRoom(owner: Player, { mapMode, ruleset, aiTier = 'normal' }: RoomWish): void {
  requireFree(owner);
  const { lobby } = owner;
  const map = [...GAME_MODES.values()].find((mode) => mode.mapMode === mapMode)!;
  const mode: GameModeDef = { ...map, id: 'custom', ruleset: ruleset === 'doom_bots' ? 'doom' : ruleset };
  const emptySide = () => Array.from({ length: teamSizeOf(mode) }, () => null);
  const slots = { blue: emptySide(), red: emptySide() };
  const room: CustomRoom = {
    roomId: randomUUID(),
    code: drawCode(lobby),
    mode,
    aiTier,
    owner,
    lostOwnerIds: [],
    slots,
    invitations: new Map(),
    changedAt: 0,
  };
  lobby.rooms.set(room.code, room);
  admit(room, owner);
}

export function joinRoom(guest: Player, code: string): void {
  const { server, rooms, neighbours } = guest.lobby;
  requirePatience(server, guest.roleId);
  const room = rooms.get(code);
  if (room?.owner.regionId !== guest.regionId) refuse('ROOM_NOT_FOUND');
  if (guest.room === room) return;
  requireFree(guest);
  if (neighbours.isBlocked(guest.roleId, room.owner.roleId)) refuse('BLOCKED');
  admit(room, guest);
}

/**
 * The request also names a free slot, which somebody else, or a first click, may have taken meanwhile. Whoever asks for a
 * full side waits until somebody there asks for his, or until he asks for his own again.
 */
export function moveInRoom(player: Player, side: PlayTeam): void {
  const { room, seat } = placeOf(player);
  const [own, other] = [room.slots[enemyTeam(side)], room.slots[side]];
  // Without a partner, he takes a free seat.
  const partner = other.find((one) => one?.wantsSwap) ?? null;
  const [from, to] = [own.indexOf(seat), other.indexOf(partner)];
  seat.wantsSwap = from !== -1 && to === -1;
  if (from !== -1 && to !== -1) {
    own[from] = partner;
    other[to] = seat;
    if (partner) partner.wantsSwap = false;
  }
  showRoom(room);
}

export function updateRoomSeat(player: Player, { heroId, skinId, ready }: CustomMemberFields): void {
  const { room, seat } = placeOf(player);
  if (heroId && !heroPoolOf(player, room.mode).includes(heroId)) refuse('ITEM_NOT_OWNED');
  seat.heroId = heroId ?? seat.heroId;
  seat.skinId = skinId ?? seat.skinId;
  player.ready = ready ?? player.ready;
  showRoom(room);
}

export function setLanesInRoom(player: Player, { lanes }: Pick<Player, 'lanes'>): void {
  player.lanes = lanes;
  showRoom(placeOf(player).room);
}

/**
 * The heroes were chosen in the room, so there is no draft. The room stays for the next match. Guests who have turned to
 * something else would hold up all others, so the owner can start without those who aren't ready.
 */
export function startRoom(owner: Player, { withoutLate }: { withoutLate?: boolean }): void {
  const { room } = placeOf(owner);
  const { mode, aiTier } = room;
  // Whoever is ready but has just lost his line hears of the match when he is back.
  const isLate = (player: Player) => player !== owner && (!player.ready || isElsewhere(player));
  const playing = (seats: (RoomSeat | null)[]) =>
    seats.filter((seat) => seat !== null).filter(({ player }) => !(withoutLate && isLate(player)));
  const slots = { blue: playing(room.slots.blue), red: playing(room.slots.red) };
  const players = seatsOfRoom({ slots }).map(({ player }) => player);
  if (room.owner !== owner) refuse('NOT_PARTY_LEADER');
  if (isBusy(owner)) refuse('PLAYER_BUSY');
  if (players.some(isLate)) refuse('PARTY_NOT_READY');
  if (!hasRoomFor(mode, players)) refuse('SERVICE_UNAVAILABLE');
  askForWork({ ...owner, server: owner.lobby.server }, 'matches');
  const peopleOf = (side: PlayTeam) => slots[side].map(({ player }) => player);
  const seats = seatTeams(mode, { blue: peopleOf('blue'), red: peopleOf('red') });
  const teamOf = (side: PlayTeam) => seats.filter((seat) => seat.side === side);
  const picks = SIDES.flatMap((side) => picksOfTeam(mode, slots[side], teamOf(side)));
  if (!launchMatch({ id: randomUUID(), mode, aiTier, tickets: [], seats }, picks))
    refuse('SERVICE_UNAVAILABLE');
  const everybody = seatsOfRoom(room).map(({ player }) => player);
  tell(
    everybody.filter((player) => !players.includes(player)),
    { t: 'notice', code: 'room_started' },
  );
}

export function closeIdleRooms({ rooms, server }: Lobby): void {
  for (const room of rooms.values()) {
    if (server.clock.steady() - room.changedAt < GAME_MODE_OPTIONS.custom.idleCloseSec * 1000) continue;
    const players = seatsOfRoom(room).map(({ player }) => player);
    if (players.some(({ stage }) => stage)) continue;
    // The host leaves last, so that nobody is told that he inherits a room that closes.
    for (const player of [...players.filter((guest) => guest !== room.owner), room.owner]) leaveRoom(player);
  }
}

/** A newcomer joins the side with fewer people. In the doom mode, all fight the red bosses together. */
function admit(room: CustomRoom, player: Player): void {
  const { blue, red } = room.slots;
  const isRedNext =
    room.mode.ruleset === 'doom'
      ? !blue.includes(null)
      : red.filter(Boolean).length < blue.filter(Boolean).length;
  const side = isRedNext ? red : blue;
  if (!side.includes(null)) refuse('ROOM_FULL');
  // Told before he disappears from his party, so that the others read where he is.
  tell(player.party?.members ?? [], {
    t: 'notice',
    code: 'party_left_for_room',
    params: { roleId: player.roleId },
  });
  leaveCompany(player);
  settleQuestions(
    player,
    seatsOfRoom(room).map((seat) => seat.player),
  );
  // A host who is away now has as much time to come back as anybody else.
  room.owner.awaySince = nowOf(player);
  const turn = room.lostOwnerIds.indexOf(player.roleId);
  if (turn !== -1) {
    // Nobody waits for whoever has begun a trial or a match against bots meanwhile.
    if (!isElsewhere(player)) room.owner = player;
    // Whoever stood in for him, and was cut off as well, is a guest again.
    room.lostOwnerIds.length = turn;
  }
  const pool = heroPoolOf(player, room.mode);
  const { avatarHeroId } = profileOf(player);
  player.room = room;
  side[side.indexOf(null)] = {
    player,
    heroId: pool.includes(avatarHeroId) ? avatarHeroId : (pool[0] ?? avatarHeroId),
    wantsSwap: false,
  };
  showRoom(room);
}

function placeOf(player: Player): { room: CustomRoom; seat: RoomSeat } {
  const room = player.room ?? refuse('ROOM_NOT_FOUND');
  return { room, seat: seatsOfRoom(room).find((seat) => seat.player === player)! };
}

/**
 * The heroes chosen by players, then others for the bots, who suit their lanes if possible. In the clone mode, everyone
 * plays the first one.
 */
function picksOfTeam({ ruleset }: GameModeDef, seats: RoomSeat[], team: Seat[]): SeatPick[] {
  const chosen = seats.map(({ heroId, skinId }) => ({ heroId, skinId }));
  const spare = shuffled(ALL_HEROES).filter((heroId) => !chosen.some((pick) => pick.heroId === heroId));
  const picks = team.map(({ lane }, index): SeatPick => {
    const suits = (heroId: string) =>
      MATCHMAKING_CONFIG.roleLanes[HERO_DATA_TABLE.get(heroId)!.role].includes(lane);
    return chosen[index] ?? { heroId: spare.splice(Math.max(0, spare.findIndex(suits)), 1)[0]! };
  });
  return ruleset === 'clone' ? picks.map((pick) => ({ ...pick, heroId: picks[0]!.heroId })) : picks;
}
