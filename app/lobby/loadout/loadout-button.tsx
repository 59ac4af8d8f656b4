/*
 * Lets the player see and change the rune page and the item build of a hero, and shows the items
 * of the build in use. Pages belong to the parent, so a press on one only reports its id, whereas
 * builds are loaded here by hero and a choice is stored with `chooseBuild`. The window is mounted
 * only while it is open, so saved builds are asked for on opening. The row of items outside it
 * reads the same stored choice through `useChosenBuild`.
 */
import { useCallback, useEffect, useState } from 'react';
import { chooseBuild, useChosenBuild } from '#app/collection/heroes/chosen-builds';
import { loadSavedPlans, renewChosenBuild } from '#app/collection/heroes/saved-plans';
import { InscriptionLevelMedallion } from '#app/collection/inscriptions/badges/level-medallion.tsx';
import { InscriptionLoadoutStrip } from '#app/collection/inscriptions/badges/loadout-strip.tsx';
import { useAnswer } from '#app/shell/use-answer';
import { getUiHero } from '#catalog/heroes/hero-catalog';
import { shownPageName } from '#catalog/heroes/shown-page-name';
import { describeInscriptionPage, sumInscriptionLevels } from '#core/catalogs/inscription-page';
import { getItemDef } from '#core/catalogs/item-catalog';
import { getKeystoneRune } from '#core/catalogs/rune-catalog';
import { BUILD_SLOTS, type BuildPlan } from '#shared/account-api/collection';
import { Button } from '#ui/controls/button.tsx';
import { Card } from '#ui/controls/card.tsx';
import { ItemIcon } from '#ui/icons/layered-icons.tsx';
import { KeystoneIcon } from '#ui/icons/rune-icons.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Window } from '#ui/layers/window.tsx';
import { Badge } from '#ui/marks/badge.tsx';
import { Row } from '#ui/surfaces/list.tsx';
import { Heading } from '#ui/surfaces/panel.tsx';
import text from '#ui/theme/text.module.css';
import styles from './loadout.module.css';
import type { LoadoutPage } from './loadout-choices';

interface LoadoutProps {
  heroId: string;
  /** Shown if the player has not saved any builds for the hero. */
  presetBuilds: readonly BuildPlan[];
  pages: readonly LoadoutPage[];
  /**
   * Held by the parent. After a press on another page, the highlight moves only once a new value
   * is passed in.
   */
  page: LoadoutPage;
  /**
   * Told after the choice has been stored, so it can be left out where nobody else needs the id.
   */
  onSelectBuild?: (buildId: string) => void;
  onSelectPage: (pageId: string) => void;
  onOpenRuneWorkshop?: () => void;
}

/** Shows the current rune page; a press opens the builds and pages to choose from. */
export function LoadoutButton(props: LoadoutProps) {
  const { say } = useI18n();
  const [isOpen, setIsOpen] = useState(false);
  const { name, runePage } = props.page;
  const label = say('出装/铭文', 'Loadout');
  return (
    <>
      <Card className={styles.loadout} aria-label={label} onClick={() => setIsOpen(true)}>
        <InscriptionLevelMedallion level={sumInscriptionLevels(runePage.inscriptions)} size={30} />
        <span className={styles.full}>
          <span className={text.oneLine}>{shownPageName(name)}</span>
          <small>{say('更改', 'Change')}</small>
        </span>
        <span className={styles.compact}>{label}</span>
      </Card>
      {isOpen && <LoadoutPanel {...props} onClose={() => setIsOpen(false)} />}
    </>
  );
}

/**
 * Merges three sources of builds, namely the saved ones, the presets and the one chosen last, into
 * a single list with one entry marked as in use.
 */
