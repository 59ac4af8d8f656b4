/*
 * Puts the whole workshop together: the window, its head with tabs and save button, the open tab
 * and the dialogs above it. When it opens, it enters the workshop state for a hero or tab, asks
 * for the latest pages and starts the keyboard shortcuts. The tab contents appear only once the
 * pages have been read. Every way out passes through leaveBy, which either goes at once or opens
 * the leave dialog if there are unsaved changes. Tab, dialog and busy state live in the workshop
 * model, so the parts read them without passing props.
 */
import { useEffect, useLayoutEffect, useState } from 'react';
import { useAccount } from '#app/account/account-model';
import { useSelections } from '#app/shell/selections-model';
import { openPanel, type PanelProps } from '#app/shell/shell-model';
import { useViewport } from '#app/shell/viewport-model';
import type { TextPair } from '#shared/text/text-pair';
import { Button } from '#ui/controls/button.tsx';
import { Tabs } from '#ui/controls/tabs.tsx';
import { formatNumber } from '#ui/language/amounts';
import { useI18n } from '#ui/language/use-i18n';
import { Drawer } from '#ui/layers/drawer.tsx';
import { Window } from '#ui/layers/window.tsx';
import { CountBadge } from '#ui/marks/badge.tsx';
import { Failed, Loading } from '#ui/surfaces/list.tsx';
import { InscriptionDustIcon } from '../badges/dust-icon.tsx';
import { refreshInscriptions, useInscriptions } from '../inscription-model';
import { Assembly } from './assembly.tsx';
import { DaoRunePanel } from './dao-rune-panel.tsx';
import { recycleUnusedInscriptions, resetOwnedInscription, upgradeOwnedInscription } from './dust-actions';
import { InscriptionBag } from './inscription-bag.tsx';
import { applyPresetToCurrentPage, createInscriptionPage } from './page-editing';
import { InscriptionPageList } from './page-list.tsx';
import { saveWorkshopPages } from './page-saving';
import { InscriptionPresetLibrary } from './preset-library.tsx';
import styles from './workshop.module.css';
import { BindDialog, LeaveDialog, ShareDialog } from './workshop-dialogs.tsx';
import { listenToWorkshopKeys } from './workshop-keys';
import {
  closeDialog,
  enterWorkshop,
  ownedRunes,
  setCurrentRunePage,
  showDialog,
  useCurrentPage,
  useWorkshop,
  WORKSHOP_TABS,
  type WorkshopTab,
} from './workshop-model';

const TAB_NAMES: Record<WorkshopTab, TextPair> = {
  assembly: ['装配', 'Slots'],
  dao: ['道统', 'Runes'],
  presets: ['推荐', 'Presets'],
  bag: ['背包', 'Bag'],
};

/** `subject` is a tab, or the id of the hero whose page is opened. */
export function InscriptionWorkshopModal({ subject, onClose }: PanelProps) {
  const { say } = useI18n();
  // "bag" is found here and opens that tab. A hero id matches no tab, leaves this undefined and is
  // used as the hero below.
  const initialSubTab = WORKSHOP_TABS.find((tab) => tab === subject);
  const lobbyHeroId = useSelections(({ heroId }) => heroId);
  // With a tab or no subject at all, the hero selected in the lobby is used.
  const heroId = subject && !initialSubTab ? subject : lobbyHeroId;
  const isRead = useInscriptions((inscriptions) => inscriptions.isRead);
  // lastSaved is null as long as nothing differs from the saved state.
  const isUnsaved = useInscriptions(({ lastSaved }) => lastSaved !== null);
  const dialog = useWorkshop((workshop) => workshop.dialog);
  // Separates "still asking" from "asked without success", as isRead is false in both cases.
  const [hasAsked, setHasAsked] = useState(false);
  // React calls a function given to useState or its setter, so a callback that is to be stored
  // must be wrapped in another one. Without the arrow, onClose would run during the first render.
  const [onLeave, setOnLeave] = useState(() => onClose);
  // Remembers the way out while the dialog is open, so that the player ends up where he was
  // heading, be it the store or out of the workshop.
  const leaveBy = (way: () => void) => {
    if (!isUnsaved) return way();
    setOnLeave(() => way);
    showDialog('leave');
  };
  // A layout effect runs before the browser paints, so the state of an earlier visit doesn't flash
  // up. It runs again if the hero or the tab to open changes, and whatever enterWorkshop returns
  // serves as its cleanup.
  useLayoutEffect(() => enterWorkshop(heroId, initialSubTab), [heroId, initialSubTab]);
  // Runs once per mount. The function returned by listenToWorkshopKeys is the cleanup, so the
  // shortcuts end with the workshop.
  useEffect(() => {
    void refreshInscriptions().then(() => setHasAsked(true));
    return listenToWorkshopKeys();
  }, []);
  // Shown while isRead is false: first the loading sign, then, once the first request has ended
  // without pages, a message with a retry button. hasAsked stays true, so the message remains
  // during a retry.
  const unread = hasAsked ? (
    <Failed
      message={say('未能读取云端铭文页', "Your pages couldn't be read")}
      onRetry={refreshInscriptions}
    />
  ) : (
    <Loading />
  );
  return (
    <>
      <Window
        flush
        size="full"
        title={say('灵纹工坊', 'Runes')}
        tools={isRead && <HeadTools isUnsaved={isUnsaved} />}
        className={styles.workshop}
        onClose={() => leaveBy(onClose)}
      >
        {isRead ? (
          <OpenTab heroId={heroId} onOpenStore={() => leaveBy(() => openPanel('store', 'item'))} />
        ) : (
          unread
        )}
      </Window>
      {dialog === 'share' && <ShareDialog />}
      {dialog === 'bind' && <BindDialog />}
      {dialog === 'leave' && <LeaveDialog onLeave={onLeave} />}
      {dialog === 'pages' && (
        <Drawer side="left" title={say('铭文页', 'Your pages')} onClose={closeDialog}>
          <InscriptionPageList />
        </Drawer>
      )}
    </>
  );
}

