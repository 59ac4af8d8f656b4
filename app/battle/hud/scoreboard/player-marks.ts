import { useBattle } from '#app/battle/battle-model';
import { heroesOf } from '#app/battle/hud/hero-estimates';
import { playerOf } from '#app/battle/hud/hud-texts';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';

/** Hides pings and messages of a player for the rest of the match, or shows them again. */
export function toggleMute(unitId: number, heroName: string): void {
  const { hud, session, mutedUnitIds: before } = useBattle.getState();
  if (!hud || !session) return;
  const mutedUnitIds = new Set(before);
  const wasMuted = mutedUnitIds.delete(unitId);
  if (!wasMuted) mutedUnitIds.add(unitId);
  const mutedSenders = new Set(heroesOf(hud).flatMap(({ id, name }) => (mutedUnitIds.has(id) ? name : [])));
  session.client.mutedUnitIds = mutedUnitIds;
  useBattle.setState({ mutedUnitIds, mutedSenders });
  showToast(
    wasMuted
      ? say(`已取消屏蔽 ${heroName}`, `Unmuted ${heroName}`)
      : say(`已屏蔽 ${heroName} 的信号与聊天`, `Muted pings and chat of ${heroName}`),
  );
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
