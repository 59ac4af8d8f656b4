/*
 * Plays an effect from nothing but its name and a loose set of options. The options are first
 * completed into a cue with a map position, a scene point and a direction, and the table entry for
 * the name then turns that cue into calls on the effect system. Where an effect needs a second
 * point, such as a shooter, the entries derive it from fixed offsets or from the cue's direction.
 * One running number, cycleIndex, selects teams and variants, so stepping it walks through the
 * variants of an effect.
 */
import { Vector3 } from 'three';
import { LIBRARY_REACH } from '#client/effects/heroes/hero-look';
import { aheadOf, type LibraryCue, type LibraryEffectOptions } from '#client/effects/system/effect-keys';
import { groundPoint } from '#client/effects/system/effect-stage';
import { ALLY_DEATH_HEX } from '#client/effects/system/life-moments';
import type { CcOnsetKind } from '#client/effects/system/one-shot-effects';
import type { VfxSystem } from '#client/effects/system/vfx-system';
import { deriveDeepColor } from '#client/effects/toolkit/effect-material';
import { DEFAULT_HERO_ID } from '#core/model/hero-definition';
import { ULTIMATE_SLOT } from '#core/model/unit-command';

/** All effects by name, for callers that need not know how they are drawn. */

export type LibraryEffectKey = keyof typeof LIBRARY;

/**
 * Each entry gets a completed cue, so it can rely on position, angle, shield type, hero and cycle
 * index being set.
 */
type Play = (vfx: VfxSystem, cue: LibraryCue) => void;

export function dispatchLibraryEffect(
  vfx: VfxSystem,
  key: LibraryEffectKey,
  options: LibraryEffectOptions,
): void {
  // The own-property test makes an unknown name do nothing, and keeps inherited names such as
  // toString from being called as effects.
  if (Object.hasOwn(LIBRARY, key)) LIBRARY[key](vfx, resolveCue(options));
}

function resolveCue(options: LibraryEffectOptions): LibraryCue {
  const {
    coreX,
    coreY,
    yaw = 0,
    shieldType = 'universal',
    heroId = DEFAULT_HERO_ID,
    cycleIndex = 0,
  } = options;
  // Both coordinates are needed. With just one, the position is taken from the scene values
  // instead.
  const isOnMap = coreX !== undefined && coreY !== undefined;
  const point = isOnMap ? groundPoint(coreX, coreY) : new Vector3();
  // Each scene coordinate overrides its own axis only, so a caller can give a map position and
  // change just the height.
  point.set(options.x ?? point.x, options.y ?? point.y, options.z ?? point.z);
  // The inverse of the map conversion: 100 units per metre, with map y running against scene z.
  // The point x = 2, z = -3 becomes 200, 300.
  const place = isOnMap ? { coreX, coreY } : { coreX: 100 * point.x, coreY: -100 * point.z };
  // A yaw of 0 faces positive z in the scene, which is negative y on the map, so the angle is -90
  // degrees. A yaw of 90 degrees gives an angle of 0, along positive x.
  const angle = Math.atan2(-Math.cos(yaw), Math.sin(yaw));
  // The completed values come after the spread, so they win over options that were passed as
  // undefined.
  return { ...options, ...place, point, yaw, angle, shieldType, heroId, cycleIndex };
}

/** The id for attacks and skills that do not belong to a unit. */
const NO_UNIT = 9001;
const MINION = { cannon: 2, super: 3, mage: 7 };

/**
 * Checked with satisfies rather than a type annotation, so the exact names survive and
 * LibraryEffectKey can be derived from them. The helpers called while it is built are function
 * declarations, which is why they may stand further down.
 */
