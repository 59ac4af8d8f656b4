/*
 * Translates each event into calls on the effects, after looking up the units it names. `show`
 * chooses by type and passes damage on to `HitEffects`, while heals go through a limit for each
 * target. `seen` gives undefined for a unit out of sight, and each branch then draws nothing or
 * uses the position in the event. `showCreatureFall` is not reached through `show`: its caller
 * supplies the fallen monster and the killer's id. After a jump in time, `reset` clears what
 * belongs to the old moment.
 */
import { ALLY_DEATH_HEX } from '#client/effects/system/life-moments';
import { EffectPace } from '#client/game-client/events/effect-pace';
import { HitEffects } from '#client/game-client/events/hit-effects';
import { isProjectileCastSlot } from '#client/game-client/events/projectile-casts';
import type { GameClient } from '#client/game-client/game-client';
import { SUMMONER_SPELLS } from '#core/catalogs/spell-catalog';
import { dist } from '#core/kernel/geometry';
import { SKILL_KEYS } from '#core/model/basics';
import type { ShieldType } from '#core/model/damage';
import type { WardKind } from '#core/model/unit';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { isKillPositionHidden } from '#shared/wire/event-flags';
import {
  INHIBITOR_TIER,
  type WireCastEvent,
  type WireEvent,
  type WireHealEvent,
  type WireKillEvent,
  type WireMissileSpawnEvent,
  type WireTowerDestroyEvent,
} from '#shared/wire/event-record';
import { castIdFromWire } from '#shared/wire/id-tables';
import { HealFlags, MissileHitReason, WireEventType } from '#shared/wire/wire-enums';
import { teamFromCode } from '#shared/wire/wire-teams';

/** In the order of `WireWardKind`. */
const WARD_KINDS: readonly WardKind[] = ['stealth', 'control', 'farsight'];
const DEATH_HEX = { friend: ALLY_DEATH_HEX, enemy: 0xdc2626, neutral: 0xd97706 };
/** By the template of the monster whose buff its killer gets. */
const BLESSINGS: ReadonlyMap<number, readonly [colorHex: number, secondaryHex: number]> = new Map([
  [1, [0x0284c7, 0xbae6fd]],
  [3, [0xdc2626, 0xfed7aa]],
]);
/** Its burst is one of those of items. */
const TELEPORT = 's_tp';
/**
 * Takes precedence over the table above, whatever template an epic monster has.
 */
const EPIC_BLESSING = [0x9333ea, 0xfde68a] as const;
/** Smaller heals are covered by the effect for regeneration. */
const LEAST_HEAL = 10;
const HEAL_EVERY_SEC = 0.6;
/**
 * A healed unit of this radius gets the effect at scale 1, one of radius 130 at scale 2.
 */
export const HERO_RADIUS = 65;

/** Shows the events of the match as effects. Nothing is shown on units that the viewer cannot see. */
export class EventEffects {
  private readonly hits: HitEffects;
  private readonly heals: EffectPace;

  constructor(private readonly client: GameClient) {
    this.hits = new HitEffects(client);
    this.heals = new EffectPace(client, HEAL_EVERY_SEC);
  }

