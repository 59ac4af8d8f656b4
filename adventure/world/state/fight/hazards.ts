/*
 * Advances the two kinds of delayed danger, flying shots and ground warnings, and applies their
 * damage to the player. Both lists are walked backwards because entries are removed on the way.
 * Shots and warnings of the player's own run out here without hurting anyone. For the barrage
 * activity, each warning that goes off against a player on the ground also raises one counter on
 * the run.
 */
import { groundDistance } from '#adventure/common/ground-geometry';
import type { PveTelegraph } from '#adventure/common/pve-records';
import { damagePlayer, isUntouchable } from '#adventure/world/state/fight/player-damage';
import { isInsideTelegraph } from '#adventure/world/state/fight/telegraph-area';
import type { WorldState } from '#adventure/world/state/world-state';
import { sampleRegionHeight } from '#adventure/world/terrain/region-terrain';

const PROJECTILE_HEIGHT = 1.2;
const PLAYER_HIT_RADIUS = 0.95;

/** Projectiles also hit flying players. */
export function stepProjectiles(state: WorldState, dt: number): void {
  const { player, projectiles } = state;
  for (let index = projectiles.length - 1; index >= 0; index--) {
    const shot = projectiles[index]!;
    shot.x += shot.vx * dt;
    shot.z += shot.vz * dt;
    shot.y = sampleRegionHeight(player.region, shot.x, shot.z) + PROJECTILE_HEIGHT;
    shot.ttl -= dt;
    // Height is left out, which is why flying does not help. A shot of radius 0.4 hits within
    // 1.35, even in the step in which its lifetime ends.
    const hits = !shot.fromPlayer && groundDistance(shot, player) <= PLAYER_HIT_RADIUS + shot.radius;
    const { damage: amount, cc, ccDuration, sourceId } = shot;
    if (hits) damagePlayer(state, { amount, cc, ccDuration, sourceId });
    if (hits || shot.ttl <= 0) projectiles.splice(index, 1);
  }
}

/** Attacks with a warning on the ground do not hit flying players. */
export function stepTelegraphs(state: WorldState, dt: number): void {
  const { telegraphs } = state;
  for (let index = telegraphs.length - 1; index >= 0; index--) {
    const warning = telegraphs[index]!;
    warning.elapsed += dt;
    if (warning.elapsed < warning.duration) continue;
    telegraphs.splice(index, 1);
    // The blast is shown for every warning that runs out, including those that cannot hit.
    showDetonation(state, warning);
    if (warning.fromPlayer || state.player.flying) continue;
    const outcome = strike(state, warning);
    // The outcome is used as a field name, so a new result of strike needs a numeric counter of
    // that name on the run.
    if (state.activity?.kind === 'bullet_hell') state.activity[outcome]++;
  }
}

export type Detonation = Pick<PveTelegraph, 'sourceId' | 'x' | 'y' | 'z' | 'radius' | 'color'>;

export function showDetonation(
  state: WorldState,
  { sourceId, x, y = 0, z, radius, color }: Detonation,
): void {
  state.pushEvent({ kind: 'telegraph_detonate', sourceId, x, y: y + 0.3, z, radius, color });
}

/** Returns the counter to increase in the statistics of the barrage activity. */
function strike(state: WorldState, warning: PveTelegraph) {
  const { player } = state;
  if (!isInsideTelegraph(warning, player.x, player.z)) return 'walkDodgeCount';
  // Health, shield and evasion are read before the damage is dealt, since the hit may change them.
  const { hp, shield } = player;
  const evades = isUntouchable(player);
  const { damage: amount, cc, ccDuration, sourceId } = warning;
  damagePlayer(state, { amount, cc, ccDuration, sourceId });
  if (evades) return 'invulnEvadeCount';
  // Only a shield that kept health unchanged counts as absorbing; a hit that breaks through it is
  // a normal hit.
  return shield > 0 && player.hp === hp ? 'shieldAbsorbCount' : 'hitCount';
}
