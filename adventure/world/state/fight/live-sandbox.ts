import { groundDistance } from '#adventure/common/ground-geometry';
import { type RecipeEffect, worldRecipesById } from '#adventure/world/catalog/economy';
import { worldRegions } from '#adventure/world/catalog/regions';
import {
  computeCharacterStats,
  createWorldCombatSandbox,
  flattenCombatStats,
} from '#adventure/world/characters/character-sandbox';
import { perSkill } from '#adventure/world/characters/skill-points';
import { levelExpProgress, levelStartExp } from '#adventure/world/characters/world-character';
import { markPlayerDead, refillPlayer } from '#adventure/world/state/bodies';
import { gainsOf, restoreGains } from '#adventure/world/state/fight/hero-gains';
import { flashCooldownOf, heroSheetOf } from '#adventure/world/state/player-record';
import type { WorldPlayer } from '#adventure/world/state/world-records';
import type { WorldState } from '#adventure/world/state/world-state';
import { getItemDef } from '#core/catalogs/item-catalog';
import { popSpellShield } from '#core/combat/crowd-control-effects';
import { HERO_LEVEL_CAP } from '#core/combat/rewards';
import { applyBuff } from '#core/content/buffs/apply-buff';
import { removeBuffByKey } from '#core/heroes/kits/kit-buffs';
import { SKILL_KEYS, type SkillKey } from '#core/model/basics';
import type { CombatSandbox, SandboxHeroState } from '#core/sessions/combat-sandbox';
import { snapshotEquipmentState } from '#core/sessions/equipment-state';

/*
 * The active hero is simulated in a sandbox with all the rules of a match. The player record is copied in
 * before every use and back afterwards. The sandbox can therefore be discarded at any time; only orders,
 * casts and effects are lost.
 */

export const SHOP_ZONE_RADIUS = 4;

const BONUS_BUFF_KEY = 'world_bonus';

/** Returns the sandbox with the player's current health, mana and gold. Creates it if necessary. */
export function actionCore(state: WorldState): CombatSandbox {
  const { player } = state;
  const sandbox = state.combat ?? openSandbox(state);
  const { hero } = sandbox;
  sandbox.setInShopZone(isInShopZone(state));
  // The hero also earns fractions of gold. The player gets whole amounts; the rest remains with the hero.
  if (Math.floor(hero.gold) !== player.gold) hero.gold = player.gold;
  hero.hp = Math.min(hero.stats.maxHp, player.hp);
  hero.mp = Math.min(hero.stats.maxMp, player.mp);
  return sandbox;
}

export function isInShopZone({ player }: WorldState): boolean {
  return groundDistance(player, worldRegions[player.region].spawnPoint) <= SHOP_ZONE_RADIUS;
}

/**
 * Discards the sandbox. Charges, stacks, cooldowns, a living hero's elixir and what he has gained for
 * good are kept; shields and crowd control are lost.
 */
export function resetCombat(state: WorldState): void {
  const { player, combat } = state;
  if (combat) {
    state.getActiveHeroChar().equipment = snapshotEquipmentState(combat.hero);
    player.cooldowns = lastingCooldowns(state);
    const gains = gainsOf(state);
    if (gains) state.gains.set(player.heroId, gains);
  }
  state.combat = undefined;
  state.combatAccum = 0;
  state.enemyIds.clear();
  player.recasts = {};
  player.shield = player.stunTimer = player.stasisTimer = 0;
}

/**
 * Returns all cooldowns. A skill that can be cast again has the cooldown that starts when this is no longer
 * possible.
 */
export function lastingCooldowns({ player, combat }: WorldState): Record<SkillKey, number> {
  return perSkill((key) => {
    const skill = combat?.hero.skills?.[key];
    if (!combat || !skill?.recastKey || !player.recasts[key]) return player.cooldowns[key];
    if (skill.recastFallbackCdEndAt) return Math.max(0, skill.recastFallbackCdEndAt - combat.world.timeSec);
    const baseSkill = combat.hero.heroDef?.skills[key] ?? skill.def;
    return (baseSkill.cooldown[skill.rank - 1] ?? 0) * (1 - player.mobaStats.cdr);
  });
}

