import { SUMMONER_SPELLS } from '#core/catalogs/spell-catalog';
import type { SeatRole } from '#core/model/systems';
import { defaultSpellsForLane } from '#shared/lanes/lane-defaults';
import { queueModeForMode } from '#shared/lobby/match-modes';
import { getGameMode } from '#shared/matchmaking/game-modes';

/** Whether players and bots may bring the spell. Accepts the id of a queue or of a battle mode. */
export function isSpellAllowedIn(modeId: string, spellId: string): boolean {
  const queue = getGameMode(modeId) ?? getGameMode(queueModeForMode(modeId))!;
  const { bannedModes, onlyModes } = SUMMONER_SPELLS.get(spellId) ?? {};
  const isBanned = bannedModes?.includes(queue.id) || queue.bannedSpells?.includes(spellId);
  return !isBanned && (onlyModes?.includes(queue.id) ?? true);
}

/** The usual spells of a lane, such as Smite for the jungle. Those that the mode forbids are replaced. */
export function spellsForLane(modeId: string, lane: SeatRole): string[] {
  const isAllowed = (spellId: string) => isSpellAllowedIn(modeId, spellId);
  const spells = defaultSpellsForLane(lane, isAllowed('s_snowball'));
  return spells.map((spellId) => (isAllowed(spellId) ? spellId : 's_ignite'));
}

type Choice<Spells extends readonly string[]> = { -readonly [Slot in keyof Spells]: string };

/** The spells after one was chosen for a slot. If the other slot already has it, the two are swapped. */
export function withSpell<Spells extends readonly string[]>(
  spells: Spells,
  slot: number,
  spellId: string,
): Choice<Spells> {
  const choose = (held: string, index: number) => {
    if (index === slot) return spellId;
    return held === spellId ? spells[slot]! : held;
  };
  return spells.map(choose) as Choice<Spells>;
}
