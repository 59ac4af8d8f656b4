/*
 * Stores the stage profile of each account and lets stamina return over time without a timer.
 * Reading works out from stamina_at how much has returned, and the next change stores it. Reading
 * therefore writes nothing, unless the clock was set back.
 */
import { createStageProfile, MINUTES_PER_STAMINA } from '#adventure/save/stage-profile';
import type { StageProfile } from '#shared/account-api/stages';
import { refuse } from '../frame/refusal';
import type { Server } from '../frame/server';

export interface Adventurer {
  server: Server;
  accountId: string;
}

export const PROFILE_TABLES = `
  CREATE TABLE stage_profiles (
    account_id TEXT PRIMARY KEY REFERENCES accounts (id),
    profile TEXT NOT NULL,
    -- The moment up to which the stamina that returns has been counted.
    stamina_at INTEGER NOT NULL
  );`;

const MS_PER_STAMINA = MINUTES_PER_STAMINA * 60_000;

export function readProfile(player: Adventurer): StageProfile {
  return readRested(player).profile;
}

/**
 * The returned stamina and its new moment are stored together; otherwise the same minutes would
 * count twice. A stamina in the changes replaces the current one, so callers must work it out from
 * readProfile.
 */
export function changeProfile(player: Adventurer, changes: Partial<StageProfile>): StageProfile {
  const rested = readRested(player);
  const profile = { ...rested.profile, ...changes };
  const sql = 'INSERT OR REPLACE INTO stage_profiles VALUES (?, ?, ?)';
  player.server.db.run(sql, player.accountId, JSON.stringify(profile), rested.staminaAt);
  return profile;
}

export function spendStamina(player: Adventurer, need: number): StageProfile {
  const have = readProfile(player).stamina;
  if (have < need) refuse('INSUFFICIENT_BALANCE', { currency: { zh: '仙露', en: 'Stamina' }, need, have });
  return changeProfile(player, { stamina: have - need });
}

function readRested({ server, accountId }: Adventurer): { profile: StageProfile; staminaAt: number } {
  const now = server.clock.now();
  const row = server.db.get<{ profile: string; stamina_at: number }>(
    'SELECT * FROM stage_profiles WHERE account_id = ?',
    accountId,
  );
  // A new account has no row until its first change.
  if (!row) return { profile: createStageProfile(), staminaAt: now };
  const profile: StageProfile = JSON.parse(row.profile);
  if (row.stamina_at > now) {
    // If the server's clock was set back, counting starts again from today.
    server.db.run('UPDATE stage_profiles SET stamina_at = ? WHERE account_id = ?', now, accountId);
    row.stamina_at = now;
  }
  const returned = Math.floor((now - row.stamina_at) / MS_PER_STAMINA);
  const stamina = Math.min(profile.maxStamina, profile.stamina + returned);
  // If a point took 6 minutes, 20 minutes would return 3 points and move the moment on by 18, so
  // that the other 2 still count. A full profile starts from now, because it saves up no time.
  return {
    profile: { ...profile, stamina },
    staminaAt: stamina === profile.maxStamina ? now : row.stamina_at + returned * MS_PER_STAMINA,
  };
}
