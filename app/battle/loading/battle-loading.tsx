/*
 * Decides where the loading screen gets its players from, and passes them on with progress and
 * status. The lobby's match comes first, then a launch that lists enemy lanes or a showcase
 * roster, then the roster of the session, and at last the launch again, even if that gives no
 * players. Each source is converted to the same shape, and the player's own rank is added at the
 * end.
 */
import { useEffect, useState } from 'react';
import { useAccount } from '#app/account/account-model';
import { type BattleState, NO_BATTLE, useBattle } from '#app/battle/battle-model';
import { buildVsMatchPreview } from '#app/battle/launch/versus-preview';
import { type LoadingMatch, MatchLoadingScreen } from '#app/battle/loading/match-loading-screen.tsx';
import { readySkillIcons } from '#app/battle/loading/ready-icons';
import { useLobby } from '#app/shell/lobby-model';
import { spellsForLane } from '#shared/lobby/mode-spells';
import { useI18n } from '#ui/language/use-i18n';

/** The players are taken from the lobby or the launch, otherwise from the server's welcome. */
export function BattleLoading() {
  const { translate } = useI18n();
  // Runs once after the first render, with the hero that the launch has by then.
  useEffect(() => readySkillIcons(useBattle.getState().launch?.localHeroId), []);
  const { percent, text } = useBattle((battle) => battle.loading);
  // The lobby deletes this data when the battle starts, but the loading screen is shown slightly longer.
  const [started] = useState(() => useLobby.getState().matchStart);
  // This read does not subscribe. Changes of the loading state render the component again, and
  // each time a session that has arrived meanwhile is found here.
  const battle = useBattle.getState();
  const { enemyLanes, showcaseRoster } = battle.launch ?? {};
  // An empty list is truthy, so even a launch with no enemy lanes in its list counts as prepared
  // and is not replaced by the welcome.
  const prepared = started ?? ((enemyLanes ?? showcaseRoster) ? launchedMatch(battle) : undefined);
  const match = prepared ?? welcomedMatch(battle) ?? launchedMatch(battle);
  return (
    <MatchLoadingScreen
      match={withOwnRank(match)}
      localProgress={Math.max(NO_BATTLE.loading.percent, percent)}
      statusText={translate(text)}
    />
  );
}

/** Matches on the device know nothing of ranks. */
function withOwnRank(match: LoadingMatch): LoadingMatch {
  // A rank that the entry already has wins. Null and undefined are both filled in, but for the
  // local player only.
  const { rankRecord } = useAccount.getState();
  const roster = match.roster.map((entry) =>
    entry.playerId === match.playerId ? { ...entry, rank: entry.rank ?? rankRecord } : entry,
  );
  return { ...match, roster };
}

function launchedMatch({ launch }: BattleState): LoadingMatch {
  // Spectators and launches without a local hero have no seat of their own to build a pairing
  // around. A null launch also ends here and gives an empty roster.
  if (!launch?.localHeroId || launch.spectate) return shownMatch(launch);
  const { localHeroId, localSkinId: skinId } = launch;
  const { allyHeroes = [], allyLanes = [], enemyHeroes = [], enemyLanes = [] } = launch;
  const pairing = { ...launch, localHeroId, skinId, allyHeroes, allyLanes, enemyHeroes, enemyLanes };
  return buildVsMatchPreview(pairing, useAccount.getState().profile.summonerName);
}

function shownMatch(launch: BattleState['launch']): LoadingMatch {
  const { kind, modeId = '', aiTier, showcaseRoster = [] } = launch ?? {};
  // The place counts through the whole roster, so ids stay unique: a red player in third place is
  // red2, even if he is the first of his team.
  const roster = showcaseRoster.map(({ name, heroId, team, lane }, place) => ({
    name,
    heroId,
    team,
    lane,
    spells: lane && spellsForLane(modeId, lane),
    playerId: `${team}${place}`,
    isBot: kind === 'local',
  }));
  return { playerId: '', roster, aiTier };
}

function welcomedMatch({ session, launch }: BattleState): LoadingMatch | undefined {
  const client = session?.client?.session;
  // Until the session knows somebody, undefined lets the caller fall back to the launch.
  if (!client?.roster.metas.size) return undefined;
  const roster = [...client.roster.metas.values()].map((meta) => {
    // In an online match, nobody is marked as a bot. In others, everybody is except the local
    // hero, and he is too if the player only watches.
    const isOwn = meta.entityId === client.localHeroId;
    return {
      ...meta,
      ...(isOwn && { lane: launch?.localLane }),
      playerId: String(meta.entityId),
      isBot: launch?.kind !== 'online' && !(isOwn && !launch?.spectate),
    };
  });
  return { playerId: String(client.localHeroId), roster, aiTier: launch?.aiTier };
}
