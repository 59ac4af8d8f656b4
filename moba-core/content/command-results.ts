import type { CommandCode, CommandResult } from '#core/model/unit-command';

export function accepted(): CommandResult {
  return { ok: true, code: 'OK' };
}

/**
 * A refused order. Whoever returns it must not have changed anything. The message tells players more than the
 * code does.
 */
export function refused(code: CommandCode, message?: string): CommandResult {
  return message === undefined ? { ok: false, code } : { ok: false, code, message };
}
