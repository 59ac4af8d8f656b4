import type { DeviceRecords } from '#adventure/save/local-world-save';
import { createStageProfile, FIRST_STAMINA } from '#adventure/save/stage-profile';
import type { StageProfile } from '#shared/account-api/stages';
import { isRecord } from '#shared/text/outside-values';

/** Progress stored on the device. With a server, it is only a copy of the server's profile. */
export interface StageProgress extends StageProfile {
  totalStonesEarned: number;
  /** The date on which stamina was last restored on the device. */
  staminaDay: string;
}

export function loadStageProgress(device: DeviceRecords, key: string, todayKey: string): StageProgress {
  const stored = device.read(key);
  const progress: StageProgress = { ...createStageProfile(), totalStonesEarned: 0, staminaDay: todayKey };
  for (const [field, first] of Object.entries(progress)) {
    const value = isRecord(stored) && field !== 'maxStamina' ? stored[field] : undefined;
    if (kindOf(value) === kindOf(first)) Object.assign(progress, { [field]: value });
  }
  progress.bestTowerFloor = Math.max(1, Math.floor(progress.bestTowerFloor));
  return restedOn(progress, todayKey);
}

/** Without a server, stamina is restored once a day. */
function restedOn(progress: StageProgress, todayKey: string): StageProgress {
  const { stamina, staminaDay } = progress;
  if (staminaDay === todayKey) return progress;
  return { ...progress, stamina: Math.max(stamina, FIRST_STAMINA), staminaDay: todayKey };
}

function kindOf(value: unknown): string {
  return Object.prototype.toString.call(value);
}
