import type { PveCc } from '#adventure/common/pve-records';
import { enterCombat, stopGathering } from '#adventure/world/state/bodies';
import { actionCore, copyCombatState } from '#adventure/world/state/fight/live-sandbox';
import type { WorldPlayer } from '#adventure/world/state/world-records';
import type { WorldState } from '#adventure/world/state/world-state';

export type WorldDamageType = 'physical' | 'magic' | 'true';

export interface WorldHit {
  amount: number;
  cc?: PveCc;
  ccDuration?: number;
  type?: WorldDamageType;
  /** The mob that strikes: what weakens it also weakens its hits. Absent for hits that no mob deals. */
  sourceId?: string | undefined;
}

const WORLD_ENEMY = 'world_enemy';

/** Applies a hit on the player by the rules of a match. Every crowd control except slows counts as a stun. */
export function damagePlayer(state: WorldState, hit: WorldHit): void {
  const { amount, cc = 'none', ccDuration = 0, type = 'physical', sourceId = WORLD_ENEMY } = hit;
  const { player } = state;
  if (!player.alive) return;
  if (isUntouchable(player)) {
    const evasion =
      player.stasisTimer > 0 ? { label: '金身免疫', color: '#fbbf24' } : { label: '闪避', color: '#7dd3fc' };
    state.pushEventAbove(player, 2, { kind: 'dodge', heroId: player.heroId, ...evasion });
    return;
  }
  const sandbox = actionCore(state);
  const lost = sandbox.damageHero(sourceId, amount, type);
  if (lost > 0 && cc !== 'none' && cc !== 'slow') sandbox.stunHero(sourceId, ccDuration);
  copyCombatState(state, sandbox);
  if (lost <= 0) return;
  noteHit(state);
  state.pushEventAbove(player, 1.8, {
    kind: 'damage',
    value: lost,
    color: '#dfb658',
    sourceId,
    targetId: player.id,
    label: player.alive ? undefined : '阵亡',
  });
}

/** What a hit changes besides the hero's health, whoever has calculated it. */
export function noteHit(state: WorldState, { byPlayer = false } = {}): void {
  const { hero, world } = actionCore(state);
  hero.lastCombatAt = hero.lastDamagedAt = world.timeSec;
  state.struckAtSec = state.simTimeSec;
  if (byPlayer) {
    hero.lastHeroDamageTakenAt = world.timeSec;
    state.struckByPlayerAtSec = state.simTimeSec;
  }
  enterCombat(state);
  if (state.player.gatheringNodeId)
    state.pushEventAbove(state.player, 2.4, { kind: 'callout', label: '采集被打断，先清周边威胁' });
  stopGathering(state.player);
}

/** For a mob's hit that the server has calculated. Otherwise, heroes who heal when left in peace would go on healing. */
export function alertPassive(state: WorldState, sourceId: string, damage: number): void {
  const sandbox = actionCore(state);
  const { hero, world } = sandbox;
  const mob = sandbox.enemy(sourceId);
  if (mob) hero.heroDef?.passive?.onTakeDamage?.(world, hero, mob, damage, 'physical');
}

/**
 * For stuns that do not come from a local hit. A stun only set on the player would be overwritten in the
 * next tick.
 */
export function stunPlayer(state: WorldState, seconds: number, sourceId = WORLD_ENEMY): void {
  const { player } = state;
  actionCore(state).stunHero(sourceId, seconds);
  player.stunTimer = Math.max(player.stunTimer, seconds);
}

export function isUntouchable({ stasisTimer, invulnTimer }: WorldPlayer): boolean {
  return stasisTimer > 0 || invulnTimer > 0;
}
