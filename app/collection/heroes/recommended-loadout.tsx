/*
 * Compares what a hero has with what is advised for it, and lets the player close the gap. The
 * rune page comes from the inscription model, the spells from the shell's selections, and the
 * advice from the hero's guide and the first of its preset builds. Choosing another page saves it
 * for this hero, while the spells are set directly in the selections. Advised runes are not
 * applied here: their button opens the presets in the rune panel.
 */
import type { PropsWithChildren } from 'react';
import { savePages, useInscriptions } from '#app/collection/inscriptions/inscription-model';
import layout from '#app/collection/prep/prep.module.css';
import { useSelections } from '#app/shell/selections-model';
import { openPanel, showFailure } from '#app/shell/shell-model';
import { getHeroGuideProfile } from '#catalog/heroes/hero-guides';
import { heroPresetBuilds } from '#catalog/heroes/hero-preset-builds';
import type { UiHeroRecord } from '#catalog/heroes/hero-record';
import { shownPageName } from '#catalog/heroes/shown-page-name';
import { RUNE_TREE_INFO } from '#catalog/rune-texts';
import { SPELL_INFO } from '#catalog/spell-texts';
import { describeInscriptionPage } from '#core/catalogs/inscription-page';
import type { RunePage } from '#core/model/runes';
import { withFlashSecond } from '#core/model/spells';
import { bindPageToHero, getInscriptionPageForHero } from '#shared/inscriptions/inscription-store';
import { Button } from '#ui/controls/button.tsx';
import { Select } from '#ui/controls/fields.tsx';
import { SpellBadge } from '#ui/icons/layered-icons.tsx';
import { KeystoneIcon } from '#ui/icons/rune-icons.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Row } from '#ui/surfaces/list.tsx';
import { Heading } from '#ui/surfaces/panel.tsx';

/** Shows the hero's rune page and the recommended one. */
export function RecommendedLoadout({ hero }: { hero: UiHeroRecord }) {
  const { say } = useI18n();
  // `lastSaved` wins whenever there is one; `store` is used only while it is null or undefined.
  const saved = useInscriptions(({ store, lastSaved }) => lastSaved ?? store);
  const page = getInscriptionPageForHero(saved, hero.id);
  const { recommendedSpells } = getHeroGuideProfile(hero.id);
  // The selector returns a boolean, so the component renders again only when the answer changes,
  // not at each change of the selections. The order of the spells does not matter, and an empty
  // recommendation counts as carried.
  const hasSpells = useSelections(({ spells }) =>
    recommendedSpells.every((spellId) => spells.includes(spellId)),
  );
  const spellNames = recommendedSpells
    .map((spellId) => say(SPELL_INFO.get(spellId)?.nameZh, SPELL_INFO.get(spellId)?.nameEn))
    .join(' + ');
  // The change is computed from `now`, which `savePages` passes in, and not from the `saved` of
  // this render, which may be older by then. A failed save ends in `showFailure`, so the promise
  // given to the select does not reject because of it.
  const bind = (pageId: string) =>
    savePages(pageId, (now) => bindPageToHero(now, pageId, hero.id), true).catch(showFailure);
  // `setState` merges, so the other selections stay as they are. As `hasSpells` ignores the order,
  // the button turns to its carried state even if the spells are arranged differently from the
  // recommendation.
  const takeSpells = () => useSelections.setState({ spells: withFlashSecond(recommendedSpells) });
  return (
    <>
      <Heading>{say('灵纹与技能', 'Runes and spells')}</Heading>
      <div className={layout.line}>
        <Select
          label={say('出战铭文页', 'Rune page')}
          hideLabel
          className={layout.grow}
          options={saved.pages.map(({ id, name }) => ({ value: id, label: shownPageName(name) }))}
          value={page.id}
          onChange={bind}
        />
        <Button onClick={() => openPanel('runes')}>{say('灵纹工坊', 'Runes')}</Button>
      </div>
      <PageRow label={say('出战', 'In use')} runePage={page.runePage} />
      <PageRow label={say('推荐', 'Advised')} runePage={heroPresetBuilds(hero.id)[0].runePage}>
        <Button size="small" onClick={() => openPanel('runes', 'presets')}>
          {say('去套用', 'Presets')}
        </Button>
      </PageRow>
      <Row
        picture={recommendedSpells.map((spellId) => <SpellBadge key={spellId} spellId={spellId} size={32} />)}
        title={spellNames}
      >
        <Button size="small" disabled={hasSpells} onClick={takeSpells}>
          {hasSpells ? say('已携带', 'Carried') : say('携带', 'Carry')}
        </Button>
      </Row>
    </>
  );
}

function PageRow({ label, runePage, children }: PropsWithChildren<{ label: string; runePage: RunePage }>) {
  const { say, zh } = useI18n();
  // The primary tree comes first. English names lose their prefix to keep the title short: "Path
  // of X" becomes "X". For an unknown tree the optional chain stops before `replace`, so nothing
  // throws.
  const trees = [runePage.primaryTree, runePage.secondaryTree].map((id) =>
    say(RUNE_TREE_INFO.get(id)?.nameZh, RUNE_TREE_INFO.get(id)?.nameEn.replace('Path of ', '')),
  );
  return (
    <Row
      picture={<KeystoneIcon keystoneId={runePage.keystone} size={36} />}
      title={`${label} · ${trees.join(' + ')}`}
      detail={describeInscriptionPage(runePage.inscriptions, zh)}
    >
      {children}
    </Row>
  );
}
