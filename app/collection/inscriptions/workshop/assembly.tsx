/*
 * Draws the editor for one page: wheel and colour cards in one column, attributes and catalogue in
 * the other, with a drawer that repeats the tools, attributes and cards. The matrix is derived
 * from the current rune page during render and handed down as a prop, while the colour, selected
 * slot, dialog, busy flag and hover delta live in the shared workshop store. Clicks on the wheel
 * go to store actions or slot editing. Hovering a slot writes `hoverDelta` to the store, from
 * where the attribute panel picks it up.
 */
import { useState } from 'react';
import { getInscription, INSCRIPTION_COLORS } from '#core/catalogs/inscription-catalog';
import { getInscriptionStatsAtLevel } from '#core/catalogs/inscription-page';
import { computeInscriptionMaxCost } from '#core/content/inscriptions/inscription-inventory';
import type { InscriptionPage, InscriptionSlot } from '#core/model/inscriptions';
import { matrixOf } from '#shared/inscriptions/inscription-store';
import { Button, IconButton } from '#ui/controls/button.tsx';
import { formatNumber } from '#ui/language/amounts';
import { say } from '#ui/language/i18n';
import { Drawer } from '#ui/layers/drawer.tsx';
import { InscriptionDustIcon } from '../badges/dust-icon.tsx';
import { useInscriptions } from '../inscription-model';
import styles from './assembly.module.css';
import { InscriptionAttributePanel } from './attribute-panel.tsx';
import { Catalogue } from './catalogue.tsx';
import { InscriptionColorSummary } from './color-summary.tsx';
import { upgradePageToMax } from './dust-actions';
import { InscriptionWheel } from './inscription-wheel.tsx';
import { PageBar } from './page-bar.tsx';
import { clearInscriptionSlot, clearInscriptionSlots } from './slot-editing';
import {
  closeDialog,
  selectColor,
  selectSlot,
  showDialog,
  useCurrentPage,
  useWorkshop,
} from './workshop-model';

/**
 * The wheel with the catalogue beside it. What does not fit on a small screen is in the overview, which opens
 * as a drawer.
 */
export function Assembly({ heroId, isTouch }: { heroId: string; isTouch: boolean }) {
  const { runePage } = useCurrentPage();
  const color = useWorkshop((workshop) => workshop.color);
  const selectedSlot = useWorkshop((workshop) => workshop.selectedSlot);
  const showsOverview = useWorkshop(({ dialog }) => dialog === 'overview');
  const matrix = matrixOf(runePage);
  // The same element is placed in the column and in the drawer, but React mounts each place
  // separately. A preview hero picked in one is therefore not carried over to the other.
  const attributes = <Attributes {...{ matrix, heroId }} shards={runePage.shards} />;
  // The callback's `color` shadows the one from the store. The wheel further down takes the outer
  // one as its active colour.
  const cards = INSCRIPTION_COLORS.map((color) => (
    <InscriptionColorSummary key={color} {...{ color, matrix }} />
  ));
  // A click on the wheel's centre works in two stages: with a slot selected it only drops the
  // selection, with none it opens the overview. On touch no hover handler is passed at all.
  return (
    <div className={styles.assembly}>
      <div className={styles.column}>
        <PageBar>
          <IconButton
            glyph="info"
            className={styles.whenShort}
            label={say('总览', 'Overview')}
            onClick={() => showDialog('overview')}
          />
          <div className={styles.whenTall}>
            <PageTools matrix={matrix} />
          </div>
        </PageBar>
        <InscriptionWheel
          {...{ matrix, selectedSlot }}
          keystoneId={runePage.keystone}
          activeColor={color}
          compact={isTouch}
          onSelectColor={selectColor}
          onClickSlot={selectSlot}
          onRightClickSlot={clearInscriptionSlot}
          onHoverSlot={isTouch ? undefined : (slot) => previewSlot(slot?.entry)}
          onCenterClick={() =>
            useWorkshop.setState({ selectedSlot: null, dialog: selectedSlot ? null : 'overview' })
          }
        />
        <div className={styles.cards}>{cards}</div>
      </div>
      <div className={styles.column}>
        <div className={styles.whenTall}>{attributes}</div>
        <Catalogue {...{ matrix, isTouch }} />
      </div>
      {showsOverview && (
        <Drawer title={say('总览', 'Overview')} onClose={closeDialog}>
          <div className={styles.overview}>
            <PageTools matrix={matrix} />
            {attributes}
            {cards}
          </div>
        </Drawer>
      )}
    </div>
  );
}

function PageTools({ matrix }: { matrix: InscriptionPage }) {
  const busy = useWorkshop((workshop) => workshop.busy);
  // The cost follows both the matrix and the owned inventory. At 0 the dust icon and the number
  // disappear, but the button itself stays.
  const cost = useInscriptions(({ store }) => computeInscriptionMaxCost(matrix, store.inventory).totalCost);
  return (
    <div className={styles.bar}>
      <Button size="small" variant="jade" waiting={busy} onClick={upgradePageToMax}>
        {say('一键升满', 'Max Page')}
        {cost > 0 && <InscriptionDustIcon />}
        {cost > 0 && formatNumber(cost)}
      </Button>
      <Button size="small" onClick={() => clearInscriptionSlots('all')}>
        {say('全部卸下', 'Clear All')}
      </Button>
    </div>
  );
}

interface AttributesProps {
  matrix: InscriptionPage;
  shards: readonly string[];
  heroId: string;
}

function Attributes({ heroId, ...page }: AttributesProps) {
  // `heroId` only sets the starting value. A different prop later leaves the previewed hero as it
  // is, until this component is mounted anew.
  const [previewHeroId, onChangePreviewHero] = useState(heroId);
  const hoverDelta = useWorkshop((workshop) => workshop.hoverDelta);
  return <InscriptionAttributePanel {...page} {...{ previewHeroId, onChangePreviewHero, hoverDelta }} />;
}

/**
 * Clears the preview for an empty slot (`null`), for no slot (`undefined`) and for an id that
 * `getInscription` doesn't find. The mode `show` makes the hover line print the bare name, since
 * this inscription is already on the page and adds nothing new.
 */
function previewSlot(entry: InscriptionSlot | null | undefined): void {
  const inscription = entry && getInscription(entry.id);
  if (!inscription) {
    useWorkshop.setState({ hoverDelta: null });
    return;
  }
  const name = `${say(inscription.nameZh, inscription.nameEn)} Lv.${entry.level}`;
  const stats = getInscriptionStatsAtLevel(entry.id, entry.level);
  useWorkshop.setState({ hoverDelta: { name, stats, mode: 'show' } });
}
