/*
 * Draws what a hit looks like. HitEffects.show receives the event with its units already looked
 * up, packs them into a Hit, and first shows the attacker's blow or the fountain's laser. Then
 * showByFlags draws blocks, shields, burns and the like, and returns false to leave an ordinary
 * hit to showMark. Two paces limit how often effects repeat, and the plate count last seen on each
 * turret is kept to notice when one falls.
 */
import { getHeroVfxProfile } from '#client/effects/heroes/hero-effect-profiles';
import { EffectPace } from '#client/game-client/events/effect-pace';
import type { GameClient } from '#client/game-client/game-client';
import { minionTypeFromSubtype } from '#core/catalogs/minion-skins';
import { clamp, isWithin } from '#core/kernel/geometry';
import { getFountainRadius } from '#core/map/fountain';
import { enemyTeam } from '#core/model/basics';
import { LARGE_MINIONS } from '#core/model/minions';
import type { WireHitEvent } from '#shared/projection/combat-events';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { DamageFlags, WireDamageType, WireEventType } from '#shared/wire/wire-enums';

type Seen = InterpolatedUnit | undefined;

const FLASH_EVERY_SEC = 0.08;
/** One attack may hit many units, or the same unit twice, but its effect is only shown once in this time. */
const ATTACK_EFFECT_INTERVAL_SEC = 0.2;
/**
 * The event sounds and the critical attack animation use this limit too, so changing it moves the
 * line between melee and ranged there as well.
 */
export const MELEE_RANGE = 320;
const PLAIN_HIT_HEX = 0xd97706;
const FOUNTAIN_MARGIN = 150;

/** A hit has two effects: that of the attacker's weapon, and that on the unit that is hit. */
export class HitEffects {
  /**
   * Asked with the id of the unit that is hit, whereas attackPace is asked with that of the
   * attacker.
   */
  private readonly marks: EffectPace;
  private readonly attackPace: EffectPace;
  private readonly platesByTurret = new Map<number, number>();

  constructor(private readonly client: GameClient) {
    this.marks = new EffectPace(client, FLASH_EVERY_SEC);
    this.attackPace = new EffectPace(client, ATTACK_EFFECT_INTERVAL_SEC);
  }

  show(event: WireHitEvent, target: Seen, source: Seen): void {
    if (!target) return;
    const isCrit = event.type === WireEventType.Crit;
    const hit = {
      target,
      source,
      isCrit,
      damageType: event.damageType,
      flags: isCrit ? DamageFlags.AUTO_ATTACK : event.flags,
    };
    // A tick of lasting damage is no new blow, so it shows only the effect on the target.
    if (!(hit.flags & DamageFlags.DOT)) {
      if (source) this.showAttack(hit, source);
      else if (event.sourceId === 0 && event.damageType === WireDamageType.True)
        this.showFountainLaser(target);
    }
    // showByFlags must come first, as it asks the same pace for the effects it limits. Crits are
    // shown even when the pace refuses.
    if (!this.showByFlags(hit) && (this.marks.allows(target.id) || isCrit)) this.showMark(hit);
  }

  reset(): void {
    // The next hit on a turret then starts from its current count, instead of being compared with
    // an outdated one.
    this.platesByTurret.clear();
  }

  /** Ranged attackers are shown by their missiles. */
  private showAttack({ target, flags, isCrit }: Hit, source: InterpolatedUnit): void {
    const { vfx } = this.client;
    const { id, kind, heroId, x, y, attackRange = 0 } = source;
    const isSwing = kind === 'hero' && flags & DamageFlags.AUTO_ATTACK && attackRange <= MELEE_RANGE;
    // The pace is asked last, so that only attackers with an effect to show are put to it.
    if (!(isSwing || kind === 'monster' || kind === 'minion') || !this.attackPace.allows(id)) return;
    if (kind === 'monster') vfx.spawnMonsterAttackVfx(source.templateIdx, x, y, target.x, target.y);
    else if (kind === 'minion')
      vfx.spawnMinionAttackVfx(source.subType, x, y, target.x, target.y, source.team);
    else if (heroId) {
      const angle = Math.atan2(target.y - y, target.x - x);
      const radiusM = meleeSlashRadiusM(attackRange);
      vfx.spawnAttackSlash({ unitId: id, heroId, coreX: x, coreY: y, angle, radiusM, isCrit });
    }
  }

