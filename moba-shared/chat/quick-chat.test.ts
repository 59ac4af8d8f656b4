/*
 * Runs the availability rule of prepared messages against the real rules and map of three modes.
 * The filter keeps the order of the candidate ids, so each expected list must follow that order
 * too.
 */
import { expect, test } from 'vitest';
import { buildMapLayout } from '#core/map/map-layouts';
import { getModeRules } from '#core/map/mode-rules';
import { getQuickChatMessage, isSaidIn } from '#shared/chat/quick-chat';

test.each([
  ['classic_5v5', ['def_recall', 'obj_dragon', 'atk_mid_group', 'def_retreat']],
  ['aram', ['atk_mid_group', 'def_retreat']],
  ['royale', ['obj_dragon', 'atk_mid_group', 'def_retreat']],
])('in %s, players are offered what can be done there', (modeId, offered) => {
  const rules = getModeRules(modeId);
  const map = buildMapLayout(rules.mapVariant);
  const lines = ['def_recall', 'obj_dragon', 'atk_mid_group', 'def_retreat'];
  expect(lines.filter((id) => isSaidIn(rules, map, getQuickChatMessage(id)!))).toEqual(offered);
});
