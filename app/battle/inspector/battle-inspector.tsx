/*
 * Connects the damage inspector to a running battle: it passes on the client's session, the local
 * hero's id and the target selected in the HUD, if any.
 */
import { useBattle } from '#app/battle/battle-model';
import { DevCombatInspectorPanel } from '#app/battle/inspector/dev-combat-inspector-panel.tsx';
import type { BattleSession } from '#app/battle/session/battle-session';

export function BattleInspector({ session: { client } }: { session: BattleSession }) {
  const localHeroId = client.session.localHeroId;
  const selectedTargetId = useBattle(({ hud }) => hud?.selectedTargetId);
  return <DevCombatInspectorPanel session={client.session} {...{ localHeroId, selectedTargetId }} />;
}
