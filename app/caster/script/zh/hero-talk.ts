import { getHeroCasterFlavor, getHeroCommentaryKit } from '#catalog/heroes/hero-commentary';
import type { KitLineContext } from '#catalog/heroes/hero-meta';

/** What the casters know of a hero, and how they put it. */
export interface HeroTalk {
  name: string;
  epithet: string;
  /** The highlights of the kit, as a phrase. */
  kitFlavor: string;
  /** For the moment in which the hero carries a fight. */
  carryCue: string;
  passive: string;
  passiveNote: string;
  ultimate: string;
  /** What each skill does, as far as it fits into a breath; it may be nothing. */
  skillGists: readonly string[];
  /** What the first ultimate brings; it may be nothing. */
  levelSix: string;
  /** The whole signature combo, and the name of its core. */
  comboLine: string;
  combo: string;
  comboCall(words: KitLineContext): string;
  counterplay: string;
}

export function heroTalk(heroId: string | undefined): HeroTalk | undefined {
  const kit = getHeroCommentaryKit(heroId);
  const flavor = getHeroCasterFlavor(heroId);
  if (!kit || !flavor) return undefined;
  return {
    ...flavor,
    name: kit.nameZh,
    passive: kit.passiveName,
    passiveNote: kit.passiveNoteZh,
    ultimate: kit.skills.at(-1)!.name,
    skillGists: kit.skills.map(({ mechanicZh }) => gistOf(mechanicZh)),
    levelSix: gistOf(kit.level6SpikeZh.replace(/^六级(解锁|习得)【.*?】，/, '')),
    comboLine: kit.signatureComboZh,
    combo: kit.comboTrigger.comboNameZh,
    comboCall: kit.comboTrigger.callout,
    counterplay: kit.counterplayZh,
  };
}

/** As much of a description as fits into a breath, short of its figures. */
function gistOf(description: string): string {
  return /^[^\d。；：（]{6,26}(?=[，。；：]|$)/.exec(description)?.[0] ?? '';
}
