import { getHeroCasterFlavor, getHeroCommentaryKit } from '#catalog/heroes/hero-commentary';
import type { KitLineContext } from '#catalog/heroes/hero-meta';

/** Texts about a hero for the casters. */
export interface HeroTalk {
  name: string;
  epithet: string;
  /** The highlights of the hero's skills, as a phrase. */
  kitFlavor: string;
  /** Said when the hero dominates a fight. */
  carryCue: string;
  passive: string;
  passiveNote: string;
  ultimate: string;
  /** What each skill does, without a full stop at the end. */
  skillGists: readonly string[];
  /** What the hero gains with the ultimate at level 6, written in the same way. */
  levelSix: string;
  /** All steps of the signature combo. `combo` is its short name. */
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
    skillGists: kit.skills.map(({ mechanicZh }) => withoutStop(mechanicZh)),
    levelSix: withoutStop(kit.skills.at(-1)!.mechanicZh),
    comboLine: kit.signatureComboZh,
    combo: kit.comboTrigger.comboNameZh,
    comboCall: kit.comboTrigger.callout,
    counterplay: kit.counterplayZh,
  };
}

function withoutStop(description: string): string {
  return description.replace(/。$/, '');
}