  show(event: WireEvent): void {
    const { client } = this;
    const { vfx } = client;
    switch (event.type) {
      case WireEventType.Damage:
      case WireEventType.Crit:
        // Either unit may be undefined here, so the receiver has to cope with a hit whose source
        // or target is out of sight.
        this.hits.show(event, this.seen(event.targetId), this.seen(event.sourceId));
        break;
      case WireEventType.Heal:
        this.showHeal(event);
        break;
      case WireEventType.Cast:
        this.showCast(event);
        break;
      case WireEventType.MissileSpawn:
        this.showLaunch(event);
        break;
      // An expired missile struck nothing and gets no impact. If the unit that was hit is out of
      // sight, the point in the event is used.
      case WireEventType.MissileHit:
        // The effect is shown at the unit that was hit, not at the point where the missile was stopped.
        if (event.reason !== MissileHitReason.Expired)
          vfx.spawnMissileImpact(event.missileId, this.seen(event.targetId) ?? event);
        break;
      case WireEventType.Kill:
        this.showDeath(event);
        break;
      case WireEventType.TowerDestroy:
        this.showCollapse(event);
        break;
      case WireEventType.WardPlace:
        // A number outside the list is shown as a stealth ward.
        vfx.spawnWardPlaceEffect(event.x, event.y, WARD_KINDS[event.wardKind] ?? 'stealth');
        break;
      case WireEventType.WardDestroy: {
        // The event for a removed ward does not contain its position.
        const ward = this.seen(event.wardId);
        const { x, y } = ward ?? event;
        // Coordinates of 0 and 0 mean that neither the ward nor the event gave a position, so
        // nothing is drawn.
        if (x || y) vfx.spawnWardDestroyEffect(x, y, ward?.wardKind);
        break;
      }
      case WireEventType.LevelUp: {
        const unit = this.seen(event.entityId);
        if (unit?.alive) vfx.spawnLevelUpPillar(unit.x, unit.y);
      }
    }
  }

  /** Called when the match continues from another time. */
  reset(): void {
    this.client.vfx.clear();
    this.client.overlay3d.clear();
    this.client.worldWatch.reset();
    this.client.units.triggerVictoryAnimation(null);
    this.client.units.forgetDeaths();
    this.hits.reset();
  }

  private showHeal({ targetId, sourceId, amount, flags }: WireHealEvent): void {
    const { vfx } = this.client;
    const target = this.seen(targetId);
    // Growing shields are detected from the frames.
    if (!target?.alive || flags & HealFlags.SHIELD_GAIN) return;
    const { x, y } = target;
    // Comes before the limit on heals, so a breaking shield is shown each time and does not delay
    // the next heal effect.
    if (flags & HealFlags.SHIELD_BREAK) {
      vfx.spawnShieldBreakBurst(x, y, shieldTypeOf(flags));
      return;
    }
    const source = this.seen(sourceId);
    // A minion that heals itself is treated like any other source, since there would be no
    // distance for the effect to cross.
    const isByMinion = source?.kind === 'minion' && source !== target;
    // `allows` must be asked last because a true answer uses up the 0.6 s. A heal of 6 is dropped
    // without touching the limit, so a heal of 40 right after it can show; another 0.3 s later
    // does not. Heals by minions skip the minimum amount but not the limit.
    if ((amount < LEAST_HEAL && !isByMinion) || !this.heals.allows(targetId)) return;
    // The first match wins: a heal flagged both VAMP and MANA shows as VAMP.
    if (isByMinion) vfx.spawnMinionHealVfx(source.x, source.y, x, y, source.team);
    else if (flags & HealFlags.VAMP) vfx.spawnVampSiphonBurst(x, y);
    else if (flags & HealFlags.MANA) vfx.spawnManaRestoreBurst(x, y);
    else vfx.spawnHealEffect(x, y, target.radius / HERO_RADIUS, targetId);
  }

  private showCast({ casterId, skillId, slot, x, y, angle }: WireCastEvent): void {
    const { vfx, units } = this.client;
    const caster = this.seen(casterId);
    // Only casters with a `heroId` get an effect here.
    if (!caster?.heroId) return;
    const { heroId, skinId, team } = caster;
    // Distance from where the caster is shown to the point of the cast; it helps to decide whether
    // the skill counts as a projectile.
    const reach = dist(caster.x, caster.y, x, y);
    // Slots past the hero's skills hold summoner spells and items. What they do is known by
    // `skillId`, not by the slot.
    if (slot >= SKILL_KEYS.length) {
      const id = castIdFromWire(skillId) ?? '';
      // Whoever flashes is still shown where he started.
      if (SUMMONER_SPELLS.has(id) && id !== TELEPORT) vfx.spawnSummonerSpellVfx(id, x, y, caster.x, caster.y);
      else vfx.spawnItemActiveVfx(id, x, y, caster.x, caster.y);
      return;
    }
    vfx.spawnHeroAbilityVfx({
      heroId,
      skinId,
      casterEntityId: casterId,
      team,
      coreX: x,
      coreY: y,
      casterCoreX: caster.x,
      casterCoreY: caster.y,
      angle,
      slot,
      // Passed as a function, so the position is looked up when the effect needs it and not fixed
      // at the time of the event.
      getMuzzlePos: () => units.getUnitMuzzleWorldPosition(casterId),
      isProjectileLaunch: isProjectileCastSlot(heroId, slot, reach),
    });
  }

