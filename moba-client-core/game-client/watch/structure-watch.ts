/*
 * Goes through the visible turrets, inhibitors and nexuses in each frame and passes their smoke,
 * collapse, heat and target lines on to the effects. A turret's line is drawn anew while its
 * target is valid. Afterwards, lines without a valid target are cleared, which also covers turrets
 * that are no longer among the units.
 */
import type { StructureKind } from '#client/effects/system/structure-debris';
import type { GameClient } from '#client/game-client/game-client';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

const WISP = { everySec: 0.32, chance: 0.55, belowHealth: 0.5, surelyBelowHealth: 0.25 };

/** Shows the targets of turrets, smoke over damaged or destroyed structures, and the collapse of a nexus. */
export class StructureWatch {
  /** For each turret, whether it targets the player's hero. */
  private readonly locks = new Map<number, boolean>();
  private turretWispAccSec = 0;

  constructor(private readonly client: GameClient) {}

  sync(units: readonly InterpolatedUnit[], dtSec: number): void {
    const { latestUnitById, matchEvents, vfx } = this.client;
    this.turretWispAccSec += dtSec;
    const isWispDue = this.turretWispAccSec >= WISP.everySec;
    // The excess is discarded, so a long frame gives one round of smoke, not several.
    if (isWispDue) this.turretWispAccSec = 0;
    for (const unit of units) {
      const { kind } = unit;
      if (!unit.visible || (kind !== 'turret' && kind !== 'inhibitor' && kind !== 'nexus')) continue;
      if (isWispDue) this.smoke(unit, kind);
      // Called in every frame in which the fallen nexus is visible, not just once.
      if (kind === 'nexus' && !unit.alive) matchEvents.matchEnd.collapseNexus(unit, 'tower_fall');
      if (kind === 'turret' && unit.alive) this.aim(unit);
    }
    for (const turretId of this.locks.keys()) {
      if (this.targetOf(latestUnitById.get(turretId))) continue;
      this.locks.delete(turretId);
      vfx.clearTurretLockLine(turretId);
    }
  }

  private smoke({ x, y, team, alive, hp, maxHp }: InterpolatedUnit, kind: StructureKind): void {
    if (alive && hp >= WISP.belowHealth * maxHp) return;
    // At 40% health a wisp appears in 55% of the rounds, at 20% in each. Destroyed structures also
    // have the 55%.
    if ((alive && hp < WISP.surelyBelowHealth * maxHp) || Math.random() < WISP.chance)
      this.client.vfx.spawnTurretDamageWisp(x, y, team, !alive, kind);
  }

  private aim(turret: InterpolatedUnit): void {
    const { audio, session, vfx } = this.client;
    const { id, x, y, team, turretHeat = 0 } = turret;
    vfx.setTurretHeat(id, turretHeat);
    const target = this.targetOf(turret);
    if (!target) return;
    const isOnOwnHero = target.id === session.getLocalHeroId();
    vfx.setTurretLockLine(id, x, y, target.x, target.y, isOnOwnHero, team, turretHeat);
    // Warns only when the aim turns to the player's hero. A switch to someone else stores false,
    // so a return warns again.
    if (isOnOwnHero && !this.locks.get(id)) audio.playSfx('turret_warn', turret);
    this.locks.set(id, isOnOwnHero);
  }

  private targetOf(turret: InterpolatedUnit | undefined): InterpolatedUnit | undefined {
    if (!turret?.alive || !turret.visible || !turret.turretTargetId) return undefined;
    const target = this.client.latestUnitById.get(turret.turretTargetId);
    return target?.alive && target.visible ? target : undefined;
  }
}
