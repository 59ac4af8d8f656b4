/*
 * Checks how a unit's state becomes the status that its effects receive, and when those effects
 * are created, hidden and disposed. The table cases replace the rig's `sync` with a recorder and
 * compare what it was given, while the other two tests let real rigs run. The spies sit on the
 * shared prototype, so they are restored after each test.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { StatusVfxRig } from '#client/effects/status/status-rig';
import type { StatusVfxState } from '#client/effects/status/status-state';
import { StagedUnits, stagedUnit } from '#client/testing/staged-units';
import { getItemNumericId } from '#core/catalogs/item-catalog';
import type { HudBuffEntry } from '#shared/view/hud-buffs';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { WireCcFlags } from '#shared/wire/wire-enums';

function openRigs() {
  const shown: StatusVfxState[] = [];
  // Copies each status, because `showStatus` fills one object for all units and stored references
  // would all end up with the last unit's values.
  vi.spyOn(StatusVfxRig.prototype, 'sync').mockImplementation((status) => void shown.push({ ...status }));
  return { stage: new StagedUnits(), shown };
}

afterEach(() => vi.restoreAllMocks());

const buff = (key: string, category: string) => ({ key, category }) as HudBuffEntry;

// Sleep comes before silence among the crowns and brings the stun icon. A shield of 150 against a
// quarter of 1000 health gives 0.6, and a recall with 1 of 4 seconds left gives 0.75.
it.each<[Partial<InterpolatedUnit>, Partial<StatusVfxState>]>([
  [
    { ccFlags: WireCcFlags.SILENCE | WireCcFlags.SLEEP },
    { overheadCcKind: 'stun', particleCcCrownKind: 'sleep' },
  ],
  [
    { shield: 150, shieldType: 'magic' },
    { shieldType: 'magic', shieldRatio: 0.6 },
  ],
  [{ items: [getItemNumericId('i_bami')] }, { hasSunfire: true, sunfireScale: 0.75 }],
  [{ buffs: [buff('s_ghost', 'haste')], vx: 400 }, { hasteMoving: true }],
  [{ items: ['i_sun', 'i_ga'].map(getItemNumericId) }, { hasSunfire: true, hasReviveBuff: true }],
  [{ items: [getItemNumericId('i_ga')], hasSpentRevive: true }, { hasReviveBuff: false }],
  [
    { buffs: [buff('buff_dragon_soul_ocean', 'objective'), buff('vagner_q_burn', 'burn')] },
    { dragonSoul: 'ocean', isBurning: true },
  ],
  [
    { buffs: [buff('buff_baron', 'objective')], channelKind: 'recall', castRemainSec: 1, castMaxSec: 4 },
    { channelMode: 'recall_empowered', channelProgress: 0.75 },
  ],
])('passes %o on, and nothing of it to the next hero', (changes, status) => {
  const { stage, shown } = openRigs();
  shown.length = 0;
  stage.show(stagedUnit(), stagedUnit(changes), stagedUnit());
  expect(shown[1]).toMatchObject(status);
  // A field that is not rewritten for every unit would carry over from the changed hero and show
  // up here.
  expect(shown[2]).toEqual(shown[0]);
});

it('creates the effects of a minion when it first needs them, and hides them once', () => {
  const minion = stagedUnit({ kind: 'minion', heroId: undefined });
  const stage = new StagedUnits().show(minion);
  const record = stage.recordOf(minion);
  expect(record.statusVfx).toBeNull();
  const hideAll = vi.spyOn(StatusVfxRig.prototype, 'hideAll');
  // The root creates the rig and its end hides it. `isStatusShown` is then false, so later frames
  // do not hide it again.
  for (const ccFlags of [WireCcFlags.ROOT, 0]) {
    minion.ccFlags = ccFlags;
    stage.run(0.1);
  }
  const dispose = vi.spyOn(record.statusVfx!, 'dispose');
  stage.visuals.dispose();
  for (const call of [hideAll, dispose]) expect(call).toHaveBeenCalledOnce();
});

it('shows nothing on a hero from the frame in which it leaves sight, and all again when it returns', () => {
  const hero = stagedUnit({
    ccFlags: WireCcFlags.STUN | WireCcFlags.REVEALED,
    shield: 50,
    shieldType: 'magic',
  });
  const stage = new StagedUnits().show(hero);
  const parts = stage.recordOf(hero).root.getObjectByName('status')!.children;
  // No time passes in these frames, so the parts must vanish at once instead of fading out.
  const counts = [true, false, true].map((visible) => {
    hero.visible = visible;
    stage.run(0);
    return parts.filter((part) => part.visible).length;
  });
  expect(counts).toEqual([3, 0, 3]);
});
