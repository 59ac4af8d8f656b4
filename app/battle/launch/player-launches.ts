/*
 * Turns a draft, a hero to try out, a start message of the lobby or an offer to return into the
 * configuration that launchBattle takes. Matches against bots are launched at once, while online
 * ones first wait for a token. The player can move on during that wait, so startLobbyMatch checks
 * afterwards whether its match is still the current one. It and rejoinMatch also write hero and
 * mode to useSelections, which commitLocalLaunch leaves alone.
 */
import { useBattle } from '#app/battle/battle-model';
import { battleSocketUrl, battleToken } from '#app/battle/launch/battle-socket';
import { isWithShell, launchBattle } from '#app/battle/launch/launch-battle';
import { forgetLeftMatch, lookForLeftMatch } from '#app/battle/launch/left-match';
import { claimUnfinishedMatch, type LeftMatch } from '#app/battle/launch/unfinished-match';
import { runePageFor } from '#app/collection/inscriptions/inscription-model';
import { useLobby } from '#app/shell/lobby-model';
import { selectHero, useSelections } from '#app/shell/selections-model';
import { closePanel } from '#app/shell/shell-model';
import { rememberSpells } from '#app/shell/spell-choice';
import type { BattleLaunchConfig } from '#battle/launch-config';
import { resolveUiHeroId } from '#catalog/heroes/hero-catalog';
import type { UiHeroRecord } from '#catalog/heroes/hero-record';
import { isBotRealmId } from '#core/bots/difficulty/realm-profiles';
import { isBotTierId } from '#core/bots/difficulty/tier-profiles';
import { DEFAULT_HERO_ID } from '#core/model/hero-definition';
import type { MatchStartInfo } from '#shared/lobby/lobby-records';
import { modeIdFromMatchInfo } from '#shared/lobby/match-modes';
import { spellsForLane } from '#shared/lobby/mode-spells';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';

/* Functions that start a battle in which the player takes part. */

export type LocalDraftChoice = Pick<
  BattleLaunchConfig,
  | 'modeId'
  | 'aiTier'
  | 'localHeroId'
  | 'localLane'
  | 'spells'
  | 'runePage'
  | 'allyHeroes'
  | 'enemyHeroes'
  | 'allyLanes'
  | 'enemyLanes'
> & { skinId?: string };

/** Starts the match against bots with the choices made in the draft. */
export function commitLocalLaunch(choice: LocalDraftChoice): void {
  const { modeId, aiTier, localHeroId, localLane, skinId, spells, runePage } = choice;
  const { allyHeroes, enemyHeroes, allyLanes, enemyLanes } = choice;
  const loadout = { localHeroId, localSkinId: skinId, localLane, spells, runePage };
  const bots = { allyHeroes, enemyHeroes, allyLanes, enemyLanes };
  launchBattle({ kind: 'local', modeId, aiTier, ...loadout, ...bots });
}

/** Starts a training match with a hero that the player may not own. */
export function tryHero({ id, skins }: UiHeroRecord, skinId: string = skins[0].id): void {
  // Spells and tier come from the player's choices, but the hero is not selected, so trying one
  // out leaves his own choice as it was.
  const { spells, aiTier } = useSelections.getState();
  closePanel();
  commitLocalLaunch({
    modeId: 'training',
    aiTier,
    spells,
    localHeroId: id,
    skinId,
    runePage: runePageFor(id),
  });
}

/**
 * Starts a match created by the lobby. Until the player has joined the battle, the lobby repeats this message after
 * a lost connection. He may still be loading then, or have found the battle out of reach.
 */
export async function startLobbyMatch(match: MatchStartInfo): Promise<void> {
  const { matchId, aiTier, spectate } = match;
  const { launch, failure } = useBattle.getState();
  // Only load_failed lets a repeated message launch the match again; with another failure, the
  // launch still counts as going on.
  const isLoading = launch?.matchId === matchId && failure?.kind !== 'load_failed';
  if (isLoading || isWithShell(matchId)) return;
  closePanel();
  // Stores this very object, which the comparison after the wait relies on.
  useLobby.setState({ queue: null, readyCheck: null, onlineDraft: null, draftChat: [], matchStart: match });
  const modeId = modeIdFromMatchInfo(match.mapMode, match.ruleset);
  // May find nobody, for instance if the roster is empty. Hero and spells then fall back to the
  // defaults below.
  const seat = match.roster.find(({ playerId }) => playerId === match.playerId);
  const heroId = seat?.heroId || DEFAULT_HERO_ID;
  // Anything but exactly two spells is replaced as a whole: ['s_heal'] becomes s_flash and
  // s_ignite.
  const spells = seat?.spells?.length === 2 ? seat.spells : ['s_flash', 's_ignite'];
  selectHero(heroId);
  useSelections.setState({ modeId });
  rememberSpells(modeId, spells, seat?.lane && spellsForLane(modeId, seat.lane));
  const wsToken = await battleToken();
  // Another start message or a cleared matchStart means that this match is no longer wanted.
  // Launching it now would replace whatever came after it.
  if (useLobby.getState().matchStart !== match) return;
  // Read after the wait, so a skin chosen in the meantime counts.
  const { skins } = useSelections.getState();
  launchBattle({
    kind: 'online',
    modeId,
    aiTier: isBotTierId(aiTier) || isBotRealmId(aiTier) ? aiTier : 'normal',
    localHeroId: heroId,
    localLane: seat?.lane,
    localSkinId: seat?.skinId || skins.get(heroId),
    spells,
    runePage: runePageFor(heroId),
    wsUrl: battleSocketUrl(match.wsPath),
    wsToken,
    matchId,
    isRanked: match.ruleset === 'ranked',
    spectate,
  });
}

export async function rejoinMatch(match: LeftMatch): Promise<void> {
  // Withdraws the offer and also invalidates a search that is still running, which could otherwise
  // bring the offer back during the launch.
  forgetLeftMatch();
  // Only a match against bots carries its launch and has to be claimed, since another tab could
  // continue the same stored match.
  if (match.launch && !claimUnfinishedMatch(match)) {
    showToast(say('这场对局已在另一个标签页继续或结束', 'This match went on or ended in another tab'));
    // The offer is already gone, so a new search decides whether there is still something to
    // return to.
    void lookForLeftMatch();
    return;
  }
  const modeId = modeIdFromMatchInfo(match.mapMode, match.ruleset);
  const heroId = resolveUiHeroId(match.heroId);
  selectHero(heroId);
  useSelections.setState({ modeId });
  // The stored configuration is used as it is; no token or server address is needed.
  if (match.launch) {
    launchBattle(match.launch);
    return;
  }
  const wsToken = await battleToken();
  // A left match does not tell its spells, so the player's current ones are passed on.
  const { skins, spells } = useSelections.getState();
  launchBattle({
    kind: 'online',
    modeId,
    aiTier: 'normal',
    localHeroId: heroId,
    localLane: match.lane,
    localSkinId: skins.get(heroId),
    spells,
    runePage: runePageFor(heroId),
    wsUrl: battleSocketUrl(match.wsPath),
    wsToken,
    matchId: match.matchId,
    isRanked: match.ruleset === 'ranked',
    reconnect: true,
  });
}