function LoadoutPanel(props: LoadoutProps & { onClose: () => void }) {
  const { heroId, pages, page, onOpenRuneWorkshop, onClose } = props;
  const { say, translate, zh } = useI18n();
  // `useCallback` keeps the loader the same function until the hero changes, instead of handing
  // over a new one on every render.
  const saved = useAnswer(useCallback(() => loadSavedPlans(heroId), [heroId]));
  // An empty list of saved builds counts like a missing answer, so the presets show in both cases.
  const offered = saved?.length ? saved : props.presetBuilds;
  const chosen = useChosenBuild(heroId);
  // A chosen build that is not on offer goes to the front, so that it can still be seen and
  // marked. With a and b on offer, choosing c gives c, a, b, while choosing b leaves a, b.
  const builds = !chosen || offered.some(({ id }) => id === chosen.id) ? offered : [chosen, ...offered];
  // Looked up by id, so the offered copy wins over the stored one, which may have other items.
  // Without a choice, the first build is marked.
  const inUse = builds.find(({ id }) => id === chosen?.id) ?? builds[0];
  // The build may have been saved on another device, and the shop only knows what was chosen on this one.
  useEffect(() => {
    // `includes` compares objects, not ids, so only a build from the saved list is stored here. A
    // preset is never stored just because the window was opened, but the first saved build is if
    // nothing was chosen before.
    if (inUse && saved?.includes(inUse)) chooseBuild(heroId, inUse);
  }, [heroId, inUse, saved]);
  // Choosing a build closes the window, unlike choosing a page, after which the player can go on
  // to the builds.
  const wear = (build: BuildPlan) => {
    chooseBuild(heroId, build);
    props.onSelectBuild?.(build.id);
    onClose();
  };
  const workshop = onOpenRuneWorkshop && (
    <Button size="small" onClick={onOpenRuneWorkshop}>
      {say('灵纹工坊', 'Runes')}
    </Button>
  );
  return (
    <Window title={say('出装 / 铭文', 'Loadout')} className={styles.panel} onClose={onClose}>
      <Heading tools={workshop}>{say('铭文', 'Rune pages')}</Heading>
      <div className={styles.pages}>
        {pages.map(({ id, name, runePage: { keystone, inscriptions } }) => (
          <Card
            key={id}
            selected={id === page.id}
            title={describeInscriptionPage(inscriptions, zh)}
            onClick={() => props.onSelectPage(id)}
          >
            <KeystoneIcon keystoneId={keystone} size={36} />
            <span>
              {shownPageName(name)}
              <small>{`${translate(getKeystoneRune(keystone)?.name ?? '')} · Lv.${sumInscriptionLevels(inscriptions)}`}</small>
            </span>
          </Card>
        ))}
      </div>
      <InscriptionLoadoutStrip matrix={page.runePage.inscriptions} compact />
      <Heading>{say('出装', 'Builds')}</Heading>
      {builds.map((build) => (
        <Row
          key={build.id}
          highlighted={build === inUse}
          title={translate(build.name)}
          detail={build === inUse && <Badge tone="gold">{say('使用中', 'In use')}</Badge>}
        >
          <BuildItems items={build.items} />
          <Button size="small" onClick={() => wear(build)}>
            {build === inUse ? say('已使用', 'Chosen') : say('使用', 'Use')}
          </Button>
        </Row>
      ))}
    </Window>
  );
}

/**
 * The items of the build last chosen for the hero. If there are none, the recommended ones under the given name, as in
 * the shop.
 */
export function BuildInUse({ heroId, name }: { heroId: string; name: string }) {
  const { say, translate } = useI18n();
  const { nameZh, nameEn, recommendedItems } = getUiHero(heroId);
  const build = useChosenBuild(heroId);
  // A build without items counts as none. Title and items both depend on this value, so they fall
  // back to the recommendation together.
  const chosen = build?.items.length ? build : undefined;
  // As at the start of the match, which would otherwise recommend other items than those shown here.
  useEffect(() => void renewChosenBuild(heroId), [heroId]);
  return (
    <div
      className={styles.build}
      title={chosen ? translate(chosen.name) : `${say(nameZh, nameEn)} · ${name}`}
    >
      <BuildItems items={chosen?.items ?? recommendedItems} />
    </div>
  );
}

/**
 * Shows at most `BUILD_SLOTS` items; further ones are dropped. The slot serves as the key because
 * an item may occur twice in a build, and an item missing from the catalogue has its id as the
 * title.
 */
function BuildItems({ items }: Pick<BuildPlan, 'items'>) {
  const { translate } = useI18n();
  return (
    <span className={styles.items}>
      {[...items.slice(0, BUILD_SLOTS).entries()].map(([slot, itemId]) => (
        <span key={slot} title={translate(getItemDef(itemId)?.name ?? itemId)}>
          <ItemIcon itemId={itemId} size={32} />
        </span>
      ))}
    </span>
  );
}