  /**
   * No event names the fountain; its hits are recognised as true damage without a source to a unit inside
   * it.
   */
  private showFountainLaser(target: InterpolatedUnit): void {
    // A neutral unit has no enemy team, and so no fountain to be hit by.
    if (target.team === 'neutral') return;
    const { vfx, mapScene } = this.client;
    const team = enemyTeam(target.team);
    const fountain = mapScene.riftMap.fountain[team];
    if (!isWithin(target, fountain, getFountainRadius(mapScene.riftMap) + FOUNTAIN_MARGIN)) return;
    vfx.spawnFountainLaserVfx(fountain.x, fountain.y, target.x, target.y, team === 'blue');
  }

  /** Returns false for an ordinary hit. */
  private showByFlags({ target, source, flags, damageType }: Hit): boolean {
    const { vfx } = this.client;
    const { id, x, y, shieldType } = target;
    const special = flags & DamageFlags.SPECIAL_MASK;
    const kind = flags & DamageFlags.KIND_MASK;
    if (!special && !kind && !(flags & DamageFlags.SHIELD_ABSORB)) return false;
    // Blocks and the elder execution are drawn without asking the pace, so a hit shortly before
    // cannot suppress them.
    if (special === DamageFlags.SPELL_BLOCK) vfx.spawnSpellBlockBurst(x, y);
    else if (!special && kind === DamageFlags.EXECUTE) {
      // An item executes as well, without the elder dragon's lightning.
      if (!source?.buffs?.some(({ key }) => key === 'buff_elder')) return false;
      vfx.spawnElderExecuteVfx(x, y, source.x, source.y);
    } else if (special === DamageFlags.MISS || !this.marks.allows(id)) return true;
    else if (special === DamageFlags.INVULNERABLE) vfx.spawnInvulnClang(x, y);
    else if (flags & DamageFlags.SHIELD_ABSORB)
      vfx.spawnShieldHitSpark(x, y, shieldType === 'none' ? 'universal' : shieldType);
    else if (kind === DamageFlags.BURN) vfx.spawnBurnTickSparks(x, y, damageType === WireDamageType.True);
    else if (kind === DamageFlags.POISON) vfx.spawnPoisonTickSparks(x, y);
    // Also reached when nothing was drawn, so that a special hit is not replaced by an ordinary
    // mark.
    return true;
  }

  private showMark({ target, source, isCrit, damageType }: Hit): void {
    const { vfx } = this.client;
    const { x, y, kind, team, subType } = target;
    const isMinionHit = source?.kind === 'minion';
    if (kind === 'turret' || kind === 'inhibitor' || kind === 'nexus') {
      const from = { isMinionHit, hitFromCoreX: source?.x, hitFromCoreY: source?.y };
      // Asked only for marks that the pace lets through. A plate lost in a hit that was held back
      // is noticed at the next one shown, because the stored count has not changed.
      const hasLostPlate = this.hasLostPlate(target);
      if (hasLostPlate) this.client.audio.playSfx('turret_plate_fall', target);
      vfx.spawnTurretHitDebris(x, y, team, hasLostPlate ? 'plate' : 'light', kind, from);
      return;
    }
    // Attacks and missiles of all others have their own hit effect.
    if (source && source.kind !== 'hero' && source.kind !== 'summon') return;
    const colorHex = source?.kind === 'hero' ? getHeroVfxProfile(source.heroId).color : PLAIN_HIT_HEX;
    const isMagic = damageType === WireDamageType.Magic;
    if (kind === 'minion') {
      const isHeavyMinion = LARGE_MINIONS.has(minionTypeFromSubtype(subType));
      vfx.spawnMinionHitImpact(x, y, colorHex, { isCrit, isMagic, isHeavyMinion });
    } else vfx.spawnHitImpact(x, y, colorHex, isCrit, isMagic);
  }

  /** A living turret still has its last plate, unless time has taken all of them. */
  private hasLostPlate({ id, turretPlates = 0 }: InterpolatedUnit): boolean {
    // The first hit compares the count with itself and reports nothing. After that, going from 3
    // to 2 reports a lost plate, but going from 1 to 0 does not.
    const before = this.platesByTurret.get(id) ?? turretPlates;
    this.platesByTurret.set(id, turretPlates);
    return turretPlates < before && turretPlates > 0;
  }
}

export function meleeSlashRadiusM(attackRange: number): number {
  // A range of 125 gives 1.75. Short ranges are raised to 1.65, and the melee limit of 320 would
  // give 3.7 but is cut to 2.65.
  return clamp(attackRange / 100 + 0.5, 1.65, 2.65);
}

/**
 * One hit as the private methods share it. For crits, flags holds just the auto attack flag that
 * show puts there.
 */
interface Hit {
  target: InterpolatedUnit;
  source: Seen;
  isCrit: boolean;
  damageType: number;
  flags: number;
}
