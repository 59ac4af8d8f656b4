/*
 * Puts together the hero screen: a filtered roster, a 3D stage and a details section with four
 * subviews. The selected hero and the worn skin come from the shared selections, while a skin that
 * is merely looked at comes from `useHeroLook`. `HeroesTab` resolves these once and hands the
 * results down, so that the stage and the skins view agree on the skin. A click in the roster goes
 * back through `prepareHero` to the same stores.
 */
import { useStore } from 'zustand';
import { useChoice, useVisit } from '#app/collection/prep/use-visit';
import { HeroShowcase3D } from '#app/collection/showcase/hero-showcase-3d.tsx';
import { useSelections } from '#app/shell/selections-model';
import { getUiHero, getUiSkin } from '#catalog/heroes/hero-catalog';
import { ROLE_NAMES_ZH, type UiHeroRecord, type UiHeroSkin } from '#catalog/heroes/hero-record';
import { Card } from '#ui/controls/card.tsx';
import { Select, TextField } from '#ui/controls/fields.tsx';
import { Tabs } from '#ui/controls/tabs.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Picture } from '#ui/pictures/picture.tsx';
import { Empty, List } from '#ui/surfaces/list.tsx';
import text from '#ui/theme/text.module.css';
import { openBuildPlans } from './build-plans';
import { BuildPlansView } from './build-plans-view.tsx';
import { prepareHero, useHeroLook } from './hero-choice';
import { chronicleTexts, filterHeroes, type HeroRoleFilter, roleFilterOptions } from './hero-filter';
import { HeroLoreView } from './hero-lore-view.tsx';
import { HeroSkillView } from './hero-skill-view.tsx';
import styles from './heroes.module.css';
import { SkinsView } from './skins-view.tsx';

/**
 * The first entry is the value that the tab stores and that decides below which view is rendered,
 * so both places have to change together.
 */
const SUBVIEWS = [
  ['skills', '技能', 'Skills'],
  ['builds', '出装', 'Builds'],
  ['lore', '列传', 'Lore'],
  ['skins', '皮肤', 'Skins'],
] as const;

export function HeroesTab() {
  const { say } = useI18n();
  const hero = getUiHero(useSelections(({ heroId }) => heroId));
  const wornSkinId = useSelections(({ skins }) => skins.get(hero.id));
  const lookedAtId = useHeroLook(({ skinId }) => skinId);
  // A skin that is looked at goes before the worn one, but only if it is among this hero's skins.
  // An id left over from another hero is therefore not found, and the worn skin is shown.
  const skin = hero.skins.find(({ id }) => id === lookedAtId) ?? getUiSkin(hero.id, wornSkinId);
  const [subview, setSubview] = useChoice('heroView', 'skills');
  const plans = openBuildPlans(hero.id);
  // The stage pauses while a slot of a build is being edited. Undefined is the test rather than
  // falsiness, because slot 0 is a slot as well. As the selector returns a boolean, edits that
  // leave it the same cause no render here.
  const paused = useStore(plans, ({ editedSlot }) => editedSlot !== undefined);
  useVisit(plans, plans.load);
  // The key on the builds view gives each hero a fresh instance, so its component state does not
  // pass from one hero to the next. The plans themselves live in their own store outside the view.
  return (
    <>
      <Roster selectedId={hero.id} />
      <Stage {...{ hero, skin, paused }} />
      <section className={styles.details}>
        <Tabs
          label={say(hero.nameZh, hero.nameEn)}
          options={SUBVIEWS.map(([value, zh, en]) => ({ value, label: say<string>(zh, en) }))}
          value={subview}
          onChange={setSubview}
        />
        {subview === 'skills' && <HeroSkillView hero={hero} />}
        {subview === 'builds' && <BuildPlansView key={hero.id} {...{ hero, plans }} />}
        {subview === 'lore' && <HeroLoreView hero={hero} />}
        {subview === 'skins' && <SkinsView hero={hero} shown={skin} />}
      </section>
    </>
  );
}

/**
 * Lists the heroes that pass the role and search filters, searching the chronicle texts instead of
 * the default ones. The filters do not touch the selection: a selected hero that they hide stays
 * on the stage, and merely no tile is marked.
 */
function Roster({ selectedId }: { selectedId: string }) {
  const { say } = useI18n();
  const [role, setRole] = useChoice<HeroRoleFilter>('heroRole', 'ALL');
  const [search, setSearch] = useChoice('heroSearch', '');
  const searchLabel = say('搜索仙将', 'Search');
  return (
    <section className={styles.roster}>
      <div className={styles.filters}>
        <TextField
          label={searchLabel}
          hideLabel
          placeholder={searchLabel}
          value={search}
          onChange={setSearch}
        />
        <Select
          label={say('定位', 'Role')}
          hideLabel
          options={roleFilterOptions()}
          value={role}
          onChange={setRole}
        />
      </div>
      <List
        items={filterHeroes({ role, search }, chronicleTexts)}
        keyOf={({ id }) => id}
        className={styles.tiles}
        empty={<Empty glyph="search" title={say('没有符合的仙将', 'No hero matches')} />}
      >
        {(hero) => <HeroRosterTile hero={hero} selected={hero.id === selectedId} />}
      </List>
    </section>
  );
}

/**
 * A click does more than select: `prepareHero` also puts on the hero's first skin, ends a skin
 * preview and sets the shown skill back to Q. This applies to the tile already selected, too.
 */
function HeroRosterTile({ hero, selected }: { hero: UiHeroRecord; selected: boolean }) {
  const { say } = useI18n();
  const { id, nameZh, nameEn, titleZh, role, portraitUrl } = hero;
  return (
    <Card
      selected={selected}
      className={styles.tile}
      title={say(`${nameZh} · ${titleZh}`, nameEn)}
      onClick={() => prepareHero(id)}
    >
      <Picture src={portraitUrl} loading="lazy" />
      <span>
        <b className={text.oneLine}>{say(nameZh, nameEn)}</b>
        <small>{say<string>(ROLE_NAMES_ZH[role], role)}</small>
      </span>
    </Card>
  );
}

/**
 * Expects the skin already resolved by `HeroesTab` and passes on only its id. The lanes appear
 * next to the title in Chinese only.
 */
function Stage({ hero, skin, paused }: { hero: UiHeroRecord; skin: UiHeroSkin; paused: boolean }) {
  const { say } = useI18n();
  return (
    <section className={styles.stage}>
      <HeroShowcase3D heroId={hero.id} skinId={skin.id} paused={paused} className={styles.figure} />
      <header>
        <h3 className={text.lettering}>{say(hero.nameZh, hero.nameEn)}</h3>
        <p className={text.soft}>{say(`${hero.titleZh} · ${hero.lanesZh}`, hero.titleEn)}</p>
      </header>
    </section>
  );
}
