/*
 * Builds launches in which nobody plays: live matches from the server, exhibitions between bots
 * and replays. Each starts from the defaults of watching and then lays its own fields over them,
 * so the order of the spreads decides which value wins. Only a live match needs a token and
 * therefore a wait, after which it has to check that the viewer is still on the same screen.
 * Nothing here writes to the player's selections.
 */
import { apiClient } from '#app/account/api-client';
import { battleSocketUrl, battleToken } from '#app/battle/launch/battle-socket';
import { launchBattle } from '#app/battle/launch/launch-battle';
import { runePageFor } from '#app/collection/inscriptions/inscription-model';
import { useSelections } from '#app/shell/selections-model';
import { closePanel, useShell } from '#app/shell/shell-model';
import type { TeamNames } from '#app/shell/team-names';
import type { BattleLaunchConfig, LaunchSeat, ShowcaseRosterEntry } from '#battle/launch-config';
import { getUiHero } from '#catalog/heroes/hero-catalog';
import { modeIdFromMatchInfo } from '#shared/lobby/match-modes';
import type { LiveMatch } from '#shared/lobby/running-matches';
import type { HeroScore, SpectateStart } from '#shared/transport/battle-transport';
import type { HighlightMoment } from '#shared/view/spectate-records';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';

/* Functions that start a battle for a spectator. */

export type FirstView = Pick<BattleLaunchConfig, 'initialFogView' | 'initialDirectorStyle'>;

export async function spectateLiveMatch(
  match: LiveMatch,
  { startMode, ...firstView }: FirstView & { startMode: SpectateStart },
): Promise<void> {
  closePanel();
  // Remembered before the wait, to be compared with the screen after it.
  const { screen } = useShell.getState();
  const wsToken = await battleToken();
  // Whoever has gone elsewhere meanwhile may be in a match, which this one would end.
  if (useShell.getState().screen !== screen) return;
  // Comes after the check of the screen, so the message reaches only someone who is still waiting
  // for the match.
  if (!wsToken) {
    showToast(say('登录会话已失效，请重新登录', 'Session expired, please sign in again'));
    return;
  }
  const { matchId, roster, blueTeamName, redTeamName, showcaseTierKey, showcaseTitle, showcaseBadge } = match;
  launchBattle({
    ...watching(roster?.[0]?.heroId),
    ...firstView,
    kind: 'online',
    modeId: modeIdFromMatchInfo(match.mapMode, match.ruleset),
    aiTier: 'hard',
    spectateStart: startMode,
    blueTeamName,
    redTeamName,
    showcaseTierKey,
    showcaseTitle,
    showcaseBadge,
    showcaseAvgMmr: match.avgMmr ?? null,
    showcaseRoster: roster?.map(rosterEntryOf),
    wsUrl: battleSocketUrl(),
    wsToken,
    matchId,
  });
}

/** If no server knows the match, one between bots is shown instead. */
export async function spectateRoom(match: LiveMatch, startMode: SpectateStart = 'live'): Promise<void> {
  // An id such as 'demo_1' or 'local_1' leads to the bots even when the player is signed in.
  if (/^(demo|local)/.test(match.matchId) || !apiClient.loggedIn) {
    closePanel();
    launchBattle({ ...watching(), kind: 'local', modeId: 'classic_5v5', aiTier: 'hard' });
  } else await spectateLiveMatch(match, { startMode });
}

/** A match between bots for a spectator. */
export interface Exhibition extends FirstView, Partial<TeamNames> {
  modeId: string;
  aiTier: string;
  matchId?: string;
  /**
   * The first hero becomes localHeroId and the others become allies. If the list is empty, the
   * hero selected by the player is used.
   */
  blueHeroes: string[];
  redHeroes: string[];
  blueSeats?: LaunchSeat[];
  redSeats?: LaunchSeat[];
  tierKey?: string;
  tierTitle?: string;
  tierBadge?: string;
  avgMmr?: number;
}

export function launchExhibition(exhibition: Exhibition): void {
  // The tier fields and avgMmr are taken out because the launch knows them by other names. What
  // remains in sameNamed, including the seats, is passed on unchanged.
  const { blueHeroes, redHeroes, tierKey, tierTitle, tierBadge, avgMmr, ...sameNamed } = exhibition;
  // Read separately so that they also stay in sameNamed. A roster is built only if both sides have
  // seats.
  const { blueSeats, redSeats } = exhibition;
  launchBattle({
    ...watching(blueHeroes[0]),
    ...sameNamed,
    kind: 'local',
    allyHeroes: blueHeroes.slice(1),
    enemyHeroes: redHeroes,
    showcaseTierKey: tierKey,
    showcaseTitle: tierTitle,
    showcaseBadge: tierBadge,
    showcaseAvgMmr: avgMmr ?? null,
    showcaseRoster: blueSeats && redSeats && [...blueSeats, ...redSeats].map(rosterEntryOf),
  });
}

/** Plays a replay stored on this device or in the cloud. */
export function playReplay(
  replay: Partial<TeamNames> & {
    bytes: Uint8Array;
    modeId: string;
    highlights?: HighlightMoment[];
    scores?: readonly HeroScore[];
  },
  openExporterOnLaunch = false,
): void {
  // The fields are copied one by one because several have other names in the launch, such as bytes
  // and replayBytes.
  launchBattle({
    ...watching(),
    kind: 'replay',
    modeId: replay.modeId,
    blueTeamName: replay.blueTeamName,
    redTeamName: replay.redTeamName,
    aiTier: 'normal',
    replayBytes: replay.bytes,
    replayHighlights: replay.highlights,
    replayScores: replay.scores,
    openExporterOnLaunch,
  });
}

function watching(firstHeroId?: string): Partial<BattleLaunchConfig> {
  // Reads the choices without changing them, so watching a match leaves the player's own hero and
  // spells alone.
  const { heroId, spells } = useSelections.getState();
  return { spectate: true, localHeroId: firstHeroId ?? heroId, spells, runePage: runePageFor(heroId) };
}

function rosterEntryOf({
  name,
  heroId,
  team,
  lane,
  rankRealm,
  rankLabel,
  mmr,
}: LaunchSeat): ShowcaseRosterEntry {
  // The name of the hero is the Chinese one, whatever language is set.
  return { name, heroId, heroName: getUiHero(heroId).nameZh, team, lane, rankRealm, rankLabel, mmr };
}
