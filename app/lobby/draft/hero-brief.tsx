/*
 * Presents one hero during the draft, either as a plain column of texts or next to a 3D showcase
 * with skin choices. Both layouts are built from the same private pieces, which take a hero id and
 * look up the catalog record themselves. No selection is kept here: hero and skin come in as
 * props, and a chosen skin goes out through the callback.
 */
import type { ReactNode } from 'react';
import { HeroShowcase3D } from '#app/collection/showcase/hero-showcase-3d.tsx';
import { SkinChips } from '#app/lobby/pictures/skin-chips.tsx';
import { useShell } from '#app/shell/shell-model';
import { useSkillGuide } from '#app/shell/use-skill-guide';
import { useViewport } from '#app/shell/viewport-model';
import { describeHeroAbility } from '#catalog/ability-texts';
import { getUiHero } from '#catalog/heroes/hero-catalog';
import { ROLE_NAMES_ZH } from '#catalog/heroes/hero-record';
import { SKILL_SLOT_KEYS, skillOrderKeyLabel, stripSkillNamePrefix } from '#catalog/skill-labels';
import { SkillIcon } from '#ui/icons/layered-icons.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Tooltip } from '#ui/layers/tooltip.tsx';
import { classNames } from '#ui/theme/class-names';
import text from '#ui/theme/text.module.css';
import styles from './hero-brief.module.css';

/** Name, skills and combo of the selected hero, shown below the heroes. Phones only have room for name and class. */
export function HeroBrief({ heroId, children }: { heroId: string; children?: ReactNode }) {
  return (
    <div className={styles.brief}>
      <HeroName heroId={heroId} />
      <HeroSkills heroId={heroId} />
      <HeroCombo heroId={heroId} />
      {children}
    </div>
  );
}

interface HeroShowProps {
  heroId: string;
  skinId: string;
  onSelectSkin: (skinId: string) => void;
  /**
   * Takes the place of the hero's title in the line above the name.
   */
  caption?: string;
  children?: ReactNode;
}

/** Shows the selected hero large, with skins and skills. */
export function HeroShow({ heroId, skinId, onSelectSkin, caption, children }: HeroShowProps) {
  // The panel is null while none is open, so the 3D stage pauses as soon as a panel covers it.
  const isCovered = useShell((shell) => shell.panel !== null);
  return (
    <div className={styles.show}>
      <HeroShowcase3D
        variant="draft"
        hideBuiltInHud
        {...{ heroId, skinId }}
        paused={isCovered}
        className={styles.stage}
      />
      <div className={styles.about}>
        <HeroName heroId={heroId} caption={caption} />
        <SkinChips heroId={heroId} skinId={skinId} onSelect={onSelectSkin} />
      </div>
      <div className={styles.about}>
        {children}
        <HeroSkills heroId={heroId} />
        <HeroCombo heroId={heroId} />
      </div>
    </div>
  );
}

/**
 * Above the name stands "caption · class". The hero's title steps in when the caption is
 * undefined, but an empty caption would stay empty. In English, the role id itself serves as the
 * class name.
 */
function HeroName({ heroId, caption }: { heroId: string; caption?: string }) {
  const { say } = useI18n();
  const { nameZh, nameEn, titleZh, titleEn, role } = getUiHero(heroId);
  return (
    <hgroup>
      <p
        className={text.soft}
      >{`${caption ?? say(titleZh, titleEn)} · ${say<string>(ROLE_NAMES_ZH[role], role)}`}</p>
      <h2 className={classNames(text.lettering, styles.name)}>{say(nameZh, nameEn)}</h2>
    </hgroup>
  );
}

function HeroSkills({ heroId }: { heroId: string }) {
  const { say, zh } = useI18n();
  const isTouch = useViewport((viewport) => viewport.controlMode === 'mobile');
  const tell = useSkillGuide();
  const hero = getUiHero(heroId);
  // The passive comes first because the loop below reads these texts by slot index: 0 belongs to
  // 'P', 1 to the first of SKILL_SLOT_KEYS, and so on.
  const descriptions = say(
    [hero.passiveDescZh, ...hero.skillDescsZh],
    [hero.passiveDescEn, ...hero.skillDescsEn],
  );
  return (
    <div className={styles.skills}>
      {(['P', ...SKILL_SLOT_KEYS] as const).map((slot, index) => {
        // The ability texts know the passive as 'passive', while icons and labels use 'P'. Without
        // a text, the slot letter serves as the name.
        const isPassive = slot === 'P';
        const name =
          describeHeroAbility(heroId, isPassive ? 'passive' : slot, zh ? 'zh' : 'en')?.name ?? slot;
        // The name has to be known by now, as it is cut from the front of the description. A slot
        // without a description gets an empty one.
        const description = tell(stripSkillNamePrefix(descriptions[index] ?? '', name));
        const key = isTouch ? skillOrderKeyLabel(slot, isTouch, zh) : tell(slot);
        return (
          <Tooltip
            key={slot}
            content={`${isPassive ? say('被动 ·', 'Passive ·') : `[${key}]`} ${name}: ${description}`}
          >
            <button type="button" aria-label={name}>
              <SkillIcon heroId={heroId} slot={slot} size={40} />
              <small>{isPassive && isTouch && zh ? '被' : key}</small>
            </button>
          </Tooltip>
        );
      })}
    </div>
  );
}

function HeroCombo({ heroId }: { heroId: string }) {
  const { say } = useI18n();
  const tell = useSkillGuide();
  // The language is chosen first, then the skill guide goes over the chosen text.
  const { comboZh, comboEn } = getUiHero(heroId);
  return (
    <p className={styles.combo}>
      <b>{say('推荐连招：', 'Combo: ')}</b>
      {tell(say(comboZh, comboEn))}
    </p>
  );
}