/**
 * The tabs, the amount of dust and the save button, drawn only after the pages have been read.
 * Changing the tab also clears hoverDelta, since the item under the pointer goes away with the old
 * tab and its preview would otherwise remain.
 */
function HeadTools({ isUnsaved }: { isUnsaved: boolean }) {
  const { say } = useI18n();
  const tab = useWorkshop((workshop) => workshop.tab);
  const busy = useWorkshop((workshop) => workshop.busy);
  const dust = useInscriptions(({ store }) => store.dust);
  return (
    <>
      <Tabs
        label={say('灵纹工坊', 'Runes')}
        className={styles.tabs}
        options={WORKSHOP_TABS.map((value) => ({ value, label: say(...TAB_NAMES[value]) }))}
        value={tab}
        onChange={(tab) => useWorkshop.setState({ tab, hoverDelta: null })}
      />
      <span className={styles.dust} title={say('铭文碎片', 'Inscription dust')}>
        <InscriptionDustIcon size={22} />
        {formatNumber(dust)}
      </span>
      <span className={styles.save}>
        <Button size="small" variant="gold" title="Ctrl+S" waiting={busy} onClick={saveWorkshopPages}>
          {say('保存同步', 'Save')}
        </Button>
        <CountBadge count={isUnsaved} />
      </span>
    </>
  );
}

/**
 * The bag and the presets fill the window alone, while the other two tabs stand beside the page
 * list. The hooks come before the early returns because React needs them in the same order on each
 * render.
 */
function OpenTab({ heroId, onOpenStore }: { heroId: string; onOpenStore: () => void }) {
  const tab = useWorkshop((workshop) => workshop.tab);
  const isTouch = useViewport(({ controlMode }) => controlMode === 'mobile');
  if (tab === 'bag') return <Bag />;
  if (tab === 'presets') {
    return (
      <InscriptionPresetLibrary
        selectedHeroId={heroId}
        onApplyToCurrent={applyPresetToCurrentPage}
        onCreateAndBindHero={(bindHeroId, template) => createInscriptionPage({ ...template, bindHeroId })}
      />
    );
  }
  return (
    <>
      <aside className={styles.pages}>
        <InscriptionPageList />
      </aside>
      {tab === 'dao' ? <Dao onOpenStore={onOpenStore} /> : <Assembly {...{ heroId, isTouch }} />}
    </>
  );
}

/**
 * Connects the rune panel with the current page. Its changes go straight to setCurrentRunePage and
 * stay unsaved until the player saves. ownedRunes serves as the selector here, so the panel
 * follows the account.
 */
function Dao({ onOpenStore }: { onOpenStore: () => void }) {
  return (
    <DaoRunePanel
      runePage={useCurrentPage().runePage}
      ownedRunes={useAccount(ownedRunes)}
      onChangeRunePage={setCurrentRunePage}
      onOpenStore={onOpenStore}
    />
  );
}

/**
 * Takes the inventory, pages and dust from one store object, so the three belong to the same state
 * when the bag draws them.
 */
function Bag() {
  const { inventory, pages, dust } = useInscriptions(({ store }) => store);
  return (
    <InscriptionBag
      {...{ inventory, pages, dust }}
      onUpgrade={upgradeOwnedInscription}
      onReset={resetOwnedInscription}
      onRecycleUnused={recycleUnusedInscriptions}
    />
  );
}