function openSandbox(state: WorldState): CombatSandbox {
  const { player } = state;
  const character = state.getActiveHeroChar();
  const sandbox = createWorldCombatSandbox(character, player.region, player);
  const { hero } = sandbox;
  const hasFullHp = player.hp >= player.maxHp;
  const hasFullMp = player.mp >= player.maxMp;
  const { hp } = player;
  state.combat = sandbox;
  restoreGains(state, sandbox);
  applyWorldBonuses(state, sandbox);
  pushCooldowns(state);
  for (const [slot, held] of hero.inventory.entries()) {
    if (!held || character.equipment?.slots[slot]?.itemId === held.itemId) continue;
    const activeId = getItemDef(held.itemId)?.active?.id ?? held.itemId;
    held.cooldownRemaining = player.itemCooldowns[held.itemId] ?? player.itemCooldowns[activeId] ?? 0;
  }
  hero.gaCooldown = player.gaCooldown;
  // The new hero starts with a fresh shield; if that was already used, it is removed.
  if (player.bansheeCooldown > 0) popSpellShield(hero);
  hero.spellShieldCooldown = player.bansheeCooldown;
  recomputeStats(state);
  player.hp = hasFullHp ? player.maxHp : Math.min(hp, player.maxHp);
  if (hasFullMp) player.mp = player.maxMp;
  return sandbox;
}

/** Copies the player's cooldowns of skills and spells to the sandbox's hero. */
export function pushCooldowns({ player, combat }: WorldState): void {
  player.skillCooldown = player.cooldowns.E;
  player.flashCooldown = flashCooldownOf(player);
  const { skills, spells } = combat?.hero ?? {};
  if (skills) for (const key of SKILL_KEYS) skills[key].cooldownRemaining = player.cooldowns[key];
  for (const [index, spell] of (spells ?? []).entries()) {
    spell.cooldownRemaining = player.spellCooldowns[index] ?? 0;
    if (spell.spellId !== 's_smite') continue;
    spell.charges = player.smiteCharges;
    spell.chargeTimer = player.smiteChargeTimer;
  }
}

/** Applies the bonuses of elixirs and the artifact as a single buff. */
export function applyWorldBonuses({ player }: WorldState, { hero, world }: CombatSandbox): void {
  const { bonusAttack = 0, bonusMaxHp = 0 } = artifactEffect(player);
  const modifiers = { ad: player.bonusAttack + bonusAttack, hp: player.bonusMaxHp + bonusMaxHp };
  removeBuffByKey(hero, BONUS_BUFF_KEY);
  if (modifiers.ad > 0 || modifiers.hp > 0)
    applyBuff(hero, { key: BONUS_BUFF_KEY, sourceId: hero.id, now: world.timeSec, modifiers });
  world.recalcUnitStats(hero);
}

function artifactEffect({ equippedArtifactId }: WorldPlayer): RecipeEffect {
  return worldRecipesById.get(equippedArtifactId ?? '')?.effect ?? {};
}

/** An increase of maximum health also increases current health; a decrease only limits it. */
export function recomputeStats(state: WorldState, fullHeal = false): void {
  const { player } = state;
  const character = state.getActiveHeroChar();
  const { maxHp: formerMaxHp, gold } = player;
  Object.assign(player, heroSheetOf(character, computeCharacterStats(character, state.combat)), { gold });
  player.flightSpeedMult = artifactEffect(player).flightSpeedMult ?? 1;
  if (player.alive) player.hp = Math.min(player.maxHp, player.hp + Math.max(0, player.maxHp - formerMaxHp));
  player.mp = Math.min(player.maxMp, player.mp);
  if (fullHeal) refillPlayer(player);
}

