import { useAccount } from '#app/account/account-model';
import { apiClient } from '#app/account/api-client';
import { withWebLock } from '#app/account/client/device';
import { type BattleState, useBattle } from '#app/battle/battle-model';
import type { BattleSession } from '#app/battle/session/battle-session';
import { isPageOutdated, pageScript } from '#app/release/updater';
import { readStored } from '#app/settings/stored-record';
import type { OrderReport } from '#battle/host/order-log';
import { type BattleLaunchConfig, fightsBots } from '#battle/launch-config';
import { attempt } from '#client/platform/attempt';
import { DEFAULT_HERO_ID } from '#core/model/hero-definition';
import { deviceModeOf } from '#shared/lobby/match-modes';
import type { ActiveBattleMatch } from '#shared/lobby/running-matches';
import { listOf } from '#shared/text/outside-values';
import type { HighlightMoment } from '#shared/view/spectate-records';

/*
 * A match against bots ends with its page, which phones may close at any time. Therefore the player's orders are stored
 * on the device. When he returns, they lead to the same match again. Each report of the host has a record of its own,
 * because together they get long.
 */

export const UNFINISHED_MATCH_ID = 'on_this_device';

const KEY = 'vantor_rift_unfinished_match_v1';
const HIGHLIGHTS_KEY = `${KEY}_highlights`;

interface UnfinishedMatch {
  /** In another release, the same orders may lead to another match. */
  release: string | undefined;
  /** Drawn whenever the match is begun or continued. */
  visitId: number;
  launch: BattleLaunchConfig;
}

type Past = Pick<BattleLaunchConfig, 'unfinished' | 'pastHighlights'>;

/** A match that waits on this device contains the launch that continues it. */
export type LeftMatch = ActiveBattleMatch & Partial<Pick<UnfinishedMatch, 'launch' | 'visitId'>>;

/** The match against bots that this page has begun or continued last. */
let running: (Required<Past> & { launchId: number | undefined; visitId: number }) | undefined;

const playsBots = ({ launch }: BattleState) => launch !== null && fightsBots(launch);

// While a match against bots is being loaded, replayed or played here, other tabs offer none.
useBattle.subscribe((now, before) => {
  if (playsBots(now) && !playsBots(before)) void withWebLock(KEY, untilBattleEnds);
});

function untilBattleEnds(): Promise<void> {
  return new Promise((resolve) => {
    const look = (battle: BattleState): void => {
      if (playsBots(battle)) return;
      stop();
      resolve();
    };
    const stop = useBattle.subscribe(look);
    // Another tab's battle may have lasted longer.
    look(useBattle.getState());
  });
}

/**
 * Stores a report of the match's host. The first one takes the place of the match before. It comes with the welcome,
 * when the launch does not yet contain anything that the match has filled in. After a return, it contains everything
 * that was stored before.
 */
export function keepOrders(session: BattleSession, report: string): void {
  const { launch, accountId } = session;
  if (!running || launch.id !== running.launchId) {
    forgetUnfinishedMatch();
    // The profile may not be loaded yet when he returns.
    const playerName = useAccount.getState().profile.summonerName;
    const hostWishes = { ...launch.hostWishes, playerName };
    const begun = { ...launch, accountId, hostWishes, unfinished: undefined, pastHighlights: undefined };
    const visitId = storeMatch({ release: pageScript(), launch: begun });
    running = { launchId: launch.id, visitId, unfinished: [], pastHighlights: [] };
  }
  const { visitId, unfinished } = running;
  running.pastHighlights = [...session.client.chronicle.highlights];
  // If there is no space for a report, the match can be continued from the one before.
  if (isStored(visitId)) {
    store(`${KEY}_${unfinished.length}`, report);
    store(HIGHLIGHTS_KEY, JSON.stringify(running.pastHighlights));
  }
  unfinished.push(JSON.parse(report));
}

/** What a launch needs to continue this launch's match, if it has begun. */
export function pastOf({ id }: BattleLaunchConfig): Past | undefined {
  if (!running || id !== running.launchId) return undefined;
  const { unfinished, pastHighlights } = running;
  return { unfinished, pastHighlights };
}

/** Called when a battle has ended or was given up. Another tab may have stored a match of its own since. */
export function forgetOrders({ id }: BattleLaunchConfig): void {
  if (running && id === running.launchId && isStored(running.visitId)) forgetUnfinishedMatch();
}

export function forgetUnfinishedMatch(): void {
  attempt(() => {
    for (const key of Object.keys(localStorage)) if (key.startsWith(KEY)) localStorage.removeItem(key);
  });
}

/** Returns the match in which the player was interrupted, or `outdated` if it can't go on since an update. */
export async function findUnfinishedMatch(): Promise<LeftMatch | 'outdated' | null> {
  // The match may still run in another tab.
  await withWebLock(KEY, async () => {});
  const match = readMatch();
  if (!match) return null;
  const { launch, visitId } = match;
  const { accountId } = apiClient;
  // Without a login, because a train is in a tunnel, the match still pays the account that began it.
  if (launch.accountId && accountId && launch.accountId !== accountId) return null;
  const mode = deviceModeOf(launch.modeId);
  const unfinished: OrderReport[] = [];
  for (let next = readReport(0); next; next = readReport(unfinished.length)) unfinished.push(next);
  // Whoever left while a new match was loading has lost nothing.
  if (!mode || !unfinished.at(-1)?.ticks) return null;
  // The match may wait for a newer page.
  if (match.release !== pageScript())
    return (await isPageOutdated()) || !isStored(visitId) ? null : 'outdated';
  const pastHighlights = listOf(readStored(HIGHLIGHTS_KEY)) as HighlightMoment[];
  return {
    matchId: UNFINISHED_MATCH_ID,
    mapMode: mode.mapMode,
    ruleset: mode.ruleset,
    heroId: launch.localHeroId ?? DEFAULT_HERO_ID,
    wsPath: '',
    launch: { ...launch, unfinished, pastHighlights },
    visitId,
  };
}

/** Several tabs may offer the same match, but only the first to ask continues it, because it pays once. */
export function claimUnfinishedMatch({ visitId }: LeftMatch): boolean {
  const match = readMatch();
  if (!match || match.visitId !== visitId) return false;
  storeMatch(match);
  return true;
}

function readMatch(): UnfinishedMatch | undefined {
  return readStored(KEY) as UnfinishedMatch | undefined;
}

function isStored(visitId: number): boolean {
  return readMatch()?.visitId === visitId;
}

function storeMatch(match: Omit<UnfinishedMatch, 'visitId'>): number {
  const visitId = Math.random();
  store(KEY, JSON.stringify({ ...match, visitId }));
  return visitId;
}

function readReport(at: number): OrderReport | undefined {
  return readStored(`${KEY}_${at}`) as OrderReport | undefined;
}

function store(key: string, value: string): void {
  attempt(() => localStorage.setItem(key, value));
}
