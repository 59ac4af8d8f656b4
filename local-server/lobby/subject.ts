/*
 * Connects the lobby to the server: it answers three operations, hands sockets on LOBBY_WS_PATH to
 * acceptLobbySocket and drives the lobby with a timer. The answers about queues and parties are
 * computed from the lobby that lobbyOf returns for the server, which is the same state the chores
 * work on. Once start has been called, the chores run every TICK_MS until the server closes.
 */
import * as v from 'valibot';
import type { LOBBY_OPERATIONS } from '#shared/account-api/lobby';
import { LOBBY_WS_PATH } from '#shared/lobby/lobby-messages';
import { GAME_MODES, isOpenAt } from '#shared/matchmaking/game-modes';
import { levelOf } from '../accounts/accounts';
import { changesElsewhere } from '../accounts/changes';
import { noteFault } from '../frame/fault-log';
import type { Server } from '../frame/server';
import { ID, NOTHING } from '../frame/shapes';
import type { Handlers, Subject } from '../frame/subject';
import { onlineRoleIds } from '../roles/presence';
import { takeAttendance } from './attendance';
import { closeIdleRooms } from './custom-rooms';
import { stepDraft } from './hosted-draft';
import { type Lobby, lobbyOf, stagesOf } from './lobby';
import { acceptLobbySocket } from './lobby-socket';
import { makeMatches } from './matchmaker';
import { isResting, recruitCardOf } from './parties';
import { profileOf } from './profiles';
import { botWaitSec, mayRankTogether } from './queue';
import { expireProposals } from './ready-check';
import { regroupVoice } from './voice-relay';

const TICK_MS = 250;

/**
 * Run in this order on each tick. regroupVoice comes last, so that voice rooms follow the parties
 * and stages as the other chores have left them.
 */
const CHORES: readonly ((lobby: Lobby) => void)[] = [
  expireProposals,
  makeMatches,
  (lobby) => stagesOf(lobby, 'draft').forEach(stepDraft),
  closeIdleRooms,
  takeAttendance,
  regroupVoice,
];

const handlers: Handlers<typeof LOBBY_OPERATIONS> = {
  modes: {
    shape: NOTHING,
    answer({ server, accountId }) {
      // Without an account there is no level. Infinity then stands in for it below, so no mode is
      // marked as LEVEL_TOO_LOW. A player of level 3 is marked for a mode with minLevel 5.
      const playerLevel = accountId ? levelOf(server, accountId) : undefined;
      const modes = [...GAME_MODES.values()].map((mode) => ({
        id: mode.id,
        minLevel: mode.minLevel,
        open: isOpenAt(mode, server.clock.now()),
        disabled: mode.disabled,
        ineligibleReason: (playerLevel ?? Infinity) < mode.minLevel ? 'LEVEL_TOO_LOW' : undefined,
      }));
      return { modes, playerLevel };
    },
  },
  matchmakingStats: {
    shape: v.object({ regionId: ID }),
    answer({ server, accountId, sessionId }, { regionId }) {
      const online = onlineRoleIds(server, regionId).length;
      const queuesByMode: Record<string, number> = {};
      for (const { party } of stagesOf(lobbyOf(server), 'queue')) {
        const { leader, mode, members } = party;
        // Counts players, not parties: a party of three adds 3.
        if (leader.regionId === regionId)
          queuesByMode[mode.id] = (queuesByMode[mode.id] ?? 0) + members.length;
      }
      // The one more is the player who would join: with 4 in the queue, the wait is computed for
      // 5. Modes that nobody queues for still get an entry, computed for 1.
      const estimatedWaitByMode = Object.fromEntries(
        [...GAME_MODES].map(([id, mode]) => [id, botWaitSec(mode, (queuesByMode[id] ?? 0) + 1)]),
      );
      const changes = accountId && sessionId ? changesElsewhere(server, { accountId, sessionId }) : undefined;
      return { onlinePlayers: online, realOnlinePlayers: online, queuesByMode, estimatedWaitByMode, changes };
    },
  },
  recommendedParties: {
    shape: v.object({ regionId: ID, modeId: ID }),
    answer({ server, accountId }, { regionId, modeId }) {
      const { parties, players } = lobbyOf(server);
      // The caller's own player in this region. If there is none, the list is empty and the ranked
      // check below judges the party's members alone.
      const guest = [...players.values()].filter(
        (player) => player.accountId === accountId && player.regionId === regionId,
      );
      return {
        // The code is only visible to others if the party is looking for members.
        parties: [...parties.values()]
          .filter(
            ({ isRecruiting, leader, mode }) =>
              isRecruiting && leader.line && leader.regionId === regionId && mode.id === modeId,
          )
          .filter((party) => isResting(party) && party.members.length < party.mode.partyMax)
          .filter(({ mode, members }) => mode.queue !== 'ranked' || mayRankTogether([...members, ...guest]))
          .map((party) => {
            const { name, avatarHeroId, rank } = profileOf(party.leader);
            return { ...recruitCardOf(party), partyId: party.partyId, leader: { name, avatarHeroId, rank } };
          }),
      };
    },
  },
};

export const LOBBY = {
  name: 'lobby',
  handlers,
  sockets: { [LOBBY_WS_PATH]: acceptLobbySocket },
  start(server: Server) {
    // The timer must end with the server, or the chores would go on working on a closed one.
    const timer = setInterval(() => doChores(lobbyOf(server)), TICK_MS);
    server.onClose(() => clearInterval(timer));
  },
} satisfies Subject;

function doChores(lobby: Lobby): void {
  for (const chore of CHORES) {
    // Caught separately for each chore, so that a failing one doesn't keep the later ones from
    // running. Uncaught, the error would reach the handler in main.ts, which stops the whole
    // server.
    try {
      chore(lobby);
    } catch (error) {
      noteFault('lobby', error);
    }
  }
}
