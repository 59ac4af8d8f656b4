/*
 * Compares each unit's status with that of the previous frame and plays effects, sounds and
 * floating words for what has just begun. A track per unit holds the last flags, buffs and shield,
 * along with the time of the last message of each sort. `sync` works out the differences, lets the
 * show methods read the old track, and only then overwrites it.
 */
import type { LibraryEffectOptions } from '#client/effects/system/effect-keys';
import type { LibraryEffectKey } from '#client/effects/system/effect-library';
import { parseCssHexColor } from '#client/effects/toolkit/css-color';
import { textOver } from '#client/game-client/events/event-texts';
import type { GameClient } from '#client/game-client/game-client';
import { UnitTracks } from '#client/game-client/watch/unit-tracks';
import { ccBannerOf } from '#client/overlay/cc-indicators';
import type { UnitKind } from '#core/model/basics';
import type { HudBuffEntry } from '#shared/view/hud-buffs';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { WireCcFlags } from '#shared/wire/wire-enums';

const CC = WireCcFlags;
/**
 * Separate bits, so that one number holds a unit's buffs and new ones can be found by masking.
 */
const Buff = { Shred: 1, Burn: 2, Exhaust: 4, Haste: 8 } as const;

type Onset = readonly [mask: number, effect: LibraryEffectKey, options?: LibraryEffectOptions];

/* If several effects begin in one frame, only the first of each list is shown. */
const CC_ONSETS: readonly Onset[] = [
  [CC.ROOT, 'cc_root'],
  [CC.AIRBORNE | CC.KNOCKBACK, 'cc_knockup'],
  [CC.STUN | CC.SUPPRESS, 'cc_stun'],
  [CC.CHARM, 'cc_charm'],
  [CC.FEAR, 'cc_fear'],
  [CC.TAUNT, 'cc_taunt'],
  [CC.POLYMORPH, 'cc_polymorph'],
  [CC.SILENCE, 'cc_silence'],
  [CC.SLOW, 'cc_slow', { radiusScale: 1.15 }],
  [CC.ASLOW, 'debuff_cripple'],
  [CC.GRIEVOUS, 'debuff_grievous'],
];
const DEBUFF_ONSETS: readonly Onset[] = [
  [Buff.Shred, 'debuff_shred'],
  [Buff.Burn, 'dot_burn', { subtle: true }],
  [Buff.Exhaust, 'debuff_exhaust', { subtle: true }],
];
/**
 * The order is the priority: if a stun and a root begin together, the word is that of the stun.
 * Slows, grievous wounds and knockbacks are not listed and get no word.
 */
const LABELLED = [
  CC.FREEZE,
  CC.SUPPRESS,
  CC.AIRBORNE,
  CC.STUN,
  CC.CHARM,
  CC.FEAR,
  CC.TAUNT,
  CC.SLEEP,
  CC.POLYMORPH,
  CC.ROOT,
  CC.SILENCE,
  CC.BLIND,
  CC.DISARM,
  CC.GROUNDED,
  CC.ASLOW,
];
const CC_SOUNDS = [
  [CC.AIRBORNE, 'cc_knockup'],
  [CC.STUN | CC.SUPPRESS, 'cc_stun'],
  [CC.CHARM | CC.FEAR | CC.POLYMORPH, 'cc_charm'],
  [CC.ROOT, 'cc_root'],
  [CC.SILENCE, 'cc_silence'],
] as const;

/**
 * Other kinds of unit, such as turrets, show only frost.
 */
const FIGHTERS: ReadonlySet<UnitKind> = new Set(['hero', 'monster', 'minion', 'summon']);
/** Minimum time between two messages for each unit, so that a flickering state does not repeat them. */
const PAUSE_MS = { cc: 300, buff: 450, label: 450, shield: 260 };
/**
 * Smallest growth of a shield within one frame that is shown. Two steps of 20 in successive frames
 * show nothing, as each is compared with the frame before.
 */
const LEAST_SHIELD = 35;
const HASTE_HEX = 0x22d3ee;
const NO_BUFFS: readonly HudBuffEntry[] = [];

interface UnitStatusTrack {
  ccFlags: number;
  buffMask: number;
  shield: number;
  shownAtMs: Record<keyof typeof PAUSE_MS, number>;
}

/** Shows the beginning of a status: with an effect and, for heroes, also with a word and a sound. */
export class StatusTransitions {
  /**
   * A new track starts with the unit's present status, so a unit that comes into view already
   * stunned does not show the stun as new. The times start at -Infinity so that the first message
   * is never held back.
   */
  private readonly tracks = new UnitTracks<UnitStatusTrack>((unit) => ({
    ccFlags: unit.ccFlags,
    buffMask: buffMaskOf(unit),
    shield: unit.shield,
    shownAtMs: { cc: -Infinity, buff: -Infinity, label: -Infinity, shield: -Infinity },
  }));
  private nowMs = 0;

  constructor(private readonly client: GameClient) {}

