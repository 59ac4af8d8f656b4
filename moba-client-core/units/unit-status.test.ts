import { expect, it, vi } from 'vitest';
import { StagedUnits, stagedUnit } from '#client/testing/staged-units';
import { NO_UNIT_EXTRAS } from '#client/units/unit-extras';
import type { StatusVfxState } from '#client/units/unit-status';
import { getItemNumericId } from '#core/content/catalogs/item-catalog';
import type { HudBuffEntry } from '#shared/view/hud-buffs';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { WireCcFlags } from '#shared/wire/wire-enums';

function openRigs() {
  const shown: StatusVfxState[] = [];
  const rig = {
    sync: (status: StatusVfxState) => shown.push({ ...status }),
    hideAll: vi.fn(),
    dispose: vi.fn(),
  };
  const createRig = vi.fn(() => rig);
  const stage = new StagedUnits(
    {},
    {
      ...NO_UNIT_EXTRAS,
      createStatusVisuals: (root) => ({ ...NO_UNIT_EXTRAS.createStatusVisuals(root), createRig }),
    },
  );
  return { stage, shown, rig, createRig };
}

const buff = (key: string, category: string) => ({ key, category }) as HudBuffEntry;

it.each<[Partial<InterpolatedUnit>, Partial<StatusVfxState>]>([
  [{ ccFlags: WireCcFlags.SILENCE | WireCcFlags.SLEEP }, { overheadCcKind: 'sleep' }],
  [
    { shield: 150, shieldType: 'magic' },
    { shieldType: 'magic', shieldRatio: 0.5 },
  ],
  [{ items: ['i_sun', 'i_ga'].map(getItemNumericId) }, { hasSunfire: true, hasReviveBuff: true }],
  [
    { buffs: [buff('buff_dragon_soul_ocean', 'objective'), buff('vagner_q_burn', 'burn')] },
    { dragonSoul: 'ocean', isBurning: true },
  ],
  [
    { buffs: [buff('buff_baron', 'objective')], channelKind: 'recall', castRemainSec: 1, castMaxSec: 4 },
    { channelMode: 'recall_empowered', channelProgress: 0.75 },
  ],
])('tells the rig of %o, and the next hero nothing of it', (changes, status) => {
  const { stage, shown } = openRigs();
  stage.show(stagedUnit(), stagedUnit(changes), stagedUnit());
  expect(shown[1]).toMatchObject(status);
  expect(shown[2]).toEqual(shown[0]);
});

it('gives a soldier a rig when it first needs one, and hides it once', () => {
  const { stage, rig, createRig } = openRigs();
  const minion = stagedUnit({ kind: 'minion', heroId: undefined });
  stage.show(minion).run(0.1);
  expect(createRig).not.toHaveBeenCalled();
  for (const ccFlags of [WireCcFlags.ROOT, 0]) {
    minion.ccFlags = ccFlags;
    stage.run(0.1);
  }
  stage.visuals.dispose();
  for (const call of [createRig, rig.hideAll, rig.dispose]) expect(call).toHaveBeenCalledOnce();
});
