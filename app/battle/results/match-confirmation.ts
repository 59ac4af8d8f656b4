import { deflateSync } from 'fflate';
import { create } from 'zustand';
import { raiseBadges, setBalances } from '#app/account/account-model';
import { refreshAccountData } from '#app/account/account-refresh';
import { apiClient } from '#app/account/api-client';
import { isApiError } from '#app/account/api-error';
import { useBattle } from '#app/battle/battle-model';
import { confirmationNote, payNote } from '#app/battle/results/result-rewards';
import { loadEvents, useEvents } from '#app/economy/events/events-model';
import { isPageOutdated } from '#app/release/updater';
import { readStored, writeStored } from '#app/settings/stored-record';
import { encodeBase64 } from '#core/kernel/base64';
import { DEVICE_MATCH_LIMITS, type DeviceMatch, type PlayedMatch } from '#shared/account-api/device-matches';
import type { MatchDetail } from '#shared/account-api/matches';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';

/*
 * For signed-in players, the server replays a match against bots before it pays the rewards. Until then,
 * the match is stored on the device, so that nothing is lost if the page is closed or the connection fails.
 */

/**
 * "kept": the server cannot be reached. "outdated": refused, because an older page plays by other rules. The detail
 * contains the server's rewards.
 */
export type Confirmation = 'pending' | 'kept' | 'refused' | 'outdated' | MatchDetail;

/** Matches since the page was opened, by their seeds. */
export const useConfirmations = create<ReadonlyMap<number, Confirmation>>(() => new Map());

interface KeptMatch {
  accountId: string;
  match: DeviceMatch;
}

const KEPT_KEY = 'vantor_rift_unconfirmed_matches_v1';
const RETRY_MS = 30_000;
const VERDICTS = ['DATA_TAMPERING_DETECTED', 'VALIDATION_FAILED', 'PAYLOAD_TOO_LARGE'] as const;

/** In which battle a match was played, by its seed. The results screen of that battle tells the outcome. */
const launchIds = new Map<number, number | undefined>();

let isSending = false;
let retry: ReturnType<typeof setTimeout> | undefined;

/** If the account is no longer signed in, its match waits for it. */
export function confirmMatch(played: PlayedMatch, accountId: string): void {
  const match = packMatch(played);
  launchIds.set(match.setup.seed, useBattle.getState().launch?.id);
  keep({ accountId, match });
  note(match, accountId === apiClient.accountId ? 'pending' : 'kept');
  void sendKeptMatches();
}

function keep(latest: KeptMatch): void {
  const before = readKept();
  const kept = [...before, latest];
  const own = kept.filter(({ accountId }) => accountId === latest.accountId);
  if (own.length > DEVICE_MATCH_LIMITS.kept) kept.splice(kept.indexOf(own[0]!), 1);
  while (JSON.stringify(kept).length > DEVICE_MATCH_LIMITS.keptLength) kept.shift();
  writeStored(KEPT_KEY, kept);
  if (kept.length <= before.length)
    showToast(
      say(
        '待确认的对局过多，最早的一局已删除，没有奖励',
        'Too many matches to be confirmed: the oldest was dropped, without rewards',
      ),
    );
}

export function packMatch(played: PlayedMatch): DeviceMatch {
  return { ...played, orders: encodeBase64(deflateSync(played.orders)) };
}

/** Sends matches stored earlier, now and whenever somebody signs in or the network is available again. */
export function followKeptMatches(): void {
  apiClient.onSessionChange(sendKeptMatches);
  addEventListener('online', sendKeptMatches);
  void sendKeptMatches();
}

/** Sends the account's matches to the server, oldest first. If this fails, it is repeated later. */
export async function sendKeptMatches(): Promise<void> {
  if (isSending) return;
  isSending = true;
  clearTimeout(retry);
  const undecided = new Set<number>();
  for (let next = nextKept(undecided); next; next = nextKept(undecided)) {
    const failure = await send(next);
    if (failure) undecided.add(next.setup.seed);
    // The others would have to wait as well.
    if (isApiError(failure, 'RATE_LIMITED')) break;
  }
  if (undecided.size > 0) retry = setTimeout(sendKeptMatches, RETRY_MS);
  isSending = false;
}

/** Returns the error if the server has neither accepted nor refused the match. */
async function send(match: DeviceMatch): Promise<unknown> {
  try {
    const reply = await apiClient.confirmDeviceMatch(match);
    forget(match);
    note(match, reply.match);
    setBalances(reply.balances);
    void refreshAccountData();
    // The player may already be looking at his tasks, which two windows show.
    raiseBadges('social');
    if (useEvents.getState().board) void loadEvents();
    if (!isOnScreen(match)) announce(reply.match);
  } catch (error) {
    if (!isVerdict(error)) {
      note(match, 'kept');
      return error;
    }
    // Legitimate matches are also refused if the game has been updated since.
    const isOutdated = await isPageOutdated();
    forget(match);
    note(match, isOutdated ? 'outdated' : 'refused');
    if (!isOnScreen(match))
      showToast(
        isOutdated
          ? confirmationNote('outdated')!
          : say('有一局对战未能确认，没有奖励', "A match couldn't be confirmed: no rewards"),
      );
  }
  return undefined;
}

/** Players may have started the next battle before the server has decided. */
function isOnScreen({ setup }: DeviceMatch): boolean {
  const { launch } = useBattle.getState();
  return launch !== null && launch.id === launchIds.get(setup.seed);
}

/** All other errors, such as maintenance, may be temporary. */
function isVerdict(error: unknown): boolean {
  return VERDICTS.some((name) => isApiError(error, name));
}

function nextKept(undecided: ReadonlySet<number>): DeviceMatch | undefined {
  const { loggedIn, accountId } = apiClient;
  const isNext = (kept: KeptMatch) =>
    loggedIn && kept.accountId === accountId && !undecided.has(kept.match.setup.seed);
  return readKept().find(isNext)?.match;
}

function readKept(): KeptMatch[] {
  const kept = readStored(KEPT_KEY);
  return Array.isArray(kept) ? kept : [];
}

function forget({ setup }: DeviceMatch): void {
  writeStored(
    KEPT_KEY,
    readKept().filter(({ match }) => match.setup.seed !== setup.seed),
  );
}

function note({ setup }: DeviceMatch, confirmation: Confirmation): void {
  useConfirmations.setState(new Map(useConfirmations.getState()).set(setup.seed, confirmation), true);
}

function announce({ players }: MatchDetail): void {
  const pay = payNote(players.find(({ isMe }) => isMe) ?? {});
  showToast([say('对局已确认', 'Match confirmed'), pay].filter(Boolean).join(say('：', ': ')));
}
