import { useState } from 'react';
import { useAccount } from '#app/account/account-model';
import { type BattleState, useBattle } from '#app/battle/battle-model';
import { type LoadingMatch, MatchLoadingScreen } from '#app/battle/loading/match-loading-screen.tsx';
import { useLobby } from '#app/lobby/lobby-model';
import { getUiHero } from '#catalog/heroes/hero-catalog';
import type { PlayTeam } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';
import { useI18n } from '#ui/language/use-i18n';

/** The roster is the lobby's, else the welcome's, and until that arrives what the launch knows. */
export function BattleLoading() {
  const { translate } = useI18n();
  const { percent, text } = useBattle((battle) => battle.loading);
  // The lobby forgets it with the first units, and the cover stays a little longer.
  const [started] = useState(() => useLobby.getState().matchStart);
  const match = started ?? welcomedMatch(useBattle.getState()) ?? launchedMatch(useBattle.getState());
  return <MatchLoadingScreen match={match} localProgress={percent} statusText={translate(text)} />;
}

function welcomedMatch({ session, launch }: BattleState): LoadingMatch | undefined {
  const client = session?.client?.session;
  if (!client?.roster.metas.size) return undefined;
  const { rankRecord } = useAccount.getState();
  const { localLane, allyLanes = [], enemyLanes = [] } = launch ?? {};
  const lanes = [localLane, ...allyLanes, ...enemyLanes];
  const isPrepared = lanes.length === client.roster.metas.size;
  const roster = [...client.roster.metas.values()].map((meta, seat) => ({
    ...meta,
    ...(isPrepared && { lane: lanes[seat] }),
    ...(meta.entityId === client.localHeroId && { rank: rankRecord, lane: localLane }),
    playerId: String(meta.entityId),
    isBot: launch?.kind !== 'online',
  }));
  return { playerId: String(client.localHeroId), roster, aiTier: launch?.aiTier };
}

function launchedMatch({ launch }: BattleState): LoadingMatch {
  const bots = (team: PlayTeam, heroIds: readonly string[] = [], lanes: readonly SeatRole[] = []) =>
    heroIds.map((heroId, place) => ({
      playerId: team + place,
      name: getUiHero(heroId).nameZh,
      heroId,
      team,
      lane: lanes[place],
      isBot: true,
    }));
  if (!launch || launch.spectate) return { playerId: '', roster: [] };
  const { localHeroId: heroId, localSkinId: skinId, localLane: lane, spells } = launch;
  const { allyHeroes, allyLanes, enemyHeroes, enemyLanes } = launch;
  const name = useAccount.getState().profile.summonerName;
  const own = { playerId: 'own', name, heroId, skinId, lane, spells, team: 'blue' as const, isBot: false };
  return {
    playerId: own.playerId,
    aiTier: launch.aiTier,
    roster: [own, ...bots('blue', allyHeroes, allyLanes), ...bots('red', enemyHeroes, enemyLanes)],
  };
}