const LIBRARY = {
  heal_active: (vfx, c) => vfx.spawnHealEffect(...at(c), c.radiusScale, c.anchorUnitId),
  // Strong unless the caller asks for the subtle form. The whole cue is passed along as well.
  heal_regen_strong: (vfx, c) => vfx.spawnHealRegenPulse(...at(c), !c.subtle, c),
  heal_summoner: spell('s_heal'),
  mana_restore: (vfx, c) => vfx.spawnManaRestoreBurst(...at(c), c.wide),
  vamp_siphon: (vfx, c) => vfx.spawnVampSiphonBurst(...at(c)),
  shield_barrier: (vfx, c) => vfx.spawnShieldGainBurst(...at(c), c.shieldType),
  combat_shield_hit: (vfx, c) => vfx.spawnShieldHitSpark(...at(c), c.shieldType),
  combat_shield_break: (vfx, c) => vfx.spawnShieldBreakBurst(...at(c), c.shieldType),
  combat_spell_block: (vfx, c) => vfx.spawnSpellBlockBurst(...at(c)),
  combat_invuln_clang: (vfx, c) => vfx.spawnInvulnClang(...at(c)),
  buff_haste(
    { stage },
    { point: { x, y, z }, colorHex = 0x22d3ee, secondaryColorHex = 0xe0f2fe, radiusScale },
  ) {
    stage.particlesNear(x, z)?.emitHasteBurst(x, y, z, colorHex, secondaryColorHex, radiusScale);
  },
  cleanse: spell('s_cleanse'),

  cc_stun: onset('stun'),
  cc_fear: onset('fear'),
  cc_taunt: onset('taunt'),
  cc_charm: onset('charm'),
  cc_silence: onset('silence'),
  cc_polymorph: onset('polymorph'),
  cc_knockup: (vfx, c) => vfx.spawnKnockupVfx(...at(c)),
  cc_root: (vfx, c) => vfx.spawnRootBurst(...at(c)),
  cc_slow: (vfx, c) => vfx.spawnSlowBurst(...at(c), c.radiusScale ?? 1.15),
  cc_frozen: (vfx, c) => vfx.spawnFreezeBurst(...at(c)),
  // The subtle form is a single tick of sparks, while the full form replays the summoner spell.
  // The exhaust entry makes the same choice.
  dot_burn: (vfx, c) =>
    c.subtle ? vfx.spawnBurnTickSparks(...at(c), c.isTrueDamage) : spell('s_ignite')(vfx, c),
  dot_poison: (vfx, c) => vfx.spawnPoisonTickSparks(...at(c)),
  debuff_exhaust: (vfx, c) =>
    c.subtle ? vfx.spawnWeakenBurst(...at(c), 'exhaust') : spell('s_exhaust')(vfx, c),
  debuff_shred: (vfx, c) => vfx.spawnWeakenBurst(...at(c), 'shred'),
  debuff_grievous: (vfx, c) => vfx.spawnWeakenBurst(...at(c), 'grievous'),
  debuff_cripple: (vfx, c) => vfx.spawnWeakenBurst(...at(c), 'cripple'),

  hit_normal: (vfx, c) => vfx.spawnHitImpact(...at(c), c.colorHex ?? 0xd97706, false, c.isMagic),
  hit_crit: (vfx, c) => vfx.spawnHitImpact(...at(c), c.colorHex ?? 0xdc2626, true, c.isMagic),
  // Without a given source, the flash is assumed to start 220 map units behind the cue.
  spell_flash: (vfx, c) => vfx.spawnSummonerSpellVfx('s_flash', ...at(c), ...sourceOf(c, 220)),
  spell_smite: spell('s_smite'),
  event_levelup: (vfx, c) => vfx.spawnLevelUpPillar(...at(c)),
  event_death: (vfx, c) => vfx.spawnDeathBurst(...at(c), c.colorHex ?? ALLY_DEATH_HEX),
  event_elder_execute: (vfx, c) => vfx.spawnElderExecuteVfx(...at(c), ...sourceOf(c, LIBRARY_REACH)),

  hero_aa: attack(false),
  hero_crit: attack(true),
  hero_q: skill(0),
  hero_w: skill(1),
  hero_e: skill(2),
  hero_r: skill(ULTIMATE_SLOT),
  hero_dash_puddle: (vfx, c) => vfx.spawnDashTrail(...at(c), c.colorHex ?? 0x1fb7ce),

  turret_bolt_hit(vfx, c) {
    // The shot comes from a fixed offset. Team and variant both follow cycleIndex, so blue always
    // pairs with variants 0 and 2, and red with 1 and 3.
    vfx.spawnTurretCastBurst(...at(c, -360, 240), ...at(c), teamOf(c), c.cycleIndex % 4);
    vfx.spawnTurretImpactBurst(...at(c), teamOf(c), c.cycleIndex % 4);
  },
  turret_debris_wisp(vfx, c) {
    const [hitFromCoreX, hitFromCoreY] = at(c, -220, 160);
    vfx.spawnTurretHitDebris(...at(c), teamOf(c), 'plate', 'turret', { hitFromCoreX, hitFromCoreY });
  },
  // Two teams and three structures share no common factor, so six steps show every pair: blue
  // turret, red inhibitor, blue nexus, red turret, blue inhibitor, red nexus.
  turret_collapse: (vfx, c) =>
    vfx.spawnTowerCollapseVfx(...at(c), teamOf(c), pick(c, ['turret', 'inhibitor', 'nexus'])),
  fountain_laser: (vfx, c) => vfx.spawnFountainLaserVfx(...at(c, -380, 260), ...at(c), teamOf(c) === 'blue'),
  boss_dragon_breath: (vfx, c) =>
    vfx.spawnMonsterAttackVfx(pick(c, [13, 15, 17, 18]), ...at(c, -320, 180), ...at(c)),
  boss_baron_zone: (vfx, c) => vfx.spawnMonsterAttackVfx(20, ...at(c, -340, 220), ...at(c)),
  dragon_soul_proc(vfx, { point: { x, y, z }, cycleIndex }) {
    // Remainders 0 and 2 raise a dome in their own colour, and 1 calls down lightning instead.
    const soul = cycleIndex % 3;
    vfx.stage.particlesNear(x, z)?.emitZoneEffectParticles(9100 + soul, 25 + soul, x, y, z, 2.8, 'spawn');
    if (soul === 0) vfx.spawnShockwaveDome(x, z, 0xea580c, 0.4, 3, 0.45, 0.62, y);
    else if (soul === 2) vfx.spawnShockwaveDome(x, z, 0x0284c7, 0.4, 3.2, 0.48, 0.56, y);
    else
      vfx.spawnSkyLightningStrike(x, z, y, 0x7e22ce, 0x67e8f9, deriveDeepColor(0x7e22ce).getHex(), 0.34, 6.2);
  },
  minion_combat_fx(vfx, c) {
    const from = at(c, -240, 120);
    // The fourth variant has no subtype: undefined stands for the heal, which must be tested first
    // because the other calls need a number.
    const subType = pick(c, [MINION.cannon, MINION.super, MINION.mage, undefined]);
    if (subType === undefined) vfx.spawnMinionHealVfx(...from, ...at(c), 'blue');
    else if (subType === MINION.super) vfx.spawnMinionAttackVfx(subType, ...from, ...at(c), teamOf(c));
    else {
      // Launch and impact are played together, since no missile flies between them here.
      vfx.spawnMinionMissileLaunch(...from, c.angle, subType, teamOf(c));
      vfx.spawnMinionMissileImpact(...at(c), subType, teamOf(c));
    }
  },

  // Placed ahead of the cue, so the marker does not lie under whoever stands there. An odd index
  // shows the attack-move version.
  order_move_ping: (vfx, c) => vfx.spawnMoveOrderPing(...aheadOf(c, 150), c.cycleIndex % 2 === 1),
  order_attack_lock: (vfx, c) => vfx.spawnAttackTargetPulse(...at(c), 78),
  world_tactical_ping: (vfx, c) => vfx.spawnWorldPing(...at(c, 150, -120), pick(c, [2, 3, 4, 6, 8, 1])),
  ward_place_fx: (vfx, c) =>
    vfx.spawnWardPlaceEffect(...at(c, 130, -110), pick(c, ['stealth', 'control', 'farsight'])),
  ward_destroy_fx: (vfx, c) =>
    vfx.spawnWardDestroyEffect(...at(c, 130, -110), pick(c, ['control', 'stealth', 'farsight'])),
} satisfies Record<string, Play>;

