import { type BattleState, useBattle } from '#app/battle/battle-model';
import { heroesOf } from '#app/battle/hud/hero-estimates';
import { playerOf } from '#app/battle/hud/hud-texts';
import type { BattleSession } from '#app/battle/session/battle-session';
import { readStored, writeStored } from '#app/settings/stored-record';
import { fieldsOf } from '#shared/text/outside-values';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';

const MUTED_KEY = 'vantor_rift_muted_players_v1';

/** Hides pings and messages of a player for the rest of the match, or shows them again. */
export function toggleMute(unitId: number, heroName: string): void {
  const { hud, session, mutedPlayers: before } = useBattle.getState();
  if (!hud || !session) return;
  const mutedPlayers = new Map(before);
  const wasMuted = mutedPlayers.delete(unitId);
  if (!wasMuted) mutedPlayers.set(unitId, heroesOf(hud).find(({ id }) => id === unitId)?.name ?? '');
  mute(session, mutedPlayers);
  const { matchId } = session.launch;
  if (matchId) writeStored(MUTED_KEY, { matchId, players: [...mutedPlayers] });
  showToast(
    wasMuted
      ? say(`已取消屏蔽 ${heroName}`, `Unmuted ${heroName}`)
      : say(`已屏蔽 ${heroName} 的信号与聊天`, `Muted pings and chat of ${heroName}`),
  );
}

/** Whoever comes back to a match, even after closing the page, doesn't hear the players whom he has muted in it. */
export function recallMutedPlayers(session: BattleSession): void {
  const { matchId, players } = fieldsOf(readStored(MUTED_KEY));
  if (matchId && matchId === session.launch.matchId) mute(session, new Map(players as [number, string][]));
}

function mute({ client }: BattleSession, mutedPlayers: BattleState['mutedPlayers']): void {
  client.mutedUnitIds = new Set(mutedPlayers.keys());
  useBattle.setState({ mutedPlayers });
}

/**
 * A battle only knows heroes, not accounts, so the actual report is made from the results screen. Only people can be
 * reported there, by those who played with them.
 */
export function reportPlayer(unitId: number, heroName: string): void {
  const { hud, launch, reportedUnitIds } = useBattle.getState();
  useBattle.setState({ reportedUnitIds: new Set(reportedUnitIds).add(unitId) });
  const isPerson = hud && heroesOf(hud).some((hero) => hero.id === unitId && playerOf(hero));
  const next =
    isPerson && launch?.kind === 'online' && !launch.spectate
      ? say('，可在结算时提交举报', '. You can file the report after the match')
      : '';
  showToast(say(`已标记 ${heroName}`, `Marked ${heroName}`) + next);
}
