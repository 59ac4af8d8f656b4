/*
 * Carries out a button press from the training panel and tells the player about it. The request
 * goes to the match through the worker transport, while the camera and the session's spells are
 * updated here directly. The toast is built from the request alone and does not wait for an answer
 * from the match.
 */
import type { BattleSession } from '#app/battle/session/battle-session';
import { useSettings } from '#app/settings/settings-model';
import { useViewport } from '#app/shell/viewport-model';
import type { TrainingActionRequest } from '#battle/training-actions';
import { WorkerBattleTransport } from '#battle/worker/worker-battle-transport';
import { SPELL_INFO } from '#catalog/spell-texts';
import { formatKeyCodeLabel, type KeybindMap, resolveKeybinds } from '#shared/input/keybinds';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';

const MAP_MIDDLE = 7435;

/** Handles a press on a button of the training panel. */
export function handleTrainingAction(session: BattleSession, action: TrainingActionRequest): void {
  const { transport, client } = session;
  if (transport instanceof WorkerBattleTransport) transport.sendTrainingAction(action);
  // A locked camera follows the hero there. A jump would hold it in place while the hero walks on.
  if (action.kind === 'teleport_mid' && !client.camera.isLocked())
    client.camera.jumpToCore(MAP_MIDDLE, MAP_MIDDLE);
  // The session gets its own copy, so later changes to its list do not reach the request.
  if (action.kind === 'set_spells' && action.spells) session.setSpells([...action.spells]);
  const text = reportOf(action);
  if (text) showToast(text);
}

/**
 * The order of the pair matters: spellsWithKeys uses the spell's slot as the index, so slot 0 gets
 * the key of spell_d and slot 1 that of spell_f.
 */
export function spellKeyLabels(keybinds: KeybindMap): [string, string] {
  const { spell_d, spell_f } = resolveKeybinds(keybinds);
  return [formatKeyCodeLabel(spell_d), formatKeyCodeLabel(spell_f)];
}

function reportOf({ kind, enabled, paused, spells }: TrainingActionRequest): string | undefined {
  // Only the two toggles that use enabled read this. A missing value counts as off.
  const state = enabled ? say('已开启', 'ON') : say('已关闭', 'OFF');
  switch (kind) {
    case 'teleport_mid':
      return say('已传送至中路演武场', 'Teleported to Mid Lane');
    case 'max_level':
      return say('已升至满级 18 级（全技能已满）', 'Max Level 18 (All skills maxed)');
    case 'spawn_dummy':
      return say('已召唤不死演武木桩', 'Spawned immortal practice dummy');
    case 'spawn_crystal':
      return say('已在前方生成灵兵晶核（仅辅助可拾取）', 'Spawned Spirit Crystal ahead (Support-only)');
    case 'clear_dummies':
      return say('已清除全部演武木桩', 'Cleared all practice dummies');
    case 'toggle_no_cd':
      return say('无冷却模式：', 'Zero CD: ') + state;
    case 'toggle_invincible':
      return say('无敌模式：', 'Invincible: ') + state;
    case 'toggle_minions':
      return paused ? say('兵线已暂停', 'Minions paused') : say('兵线已恢复', 'Minions resumed');
    case 'set_spells':
      // The plus binds tighter than &&, so a request without spells yields undefined and no toast.
      return spells && say('已切换仙术：', 'Spells: ') + spellsWithKeys(spells);
    default:
      return undefined;
  }
}

/**
 * Keys are named only in the 'pc' control mode. With the labels D and F, spells A and B become "D
 * A / F B" there and "A / B" otherwise. There are two labels, so the list should hold no more than
 * two spells.
 */
function spellsWithKeys(spells: readonly string[]): string {
  const hasKeys = useViewport.getState().controlMode === 'pc';
  const keys = spellKeyLabels(useSettings.getState().keybinds);
  const nameOf = (id: string) => say(SPELL_INFO.get(id)?.nameZh, SPELL_INFO.get(id)?.nameEn) ?? id;
  return spells.map((id, slot) => (hasKeys ? `${keys[slot]} ${nameOf(id)}` : nameOf(id))).join(' / ');
}
