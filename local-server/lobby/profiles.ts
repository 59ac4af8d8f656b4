import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import type { GameModeDef } from '#shared/matchmaking/game-modes';
import { levelOf } from '../accounts/accounts';
import { findRole } from '../roles/roles';
import { amountHeld, holdingsOf } from '../wallet/holdings';
import type { Player } from './lobby';

export const ALL_HEROES: readonly string[] = [...HERO_DATA_TABLE.keys()];

/** Read again each time, because names, levels and ranks can change while a socket is open. */
export function profileOf({ lobby: { server, neighbours }, roleId, accountId }: Player) {
  const { name, avatarHeroId, creditScore } = findRole(server, roleId)!.role;
  return {
    name,
    avatarHeroId,
    creditScore,
    level: levelOf(server, accountId),
    ...neighbours.standingOf(roleId),
  };
}

/** Ten against ten is open to all heroes, because the few that a newcomer owns would soon be taken. */
export function heroPoolOf({ lobby, accountId }: Player, mode?: GameModeDef): readonly string[] {
  if (mode?.mapMode === '10v10') return ALL_HEROES;
  const owned = holdingsOf(lobby.server, accountId, 'hero').map(({ id }) => id);
  const playable = new Set([...owned, ...lobby.neighbours.freeHeroes()]);
  return ALL_HEROES.filter((heroId) => playable.has(heroId));
}

/** Returns the wanted skin if the player owns it and it belongs to the hero, otherwise the classic one. */
export function wornSkin(player: Player | undefined, heroId: string, skinId: string | undefined): string {
  const isOwned =
    player && skinId && amountHeld(player.lobby.server, player.accountId, { type: 'skin', id: skinId });
  return isOwned && skinId.startsWith(`${heroId}_`) ? skinId : `${heroId}_classic`;
}
