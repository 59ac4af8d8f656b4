import type { Team, Vec2 } from '#core/model/basics';

/**
 * One bit per type of crowd control. The values are fixed, because bits 0 to 22 are sent unchanged in the
 * status flags of the network format.
 */
export const CC_FLAGS = {
  stun: 1 << 0,
  freeze: 1 << 1,
  root: 1 << 2,
  slow: 1 << 3,
  cripple: 1 << 4,
  silence: 1 << 5,
  disarm: 1 << 6,
  blind: 1 << 7,
  polymorph: 1 << 8,
  taunt: 1 << 9,
  fear: 1 << 10,
  charm: 1 << 11,
  sleep: 1 << 12,
  airborne: 1 << 13,
  knockback: 1 << 14,
  pull: 1 << 15,
  suppression: 1 << 16,
  grounded: 1 << 17,
  nearsight: 1 << 18,
  stasis: 1 << 19,
  invulnerable: 1 << 20,
  untargetable: 1 << 21,
  spell_shield: 1 << 22,
  stealth: 1 << 23,
  true_sight: 1 << 24,
} as const;

export type CcType = keyof typeof CC_FLAGS;

/** "hard", "displacement" and "soft" control is hostile; the other two are not. */
export type CcCategory = 'hard' | 'displacement' | 'soft' | 'protection' | 'sight';

export interface CcDefinition extends Readonly<Record<CcRule, boolean>> {
  readonly type: CcType;
  readonly bit: number;
  readonly category: CcCategory;
}

/** One timed state on a unit. A unit's `ccs` holds them in the order of creation. */
export interface CcEntry {
  id: number;
  type: CcType;
  /** The unit that applied it: another one, the unit itself, or 0 for none. */
  sourceId: number;
  /** Absent for neutral sources. */
  sourceTeam?: Team;
  /** Identifies the effect, so that its source can refresh and remove it. */
  key?: string;
  /** Simulation time in seconds; a refresh keeps it. */
  appliedAt: number;
  /** Infinity means until it is removed. */
  expiresAt: number;
  /** Slow: share of movement speed lost. Cripple: share of attack speed lost. */
  magnitude: number;
  /** The effect of an area the unit is in: it cannot be shortened or cleansed. */
  isZone?: boolean;
  /** True sight that an enemy put on the unit. */
  isDebuff?: boolean;
  /** Stealth; absent counts as "invisibility". */
  stealthKind?: 'invisibility' | 'camouflage';
  originPos?: Vec2;
  /** For suppression: the unit whose channel causes it. */
  channelSourceId?: number;
  /** Extra damage taken while it lasts: 0.1 for 10 %. */
  damageAmp?: number;
  /** If set, `damageAmp` applies only to damage from that unit. */
  damageAmpSourceId?: number;
  /** The cost of the unit's own skill: ignores slow immunity, resistance and tenacity. */
  isSelfSlow?: boolean;
  /** Removed by every cleanse, whatever its type. */
  isSpellDebuff?: boolean;
}

/** Arguments of `applyCc`. */
export interface CcRequest extends Partial<Omit<CcEntry, 'id' | 'type' | 'appliedAt' | 'expiresAt'>> {
  type: CcType;
  /** Seconds; absent or infinite makes the entry permanent. */
  duration?: number;
  /** Comes from an enemy's ability, so a spell shield may absorb it. */
  fromEnemyAbility?: boolean;
}

const HARD = [
  'stun',
  'freeze',
  'sleep',
  'polymorph',
  'taunt',
  'fear',
  'charm',
  'suppression',
] as const satisfies CcType[];
const DISPLACEMENT = ['airborne', 'knockback', 'pull'] as const satisfies CcType[];
const SOFT = [
  'root',
  'slow',
  'cripple',
  'silence',
  'disarm',
  'blind',
  'grounded',
  'nearsight',
] as const satisfies CcType[];

const HARD_BUT_SUPPRESSION = HARD.filter((type) => type !== 'suppression');

/** Prevents a unit from doing anything except a few special actions. */
const INCAPACITATING = [...HARD, ...DISPLACEMENT, 'stasis'] as const;

