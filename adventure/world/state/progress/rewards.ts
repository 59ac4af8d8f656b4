/*
 * Pays the active hero. Stones and materials are added to the player directly, while experience
 * passes through the combat sandbox, whose result is copied back into the state. Titles and hero
 * mastery are kept here as well.
 */
import { MATERIAL_IDS, type MaterialStock } from '#adventure/world/catalog/economy';
import { type TitleId, titlesById } from '#adventure/world/catalog/titles';
import { actionCore, copyCombatState } from '#adventure/world/state/fight/live-sandbox';
import type { HeroMastery } from '#adventure/world/state/world-records';
import { readMastery } from '#adventure/world/state/world-save';
import type { WorldState } from '#adventure/world/state/world-state';

export interface WorldReward {
  stones?: number;
  exp?: number;
  materials?: Partial<MaterialStock>;
}

export function grantReward(state: WorldState, { stones = 0, exp = 0, materials }: WorldReward): void {
  const { player } = state;
  player.spiritStones += stones;
  // Goes through the whole catalog, so a partial reward adds 0 to the materials that it does not
  // name.
  for (const id of MATERIAL_IDS) player.materials[id] += materials?.[id] ?? 0;
  grantExp(state, exp);
}

/** Gives experience to the active hero. Levels require the same amounts as in a match. */
export function grantExp(state: WorldState, amount: number): void {
  if (state.activeQuestDrill || !Number.isFinite(amount) || amount <= 0) return;
  const sandbox = actionCore(state);
  const gained = sandbox.addXp(amount);
  // Copied back even when no level is gained, since the experience has changed anyway. The event
  // below also reads the new player.level from it.
  copyCombatState(state, sandbox);
  if (gained === 0) return;
  const { player } = state;
  state.pushEventAbove(player, 2.4, {
    kind: 'levelup',
    value: player.level,
    label: `Lv.${player.level} (+${gained} 技能点)`,
    color: '#fde047',
  });
}

/** Practice runs earn none. */
export function unlockTitle(state: WorldState, titleId: TitleId): void {
  const { player, activeQuestDrill } = state;
  // Returning for a title already held keeps it from being listed or announced twice.
  if (activeQuestDrill || player.unlockedTitles.includes(titleId)) return;
  player.unlockedTitles.push(titleId);
  const { nameZh, color } = titlesById.get(titleId)!;
  state.pushEventAbove(player, 2.8, { kind: 'callout', label: `🏆 获得称号【${nameZh}】`, color });
}

/** Only titles the player has earned can be selected. */
export function equipTitle({ player }: WorldState, titleId: string): boolean {
  const isWon = player.unlockedTitles.includes(titleId);
  if (isWon) player.equippedTitleId = titleId;
  return isWon;
}

/** Returns the mastery of the active hero. */
export function ensureHeroMastery({ heroMastery, player }: WorldState): HeroMastery {
  // The default record is stored and not just returned, so changes that a caller makes to it stay
  // in the state.
  heroMastery[player.heroId] ??= readMastery(undefined);
  return heroMastery[player.heroId]!;
}
