import type { Team, Vec2 } from '#core/model/basics';

/**
 * One bit per type of crowd control. Bits 0 to 22 travel unchanged in the status
 * flags of the wire format, so the values are fixed.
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
  /** Names the effect instance, so that its owner can refresh and remove it. */
  key?: string;
  /** Simulation time in seconds; a refresh keeps it. */
  appliedAt: number;
  /** Infinity: lasts until removed. */
  expiresAt: number;
  /** Slow: share of movement speed lost. Cripple: share of attack speed lost. */
  magnitude: number;
  /** Belongs to an area that holds the unit: never shortened, never cleansed. */
  isZone?: boolean;
  /** True sight that an enemy put on the unit. */
  isDebuff?: boolean;
  /** Stealth; absent counts as "invisibility". */
  stealthKind?: 'invisibility' | 'camouflage';
  originPos?: Vec2;
  /** Suppression: the unit whose channel holds it. */
  channelSourceId?: number;
  /** Extra damage taken while it lasts: 0.1 for 10 %. */
  damageAmp?: number;
  /** Present: `damageAmp` counts only for damage from that unit. */
  damageAmpSourceId?: number;
  /** Price of the unit's own skill: passes slow immunity, resistance and tenacity. */
  isSelfSlow?: boolean;
  /** A cleanse removes the entry whatever its type. */
  isSpellDebuff?: boolean;
}

/** What a caller asks `applyCc` for. */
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

/** What takes a unit out of the fight: nothing but a few special actions get through. */
const INCAPACITATING = [...HARD, ...DISPLACEMENT, 'stasis'] as const;

/** The rules of crowd control: for each, the types that it holds for. */
const CC_RULES = {
  /** Does not land on an unstoppable unit. */
  blockedByUnstoppable: [...HARD_BUT_SUPPRESSION, ...DISPLACEMENT, 'root'],
  /** The victim's tenacity shortens it. */
  affectedByTenacity: [...HARD_BUT_SUPPRESSION, ...SOFT],
  cleansableByCleanse: [...HARD_BUT_SUPPRESSION, ...SOFT],
  cleansableByQss: [...HARD, ...SOFT],

  // A polymorphed unit walks slowly; a taunted one attacks its taunter.
  blocksMove: [...INCAPACITATING.filter((type) => type !== 'polymorph'), 'root'],
  blocksAttack: [...INCAPACITATING.filter((type) => type !== 'taunt'), 'disarm'],
  blocksCast: [...INCAPACITATING, 'silence'],
  /** Forbids mobility skills, on top of what forbids every cast. */
  blocksDash: ['root', 'grounded'],
  blocksFormSwitch: INCAPACITATING,
  blocksFlash: [...INCAPACITATING, 'root', 'grounded'],
  blocksStasisActive: INCAPACITATING,
  blocksCleanseSpell: ['suppression', 'stasis', ...DISPLACEMENT],
  blocksSmite: ['suppression', 'stasis'],
  /** Forbids the summoner spells without a rule of their own. */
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
/** Units under it are shown as disabled. */
export const CC_MASK_DISABLING =
  CC_FLAGS.stun |
  CC_FLAGS.freeze |
  CC_FLAGS.sleep |
  CC_MASK_DISPLACEMENT |
  CC_FLAGS.suppression |
  CC_FLAGS.stasis;
/** Units under it never play the run animation. */
export const CC_MASK_IMMOBILIZING = CC_MASK_DISABLING | CC_FLAGS.root;

/** Whoever has one of these can neither be helped nor hit. */
export const CC_MASK_UNREACHABLE = CC_FLAGS.untargetable | CC_FLAGS.stasis;

/** What the questions below look at: only the mask, never the list of entries. */
export interface CcState {
  alive: boolean;
  ccMask: number;
}

/** To be called after every change of `ccs`, before anyone asks a question below. */
export function rebuildCcMask(unit: { ccs: readonly CcEntry[]; ccMask: number }): void {
  let mask = 0;
  for (let i = 0; i < unit.ccs.length; i++) mask |= CC_FLAGS[(unit.ccs[i] as CcEntry).type];
  unit.ccMask = mask;
}

export function hasCc(unit: { ccMask: number }, type: CcType): boolean {
  return (unit.ccMask & CC_FLAGS[type]) !== 0;
}

/** Whether others can neither aim at the unit, hit it nor bump into it. */
export function isOutOfPlay(unit: { ccMask: number }): boolean {
  return (unit.ccMask & CC_MASK_UNREACHABLE) !== 0;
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

/** For the summoner spells that have no question of their own. */
export function canUseTacticalSpells(unit: CcState): boolean {
  return unit.alive && (unit.ccMask & CC_MASK_BLOCKS_TACTICAL_SPELLS) === 0;
}

/** Whether immunities, spell shields and cleanses answer to the type. */
export function isHostileCc(type: CcType): boolean {
  return (CC_FLAGS[type] & CC_MASK_HOSTILE) !== 0;
}

/** The bits of all types whose definition meets the predicate; for building masks. */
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