/** For each rule, the types of crowd control that it applies to. */
const CC_RULES = {
  /** Has no effect on an unstoppable unit. */
  blockedByUnstoppable: [...HARD_BUT_SUPPRESSION, ...DISPLACEMENT, 'root'],
  /** The victim's tenacity shortens it. */
  affectedByTenacity: [...HARD_BUT_SUPPRESSION, ...SOFT],
  cleansableByCleanse: [...HARD_BUT_SUPPRESSION, ...SOFT],
  cleansableByQss: [...HARD, ...SOFT],

  // Polymorphed units can still walk slowly, and taunted ones walk to their taunter.
  blocksMove: [...INCAPACITATING.filter((type) => type !== 'polymorph'), 'root'],
  blocksAttack: [...INCAPACITATING.filter((type) => type !== 'taunt'), 'disarm'],
  blocksCast: [...INCAPACITATING, 'silence'],
  /** Prevents mobility skills, in addition to everything that prevents casting. */
  blocksDash: ['root', 'grounded'],
  blocksFormSwitch: INCAPACITATING,
  blocksFlash: [...INCAPACITATING, 'root', 'grounded'],
  blocksStasisActive: INCAPACITATING,
  blocksCleanseSpell: ['suppression', 'stasis', ...DISPLACEMENT],
  blocksSmite: ['suppression', 'stasis'],
  /** Prevents summoner spells that have no rule of their own. */
  blocksTacticalSpells: INCAPACITATING,

  interruptsCastWindup: [...INCAPACITATING, 'silence'],
  interruptsChannel: [...INCAPACITATING, 'silence'],
  interruptsRecall: [...INCAPACITATING, 'silence', 'root'],
  interruptsDash: [...INCAPACITATING, 'root'],
} as const satisfies Record<string, readonly CcType[]>;

export type CcRule = keyof typeof CC_RULES;

export const CC_DEFINITIONS: Readonly<Record<CcType, CcDefinition>> = buildDefinitions();

export const CC_MASK_BLOCKS_MOVE = ccMaskWhere((cc) => cc.blocksMove);
export const CC_MASK_BLOCKS_ATTACK = ccMaskWhere((cc) => cc.blocksAttack);
export const CC_MASK_BLOCKS_CAST = ccMaskWhere((cc) => cc.blocksCast);
export const CC_MASK_BLOCKS_CAST_EXCEPT_SILENCE = ccMaskWhere((cc) => cc.blocksCast && cc.type !== 'silence');
export const CC_MASK_BLOCKS_DASH = ccMaskWhere((cc) => cc.blocksDash);
export const CC_MASK_BLOCKS_FORM_SWITCH = ccMaskWhere((cc) => cc.blocksFormSwitch);
export const CC_MASK_BLOCKS_FLASH = ccMaskWhere((cc) => cc.blocksFlash);
export const CC_MASK_BLOCKS_STASIS_ACTIVE = ccMaskWhere((cc) => cc.blocksStasisActive);
export const CC_MASK_BLOCKS_CLEANSE_SPELL = ccMaskWhere((cc) => cc.blocksCleanseSpell);
export const CC_MASK_BLOCKS_SMITE = ccMaskWhere((cc) => cc.blocksSmite);
export const CC_MASK_BLOCKS_TACTICAL_SPELLS = ccMaskWhere((cc) => cc.blocksTacticalSpells);

const CC_MASK_HOSTILE = ccMaskWhere((cc) => cc.category !== 'protection' && cc.category !== 'sight');
export const CC_MASK_DISPLACEMENT = CC_FLAGS.airborne | CC_FLAGS.knockback | CC_FLAGS.pull;
/** Units under it neither act nor turn, and are shown as disabled. */
export const CC_MASK_DISABLING =
  CC_FLAGS.stun |
  CC_FLAGS.freeze |
  CC_FLAGS.sleep |
  CC_MASK_DISPLACEMENT |
  CC_FLAGS.suppression |
  CC_FLAGS.stasis;
/** Units under it never play the run animation. */
export const CC_MASK_IMMOBILIZING = CC_MASK_DISABLING | CC_FLAGS.root;

/** Units with one of these can be neither helped nor hit. */
export const CC_MASK_UNREACHABLE = CC_FLAGS.untargetable | CC_FLAGS.stasis;

/** The functions below use only the mask, never the list of entries. */
export interface CcState {
  alive: boolean;
  ccMask: number;
}

/** Must be called after every change of `ccs`, before any of the functions below. */
export function rebuildCcMask(unit: { ccs: readonly CcEntry[]; ccMask: number }): void {
  let mask = 0;
  for (let i = 0; i < unit.ccs.length; i++) mask |= CC_FLAGS[(unit.ccs[i] as CcEntry).type];
  unit.ccMask = mask;
}

export function hasCc(unit: { ccMask: number }, type: CcType): boolean {
  return (unit.ccMask & CC_FLAGS[type]) !== 0;
}

