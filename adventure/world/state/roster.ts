/*
 * Exchanges the hero that the player controls. The live values of the leaving hero are written to
 * its roster entry, then the entry of the arriving hero is laid over the same player object,
 * followed by its profile, quests and region. Saving uses the same write-back, which changes the
 * stored character in place and returns it.
 */
import { resolveKnownHeroId } from '#adventure/common/known-heroes';
import { fixed2 } from '#adventure/common/run-arithmetic';
import { deepCopy } from '#adventure/common/stored-values';
import {
  createWorldCharacter,
  fightCountersOf,
  type SavedCooldowns,
  type WorldCharacter,
} from '#adventure/world/characters/world-character';
import { getWorldHeroProfile } from '#adventure/world/heroes/world-hero-profile';
import {
  actionCore,
  copyCombatState,
  lastingCooldowns,
  resetCombat,
} from '#adventure/world/state/fight/live-sandbox';
import { fightHealthOf } from '#adventure/world/state/fight/player-fights';
import { heroOnArrival, startingQuests } from '#adventure/world/state/player-record';
import { stopQuestReplayDrill } from '#adventure/world/state/progress/quest-drill';
import { loadRegionEntities } from '#adventure/world/state/region-entry';
import type { WorldState } from '#adventure/world/state/world-state';
import { snapshotEquipmentState } from '#core/sessions/equipment-state';

/**
 * Each hero has its own position, gold, cooldowns and quests. New heroes start in the player's current
 * region.
 */
export function switchHero(state: WorldState, requestedId: string): boolean {
  const heroId = resolveKnownHeroId(requestedId);
  if (heroId === state.player.heroId) return false;
  // The drill has to end first, or its practice quests and position would be stored as the real
  // ones.
  stopQuestReplayDrill(state);
  syncActiveHeroToRoster(state);
  // Read before the combat is reset. It is a share of the maximum health, so a hero at 0.4 hands
  // over to one with 2000 maxHp at 800.
  const fightHealth = fightHealthOf(state);
  resetCombat(state);
  const { player, heroRoster } = state;
  const leftRegion = player.region;
  const character = heroRoster[heroId] ?? createWorldCharacter(heroId, leftRegion, state.now());
  heroRoster[heroId] = character;
  Object.assign(player, heroOnArrival(character));
  state.heroProfile = getWorldHeroProfile(heroId);
  state.quests = startingQuests(character);
  state.banner = null;
  state.dashTimer = 0;
  state.lastSkillCast = null;
  state.style.recentTokens = [];
  // Within the same region the beasts stay as they are, so switching neither revives nor heals
  // them.
  if (character.region !== leftRegion) loadRegionEntities(state, character.region);
  copyCombatState(state, actionCore(state));
  // A hero who arrives dead stays dead, whatever health the previous one had.
  if (fightHealth !== undefined && player.alive) player.hp = fightHealth * player.maxHp;
  return true;
}

/** Updates the stored character of the active hero. */
export function syncActiveHeroToRoster(state: WorldState): WorldCharacter {
  const { player, combat } = state;
  const { gold, region, keystone } = player;
  const character = state.getActiveHeroChar();
  // Without a combat there is nothing newer than the equipment stored last, which then remains.
  if (combat) character.equipment = snapshotEquipmentState(combat.hero);
  // Lists and records are copied, so later changes to the player do not reach the stored character
  // before the next call.
  return Object.assign(character, {
    gold,
    region,
    keystone,
    x: fixed2(player.x),
    z: fixed2(player.z),
    ...fightCountersOf(player),
    items: [...player.items],
    skillRanks: { ...player.skillRanks },
    spells: [...player.spells],
    savedCooldowns: savedCooldownsOf(state),
    quests: deepCopy(state.quests),
    updatedAt: state.now(),
  } satisfies Partial<WorldCharacter>);
}

/**
 * A respawnTimer of 0 marks a living hero, so a leftover timer is not stored while he is alive.
 */
function savedCooldownsOf(state: WorldState): SavedCooldowns {
  const { player } = state;
  return {
    abilities: lastingCooldowns(state),
    respawnTimer: player.alive ? 0 : player.respawnTimer,
    spells: [fixed2(player.spellCooldowns[0]), fixed2(player.spellCooldowns[1])],
    smiteCharges: player.smiteCharges,
    smiteChargeTimer: fixed2(player.smiteChargeTimer),
    items: { ...player.itemCooldowns },
    gaCooldown: fixed2(player.gaCooldown),
    bansheeCooldown: fixed2(player.bansheeCooldown),
  };
}