  private showLaunch({ missileId, ownerId, x, y, angle }: WireMissileSpawnEvent): void {
    const { vfx, session } = this.client;
    const missile = session.projectiles.get(missileId);
    // Noted at once and even if the owner is out of sight. A hit can arrive before the next frame,
    // and its impact is requested by the missile's id alone.
    if (missile) vfx.noteMissile(missile);
    const owner = this.seen(ownerId);
    if (owner?.kind === 'minion') vfx.spawnMinionMissileLaunch(x, y, angle, owner.subType, owner.team);
    else if (owner?.kind === 'turret') {
      // The second point lies one unit from the turret and serves only to give the direction: from
      // (100, 50) with angle 0 it is (101, 50).
      vfx.spawnTurretCastBurst(
        owner.x,
        owner.y,
        owner.x + Math.cos(angle),
        owner.y + Math.sin(angle),
        owner.team,
        owner.turretHeat ?? 0,
      );
    }
  }

  private showDeath({ victimId, x, y, flags }: WireKillEvent): void {
    const { vfx } = this.client;
    // Uses `findUnit` and not `seen`, because a victim may have left sight by now. Whether the
    // place may be shown is decided by the event's own position and flags.
    const victim = this.client.findUnit(victimId);
    if (victim?.kind !== 'hero' || isKillPositionHidden(x, y, flags)) return;
    // Friend and enemy are relative to the viewer's team, so the same death has different colours
    // for the two sides.
    vfx.spawnDeathBurst(x, y, vfx.stage.isHostile(victim.team) ? DEATH_HEX.enemy : DEATH_HEX.friend);
  }

  private showCollapse({ team, tier, x, y }: WireTowerDestroyEvent): void {
    // Each tier other than the inhibitor's collapses as a turret.
    const kind = tier === INHIBITOR_TIER ? 'inhibitor' : 'turret';
    this.client.vfx.spawnTowerCollapseVfx(x, y, teamFromCode(team), kind);
  }

  /** A monster's strength passes to the hero who killed it. */
  showCreatureFall({ kind, isEpic, templateIdx, x, y }: InterpolatedUnit, killerId: number): void {
    const { audio, vfx } = this.client;
    if (kind !== 'monster') return;
    // Drawn before the killer is looked at, so the monster's fall shows even if the killer is out
    // of sight or there is no buff to pass on.
    vfx.spawnDeathBurst(x, y, DEATH_HEX.neutral);
    const killer = this.seen(killerId);
    const blessing = isEpic ? EPIC_BLESSING : BLESSINGS.get(templateIdx);
    if (!blessing || killer?.kind !== 'hero') return;
    vfx.spawnBuffAcquireBurst(killer.x, killer.y, blessing[0], blessing[1], isEpic);
    audio.playSfx('buff_acquire', killer);
  }

  private seen(unitId: number): InterpolatedUnit | undefined {
    const unit = this.client.findUnit(unitId);
    return unit?.visible ? unit : undefined;
  }
}

function shieldTypeOf(healFlags: number): ShieldType {
  // Magic is tested first and wins if both flags are set; with neither, the shield counts as
  // universal.
  if (healFlags & HealFlags.SHIELD_MAGIC) return 'magic';
  return healFlags & HealFlags.SHIELD_PHYSICAL ? 'physical' : 'universal';
}