/** Whether others can neither target nor hit the unit, nor collide with it. */
export function isOutOfPlay(unit: { ccMask: number }): boolean {
  return (unit.ccMask & CC_MASK_UNREACHABLE) !== 0;
}

/** Whether anybody can aim at the unit or strike it now. */
export function isTargetable(unit: CcState & { selectable: boolean }): boolean {
  return unit.alive && unit.selectable && !isOutOfPlay(unit);
}

export function isImmobilized(unit: CcState): boolean {
  return !unit.alive || (unit.ccMask & CC_MASK_IMMOBILIZING) !== 0;
}

export function canMove(unit: CcState): boolean {
  return unit.alive && (unit.ccMask & CC_MASK_BLOCKS_MOVE) === 0;
}

export function canAttack(unit: CcState): boolean {
  return unit.alive && (unit.ccMask & CC_MASK_BLOCKS_ATTACK) === 0;
}

/** Whether crowd control lets the unit cast a skill with these properties. */
export function canCast(
  unit: CcState,
  isMobility = false,
  castableWhileCc = false,
  castableWhileSilenced = false,
): boolean {
  const mask = unit.ccMask;
  if (!unit.alive || (mask & (CC_FLAGS.stasis | CC_FLAGS.suppression)) !== 0) return false;
  if (castableWhileCc) return (mask & CC_MASK_DISPLACEMENT) === 0;
  const blocked = castableWhileSilenced ? CC_MASK_BLOCKS_CAST_EXCEPT_SILENCE : CC_MASK_BLOCKS_CAST;
  if ((mask & blocked) !== 0) return false;
  return !isMobility || (mask & CC_MASK_BLOCKS_DASH) === 0;
}

export function canSwitchForm(unit: CcState): boolean {
  return unit.alive && (unit.ccMask & CC_MASK_BLOCKS_FORM_SWITCH) === 0;
}

export function canFlash(unit: CcState): boolean {
  return unit.alive && (unit.ccMask & CC_MASK_BLOCKS_FLASH) === 0;
}

export function canUseStasisActive(unit: CcState): boolean {
  return unit.alive && (unit.ccMask & CC_MASK_BLOCKS_STASIS_ACTIVE) === 0;
}

export function canUseCleanseSpell(unit: CcState): boolean {
  return unit.alive && (unit.ccMask & CC_MASK_BLOCKS_CLEANSE_SPELL) === 0;
}

export function isAliveOutsideStasis(unit: CcState): boolean {
  return unit.alive && (unit.ccMask & CC_FLAGS.stasis) === 0;
}

export function canSmite(unit: CcState): boolean {
  return unit.alive && (unit.ccMask & CC_MASK_BLOCKS_SMITE) === 0;
}

/** For summoner spells that have no function of their own. */
export function canUseTacticalSpells(unit: CcState): boolean {
  return unit.alive && (unit.ccMask & CC_MASK_BLOCKS_TACTICAL_SPELLS) === 0;
}

/** Whether the type is affected by immunities, spell shields and cleanses. */
export function isHostileCc(type: CcType): boolean {
  return (CC_FLAGS[type] & CC_MASK_HOSTILE) !== 0;
}

/** The bits of all types that match the predicate. */
export function ccMaskWhere(predicate: (definition: CcDefinition) => boolean): number {
  let mask = 0;
  for (const definition of Object.values(CC_DEFINITIONS)) {
    if (predicate(definition)) mask |= definition.bit;
  }
  return mask;
}

function buildDefinitions(): Record<CcType, CcDefinition> {
  const definitions: Partial<Record<CcType, CcDefinition>> = {};
  for (const type of Object.keys(CC_FLAGS) as CcType[]) {
    const rules = {} as Record<CcRule, boolean>;
    for (const rule of Object.keys(CC_RULES) as CcRule[]) {
      rules[rule] = (CC_RULES[rule] as readonly CcType[]).includes(type);
    }
    definitions[type] = { type, bit: CC_FLAGS[type], category: categoryOf(type), ...rules };
  }
  return definitions as Record<CcType, CcDefinition>;
}

function categoryOf(type: CcType): CcCategory {
  const isIn = (list: readonly CcType[]) => list.includes(type);
  if (isIn(HARD)) return 'hard';
  if (isIn(DISPLACEMENT)) return 'displacement';
  if (isIn(SOFT)) return 'soft';
  return type === 'stealth' || type === 'true_sight' ? 'sight' : 'protection';
}
