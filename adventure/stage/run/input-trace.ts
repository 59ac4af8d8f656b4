import { hypot } from '#core/kernel/deterministic-math';
import { SKILL_KEYS, type SkillKey } from '#core/model/basics';

/** What the player does in one tick. */
export interface StageInput extends StageInputExtras {
  /** The joystick's direction, each from -1 to 1. */
  moveX?: number;
  moveZ?: number;
  /** True as long as the player holds the attack button. */
  attack?: boolean;
  /** Only used by the simplified hero. */
  dodge?: boolean;
  /** Where a skill, spell or item is aimed, in metres. */
  aimX?: number;
  aimZ?: number;
  castSkill?: SkillKey;
  castSpellSlot?: 0 | 1;
  levelUpSkill?: SkillKey;
}

export interface StageInputExtras {
  targetId?: string;
  buyItemId?: string;
  sellItemSlot?: number;
  swapItemSlots?: [number, number];
  undoPurchase?: boolean;
  recall?: boolean;
  useItemSlot?: number;
}

/** Orders to the shop. Only one can be given at a time. */
export type ShopOrder = Pick<
  StageInputExtras,
  'buyItemId' | 'sellItemSlot' | 'swapItemSlots' | 'undoPurchase'
>;

/** One input and the number of ticks for which it did not change. Joystick and aim are in thousandths. */
export type StageInputRecord = [
  count: number,
  moveX: number,
  moveZ: number,
  actionBits: number,
  aimX: number | null,
  aimZ: number | null,
  extras?: StageInputExtras,
];

/** All inputs of a run. The server uses them to replay the same run. */
export type StageInputTrace = StageInputRecord[];

const STICK_DEAD_ZONE = 0.05;
const STEPS_PER_UNIT = 1000;
const ATTACK_BIT = 1;
const DODGE_BIT = 2;
const SKILL_SHIFT = 2;
const SPELL_SHIFT = 5;
const LEVEL_UP_SHIFT = 7;
const SPELL_SLOTS = [undefined, 0, 1] as const;

/** Whether the joystick is tilted beyond its dead zone. It only determines the direction, not the speed. */
export function isSteering({ moveX = 0, moveZ = 0 }: StageInput): boolean {
  return hypot(moveX, moveZ) > STICK_DEAD_ZONE;
}

/**
 * Returns the input as recorded. The run must use this result, never the original input, so that a replay
 * is identical.
 */
export function recordStageInput(trace: StageInputTrace, input: StageInput): StageInput {
  const record = encode(input);
  const last = trace.at(-1);
  if (last && isSameInput(last, record)) last[0]++;
  else trace.push(record);
  return decodeStageInput(record);
}

export function decodeStageInput([, moveX, moveZ, bits, aimX, aimZ, extras]: StageInputRecord): StageInput {
  return {
    ...extras,
    moveX: moveX / STEPS_PER_UNIT,
    moveZ: moveZ / STEPS_PER_UNIT,
    attack: (bits & ATTACK_BIT) !== 0,
    dodge: (bits & DODGE_BIT) !== 0,
    castSkill: SKILL_KEYS[((bits >> SKILL_SHIFT) & 7) - 1],
    castSpellSlot: SPELL_SLOTS[(bits >> SPELL_SHIFT) & 3],
    levelUpSkill: SKILL_KEYS[(bits >> LEVEL_UP_SHIFT) - 1],
    aimX: aimX === null ? undefined : aimX / STEPS_PER_UNIT,
    aimZ: aimZ === null ? undefined : aimZ / STEPS_PER_UNIT,
  };
}

function encode(input: StageInput): StageInputRecord {
  const { castSkill, castSpellSlot, useItemSlot } = input;
  const bits =
    (input.attack ? ATTACK_BIT : 0) |
    (input.dodge ? DODGE_BIT : 0) |
    (skillNumber(castSkill) << SKILL_SHIFT) |
    (((castSpellSlot ?? -1) + 1) << SPELL_SHIFT) |
    (skillNumber(input.levelUpSkill) << LEVEL_UP_SHIFT);
  const isAimed = castSkill !== undefined || castSpellSlot !== undefined || useItemSlot !== undefined;
  const record: StageInputRecord = [
    1,
    quantise(input.moveX) ?? 0,
    quantise(input.moveZ) ?? 0,
    bits,
    isAimed ? quantise(input.aimX) : null,
    isAimed ? quantise(input.aimZ) : null,
  ];
  const extras = extrasOf(input);
  if (Object.keys(extras).length > 0) record[6] = extras;
  return record;
}

function skillNumber(key: SkillKey | undefined): number {
  return key ? SKILL_KEYS.indexOf(key) + 1 : 0;
}

/** Gives only what JSON carries unchanged: no negative zero, nothing infinite. */
function quantise(value: number | undefined): number | null {
  const steps = Math.round((value ?? Number.NaN) * STEPS_PER_UNIT) + 0;
  return Number.isFinite(steps) ? steps : null;
}

/** The keys come in a fixed order, since extras are compared as text. */
function extrasOf(input: StageInput): StageInputExtras {
  const extras: StageInputExtras = {};
  if (input.targetId) extras.targetId = input.targetId;
  if (input.buyItemId) extras.buyItemId = input.buyItemId;
  if (input.sellItemSlot !== undefined) extras.sellItemSlot = input.sellItemSlot;
  if (input.swapItemSlots) extras.swapItemSlots = [...input.swapItemSlots];
  if (input.undoPurchase) extras.undoPurchase = true;
  if (input.recall) extras.recall = true;
  if (input.useItemSlot !== undefined) extras.useItemSlot = input.useItemSlot;
  return extras;
}

function isSameInput(a: StageInputRecord, b: StageInputRecord): boolean {
  for (let position = 1; position <= 5; position++) if (a[position] !== b[position]) return false;
  return JSON.stringify(a[6]) === JSON.stringify(b[6]);
}

// ---------------------------------------------------------------- traces from outside

const MAX_ID_LENGTH = 128;
const isId = (value: unknown) => typeof value === 'string' && value.length <= MAX_ID_LENGTH;
const isTrue = (value: unknown) => value === true;

const EXTRA_CHECKS = new Map<string, (value: unknown) => boolean>([
  ['targetId', isId],
  ['buyItemId', isId],
  ['sellItemSlot', Number.isInteger],
  ['swapItemSlots', (pair) => Array.isArray(pair) && pair.length === 2 && pair.every(Number.isInteger)],
  ['undoPurchase', isTrue],
  ['recall', isTrue],
  ['useItemSlot', Number.isInteger],
]);

export function isStageInputTrace(value: unknown): value is StageInputTrace {
  return Array.isArray(value) && value.every(isRecord);
}

function isRecord(record: unknown): boolean {
  if (!Array.isArray(record) || record.length < 6 || record.length > 7) return false;
  const [count, moveX, moveZ, bits, aimX, aimZ, extras = {}] = record;
  if (![count, moveX, moveZ, bits, aimX ?? 0, aimZ ?? 0].every(Number.isSafeInteger) || count < 1)
    return false;
  if (typeof extras !== 'object' || extras === null) return false;
  return Object.entries(extras).every(([key, value]) => EXTRA_CHECKS.get(key)?.(value));
}
