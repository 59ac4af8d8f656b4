import type { CommandCode, CommandResult } from '#core/model/unit-command';

export function accepted(): CommandResult {
  return { ok: true, code: 'OK' };
}

/** A refused order. Whoever returns it must not have changed anything. */
export function refused(code: CommandCode): CommandResult {
  return { ok: false, code };
}
