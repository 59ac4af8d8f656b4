import type { CommandCode, CommandResult } from '#core/model/unit-command';

export function accepted(): CommandResult {
  return { ok: true, code: 'OK' };
}

/** A refused order; whoever refuses has changed nothing. */
export function refused(code: CommandCode): CommandResult {
  return { ok: false, code };
}