  sync(units: readonly InterpolatedUnit[], nowMs: number): void {
    this.nowMs = nowMs;
    this.tracks.beginFrame();
    for (const unit of units) {
      const track = this.tracks.follow(unit);
      if (!track) continue;
      const buffMask = buffMaskOf(unit);
      // Keeps the bits that are set now and were not before: from 0b0011 to 0b0110, only 0b0100 is
      // new.
      const newCc = unit.ccFlags & ~track.ccFlags;
      const newBuffs = buffMask & ~track.buffMask;
      // The exclusive or also catches the end of a freeze, which has its own effect. Frost is not
      // subject to the pauses.
      if ((unit.ccFlags ^ track.ccFlags) & CC.FREEZE) this.showFrost(unit);
      if (newCc && FIGHTERS.has(unit.kind)) this.showCc(unit, track, newCc);
      if (newBuffs && FIGHTERS.has(unit.kind)) this.showBuff(unit, track, newBuffs);
      if (newCc && unit.kind === 'hero') this.label(unit, track, newCc);
      if (unit.shield - track.shield >= LEAST_SHIELD && unit.kind === 'hero') this.showShield(unit, track);
      // Must come after the calls above: `showBuff` and `showShield` still need the old values. It
      // happens even if a message was held back, so that one is not made up for later.
      track.ccFlags = unit.ccFlags;
      track.buffMask = buffMask;
      track.shield = unit.shield;
    }
  }

  reset(): void {
    this.tracks.clear();
  }

  private showFrost(unit: InterpolatedUnit): void {
    const { audio, vfx } = this.client;
    const isFrozen = unit.ccFlags & CC.FREEZE;
    if (isFrozen) this.play(unit, 'cc_frozen');
    else vfx.spawnIceShatterBurst(unit.x, unit.y);
    audio.playSfx(isFrozen ? 'freeze' : 'ice_shatter', unit);
  }

  private showCc(unit: InterpolatedUnit, track: UnitStatusTrack, newCc: number): void {
    // A slow that begins on a frozen unit is left out.
    const shown = unit.ccFlags & CC.FREEZE ? newCc & ~CC.SLOW : newCc;
    const onset = CC_ONSETS.find(([mask]) => shown & mask);
    // The turn is taken only if there is something to show, so a flag without an effect does not
    // block the next one.
    if (onset && this.takeTurn(track, 'cc')) this.play(unit, onset[1], onset[2]);
  }

  private showBuff(unit: InterpolatedUnit, track: UnitStatusTrack, newBuffs: number): void {
    if (!this.takeTurn(track, 'buff')) return;
    const onset = DEBUFF_ONSETS.find(([mask]) => newBuffs & mask);
    if (onset) {
      this.play(unit, onset[1], onset[2]);
      return;
    }
    // Reached only if haste is the one new buff. If a slow ended in the same frame, a hero also
    // shows the cleanse.
    if (unit.kind === 'hero' && track.ccFlags & ~unit.ccFlags & CC.SLOW) this.play(unit, 'cleanse');
    const haste = buffsOf(unit).find(({ category }) => category === 'haste');
    this.play(unit, 'buff_haste', { colorHex: parseCssHexColor(haste?.color, HASTE_HEX) });
  }

  private label(hero: InterpolatedUnit, track: UnitStatusTrack, newCc: number): void {
    const { audio, overlay3d } = this.client;
    // Being unstoppable goes before every other word, and it has no sound.
    const flag = newCc & CC.UNSTOPPABLE || LABELLED.find((labelled) => newCc & labelled);
    if (!flag || !this.takeTurn(track, 'label')) return;
    const cause = { value: 1, sourceId: hero.id };
    if (newCc & CC.UNSTOPPABLE) {
      overlay3d.spawnFloatingText({ ...textOver(hero, 'unstoppable', cause), heightM: 2.65 });
      return;
    }
    const label = ccBannerOf(flag, overlay3d.viewer.locale);
    overlay3d.spawnFloatingText({ ...textOver(hero, 'cc', cause), label, heightM: 2.6 });
    // Chosen from all new flags, not from the word shown. If a freeze and a root begin together,
    // the word is for the freeze and the sound here for the root; `showFrost` plays the freeze's
    // own.
    const sound = CC_SOUNDS.find(([mask]) => newCc & mask);
    if (sound) audio.playSfx(sound[1], hero);
  }

  private showShield(hero: InterpolatedUnit, track: UnitStatusTrack): void {
    if (!this.takeTurn(track, 'shield')) return;
    const shieldType = hero.shieldType === 'none' ? 'universal' : hero.shieldType;
    // The number shown is the gain, not the total: from 50 to 120 it is 70.
    const gain = { value: hero.shield - track.shield, sourceId: hero.id };
    this.play(hero, 'shield_barrier', { shieldType });
    this.client.overlay3d.spawnFloatingText({ ...textOver(hero, 'shield', gain), shieldType });
  }

  private takeTurn({ shownAtMs }: UnitStatusTrack, kind: keyof typeof PAUSE_MS): boolean {
    // A refusal leaves the time as it is, so constant flickering can't extend the pause. With 300
    // ms, a message at 1000 blocks one at 1200 but not one at 1300.
    if (this.nowMs - shownAtMs[kind] < PAUSE_MS[kind]) return false;
    shownAtMs[kind] = this.nowMs;
    return true;
  }

  private play({ x, y }: InterpolatedUnit, effect: LibraryEffectKey, options?: LibraryEffectOptions): void {
    this.client.vfx.playLibraryEffect(effect, { coreX: x, coreY: y, ...options });
  }
}

function buffsOf({ buffs, marks }: InterpolatedUnit): readonly HudBuffEntry[] {
  // An empty `buffs` list still counts, and `marks` is used only if there is none.
  return buffs ?? marks ?? NO_BUFFS;
}

/**
 * Several buffs of one category share a bit, so a second haste during the first is not new.
 */
function buffMaskOf(unit: InterpolatedUnit): number {
  let mask = 0;
  for (const { category, isDebuff } of buffsOf(unit)) {
    if (category === 'shred') mask |= Buff.Shred;
    else if (category === 'burn' && isDebuff) mask |= Buff.Burn;
    else if (category === 'exhaust') mask |= Buff.Exhaust;
    else if (category === 'haste') mask |= Buff.Haste;
  }
  return mask;
}