/** Must be called after every tick and every direct action of the sandbox. */
export function copyCombatState(state: WorldState, sandbox: CombatSandbox): void {
  const { player } = state;
  const { hero, world } = sandbox;
  const now = sandbox.state();
  copyBuild(state, now);
  copyTimers(player, now);
  player.hp = player.alive ? now.hp : 0;
  player.maxHp = now.maxHp;
  player.mp = now.mp;
  player.maxMp = now.maxMp;
  player.shield = now.shield;
  player.attackPower = now.stats.ad;
  Object.assign(player.mobaStats, flattenCombatStats(now.stats));
  player.bansheeCooldown = hero.spellShieldCooldown;
  player.stasisTimer = hero.ccs.reduce(
    (longest, { type, expiresAt }) =>
      type === 'stasis' ? Math.max(longest, expiresAt - world.timeSec) : longest,
    0,
  );
  player.invulnTimer = Math.max(player.invulnTimer, player.stasisTimer);
  copyRecasts(state, sandbox);
  if (player.alive && !hero.alive) markPlayerDead(player, hero.respawnAt - world.timeSec);
}

/** Must be called after the hero's items have been traded or used. */
export function copyEquipment(state: WorldState, sandbox: CombatSandbox): void {
  copyCombatState(state, sandbox);
  state.getActiveHeroChar().equipment = snapshotEquipmentState(sandbox.hero);
}

function copyBuild(
  state: WorldState,
  { level, xp, gold, skillRanks, skillPoints, items }: SandboxHeroState,
): void {
  const { player } = state;
  const character = state.getActiveHeroChar();
  const hasChanged = level !== character.level || items.some((id, slot) => id !== character.items[slot]);
  character.level = level;
  character.exp = Math.min(xp, levelStartExp(HERO_LEVEL_CAP));
  character.gold = player.gold = Math.floor(gold);
  character.skillRanks = { ...skillRanks };
  character.items = items;
  if (hasChanged) recomputeStats(state);
  player.skillRanks = skillRanks;
  player.skillPoints = skillPoints;
  player.exp = levelExpProgress(character).current;
}

function copyTimers(player: WorldPlayer, now: SandboxHeroState): void {
  const { itemCooldowns, spellCooldowns } = now;
  player.cooldowns = now.cooldowns;
  player.skillCooldown = now.cooldowns.E;
  player.spellCooldowns = [spellCooldowns[0] ?? 0, spellCooldowns[1] ?? 0];
  player.flashCooldown = flashCooldownOf(player);
  if (now.spells.includes('s_smite')) {
    player.smiteCharges = now.smiteCharges;
    player.smiteChargeTimer = now.smiteChargeTimer;
  }
  for (const [id, left] of Object.entries(player.itemCooldowns)) if (left > 0) itemCooldowns[id] ??= left;
  for (const { activeId, slotIdx } of player.mobaStats.activeItems)
    itemCooldowns[activeId] = now.itemSlotCooldowns[slotIdx] ?? 0;
  player.itemCooldowns = itemCooldowns;
  player.gaCooldown = now.gaCooldown;
  player.attackCooldown = now.attackCooldown;
  player.stunTimer = now.stunTimer;
}

function copyRecasts({ player, heroProfile }: WorldState, { hero, world }: CombatSandbox): void {
  for (const key of SKILL_KEYS) {
    const slot = hero.skills?.[key];
    const remainingSec = slot?.recastKey ? (slot.recastExpireAt ?? 0) - world.timeSec : 0;
    const { recastNamesZh: names, nameZh } = heroProfile.skills[key];
    if (remainingSec > 0)
      player.recasts[key] = {
        stage: 2,
        maxStages: names?.length ?? 2,
        remainingSec,
        nameZh: names?.[1] ?? nameZh,
      };
    else delete player.recasts[key];
  }
}
