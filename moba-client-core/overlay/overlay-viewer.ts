import type { PlayTeam } from '#core/model/basics';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/** The languages of the battle view's own texts. */
export type OverlayLocale = 'zh' | 'en';

export interface CombatOverlayOptions {
  /** Sizes for a phone held across. */
  isMobile: boolean;
  /** The free camera of spectators. */
  spectateMode: boolean;
  showMinionBarsMode: 'always' | 'onDamage' | 'off';
  damageNumberMode: 'always' | 'mine' | 'off';
  hpBarMode: 'segmented' | 'plain';
  colorblind: boolean;
  locale: OverlayLocale;
  /** What the viewer calls a unit; asked in every frame. */
  nameOf(unit: InterpolatedUnit): string;
}

/** Who looks at the overlay: how he wants it, and what he has to know to read it. */
export interface OverlayViewer extends CombatOverlayOptions {
  viewerTeam: PlayTeam;
  /** 0 for a viewer without a hero. */
  localHeroId: number;
  /** Damage of his next attack: what it kills is marked. */
  localHeroAd: number;
  /** His hits finish enemies who have little health left. */
  localHasElder: boolean;
  /** Progress within his level, 0 to 1. */
  localXpRatio: number;
  lockedTargetId: number | null;
  focusedUnitId: number | null;
}

export function createOverlayViewer(): OverlayViewer {
  return {
    isMobile: false,
    spectateMode: false,
    showMinionBarsMode: 'always',
    damageNumberMode: 'mine',
    hpBarMode: 'segmented',
    colorblind: false,
    locale: 'zh',
    nameOf: ({ name }) => name,
    viewerTeam: 'blue',
    localHeroId: 0,
    localHeroAd: 65,
    localHasElder: false,
    localXpRatio: 0,
    lockedTargetId: null,
    focusedUnitId: null,
  };
}

/** Somebody who plays on a phone; its spectators are served like those of a small window. */
export function isOnPhone({ isMobile, spectateMode }: OverlayViewer): boolean {
  return isMobile && !spectateMode;
}

/** How much larger than on the smallest usual phone things are drawn on this one. */
export function phoneScale({ width, height }: { width: number; height: number }): number {
  return Math.max(0.75, Math.min(height / 390, width / 640));
}
