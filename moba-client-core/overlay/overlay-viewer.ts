import type { PlayTeam } from '#core/model/basics';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/** The languages of the texts that the battle view draws itself. */
export type OverlayLocale = 'zh' | 'en';

export interface CombatOverlayOptions {
  /** Uses the sizes for a phone held sideways. */
  isMobile: boolean;
  /** The free camera of spectators. */
  spectateMode: boolean;
  showMinionBarsMode: 'always' | 'onDamage' | 'off';
  damageNumberMode: 'always' | 'mine' | 'off';
  hpBarMode: 'segmented' | 'plain';
  colorblind: boolean;
  locale: OverlayLocale;
  /** The name shown for a unit. Called in every frame. */
  nameOf(unit: InterpolatedUnit): string;
}

/** Who looks at the overlay: their options, and what bars need to know about their hero. */
export interface OverlayViewer extends CombatOverlayOptions {
  viewerTeam: PlayTeam;
  /** 0 for a viewer without a hero. */
  localHeroId: number;
  /** Damage of the hero's next attack. Minions that it would kill are marked. */
  localHeroAd: number;
  /** The elder dragon's buff lets the hero's hits kill enemies with little health left. */
  localHasElder: boolean;
  /** Experience within the current level, 0 to 1. */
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

/** A player on a phone. Spectators on phones get the layout of a small window instead. */
export function isOnPhone({ isMobile, spectateMode }: OverlayViewer): boolean {
  return isMobile && !spectateMode;
}

/** How much larger things are drawn on this phone than on the smallest common one. */
export function phoneScale({ width, height }: { width: number; height: number }): number {
  return Math.max(0.75, Math.min(height / 390, width / 640));
}