/**
 * Keeps the order in which the table is written, and needs the cast because Object.keys returns
 * plain strings.
 */
export const LIBRARY_EFFECT_KEYS = Object.keys(LIBRARY) as LibraryEffectKey[];

/**
 * The cue's position serves as both points of the spell.
 */
function spell(spellId: string): Play {
  return (vfx, c) => vfx.spawnSummonerSpellVfx(spellId, ...at(c), ...at(c));
}

function onset(kind: CcOnsetKind): Play {
  return (vfx, c) => vfx.spawnCcOnsetBurst(...at(c), kind);
}

function attack(isCrit: boolean): Play {
  return (vfx, cue) => {
    // The hero's own look goes first. A true result means it was drawn, and only otherwise does
    // the generic slash below appear.
    if (vfx.heroes.playLibraryAttack(cue, isCrit)) return;
    const { heroId, coreX, coreY, angle, anchorUnitId: unitId = NO_UNIT } = cue;
    vfx.spawnAttackSlash({ unitId, heroId, coreX, coreY, angle, radiusM: 1.95, isCrit });
  };
}

function skill(slot: number): Play {
  return (vfx, cue) => {
    if (vfx.heroes.playLibrarySkill(vfx, cue, slot)) return;
    const { heroId, skinId, angle, anchorUnitId: casterEntityId = NO_UNIT } = cue;
    const isUltimate = slot === ULTIMATE_SLOT;
    // An ultimate is centred on the caster, while other skills land LIBRARY_REACH ahead of it.
    const [coreX, coreY] = aheadOf(cue, isUltimate ? 0 : LIBRARY_REACH);
    const caster = { heroId, skinId, casterEntityId, casterCoreX: cue.coreX, casterCoreY: cue.coreY };
    vfx.spawnHeroAbilityVfx({ ...caster, team: 'blue', coreX, coreY, angle, slot, isUltimate });
  };
}

/** The cue's position on the map, with an optional offset. */
function at({ coreX, coreY }: LibraryCue, offX = 0, offY = 0): [x: number, y: number] {
  return [coreX + offX, coreY + offY];
}

function sourceOf(cue: LibraryCue, behind: number): [x: number, y: number] {
  // A negative distance steps backwards along the cue's direction. Each given source coordinate
  // replaces only its own half of the result.
  const [x, y] = aheadOf(cue, -behind);
  return [cue.sourceCoreX ?? x, cue.sourceCoreY ?? y];
}

function pick<const Variant>({ cycleIndex }: LibraryCue, variants: readonly Variant[]): Variant {
  // Wraps around, so index 7 with three variants gives the one at 1. The index must be a whole
  // number of at least 0, because a negative remainder would find nothing and the cast would hide
  // that.
  return variants[cycleIndex % variants.length] as Variant;
}

function teamOf(cue: LibraryCue): 'blue' | 'red' {
  return pick(cue, ['blue', 'red']);
}
