/*
 * Gives each known status of a tribunal case or an appeal its label in two languages and its tone.
 * An unknown status yields undefined, which the caller has to handle.
 */
import type { Tone } from '#ui/theme/tone';

/**
 * The fourth place is either true or left out.
 */
export type StateChip = readonly [zh: string, en: string, tone: Tone, bright?: true];

export const VERDICT_STATES: ReadonlyMap<string, StateChip> = new Map([
  ['convicted', ['裁决成立', 'Convicted', 'cinnabar']],
  ['acquitted', ['核查无责', 'Acquitted', 'jade']],
  ['escalated', ['复审队列', 'Under Review', 'gold']],
  ['appealed', ['申诉复核中', 'Appealing', 'azure']],
  ['overturned', ['已平反撤销', 'Overturned', 'jade', true]],
  ['auto', ['自动核实成立', 'Auto Verified', 'jade']],
  ['upheld', ['核实成立', 'Upheld', 'jade']],
  ['rejected', ['未达违规线', 'Dismissed', 'plain']],
  ['pending', ['核查处理中', 'Pending', 'gold']],
]);

/**
 * Not interchangeable with VERDICT_STATES: 'upheld' is gold here and jade there.
 */
export const APPEAL_STATES: ReadonlyMap<string, StateChip> = new Map([
  ['pending', ['申诉待复核', 'Pending Review', 'azure']],
  ['auto_overturned', ['系统自动平反', 'Auto Overturned', 'jade', true]],
  ['overturned', ['复核平反成功', 'Overturned', 'jade', true]],
  ['upheld', ['核查维持原判', 'Upheld', 'gold']],
]);
