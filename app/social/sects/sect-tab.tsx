/*
 * Lays out the sect panel and keeps its two stores fresh while it is open. Players with an account
 * get tabs whose current choice lives in useSects; others get the demonstration. Reloads run in a
 * chain: a changed badge or region in the account reloads useSects, and a new status there reloads
 * the world sects behind the strip.
 */
import { useEffect } from 'react';
import { useAccount } from '#app/account/account-model';
import { apiClient } from '#app/account/api-client';
import layout from '#app/collection/prep/prep.module.css';
import { useVisit } from '#app/collection/prep/use-visit';
import { Tabs } from '#ui/controls/tabs.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { MySectView } from './my-sect-view.tsx';
import { FoundSectForm } from './sect-forms.tsx';
import { FormingSects, SectDirectory, SectRanking } from './sect-lists.tsx';
import { countSectNotices, reloadSectData, type SectTabId, showSectTab, useSects } from './sect-model';
import { DemoSects, WorldSectStrip } from './world-sect-views.tsx';
import { loadWorldSects } from './world-sects';

/**
 * The order of the entries is the order of the tabs. Keys are cast to SectTabId further down, so a
 * key outside that union would not be noticed there.
 */
const TABS = {
  my_sect: { zh: '我的宗门', en: 'My Sect', View: MySectView },
  directory: { zh: '仙门招新', en: 'Recruit', View: SectDirectory },
  create: { zh: '开宗立派', en: 'Found', View: FoundSectForm },
  forming: { zh: '筹备建宗', en: 'Forming', View: FormingSects },
  ranking: { zh: '宗门天榜', en: 'Ranking', View: SectRanking },
};

export function SectTab() {
  // Loads the sect shown in the strip again whenever the panel has received new data.
  useEffect(() => {
    void loadWorldSects();
    // Both statuses must exist, because the first one to arrive needs no second load beside the
    // one just started. A failed reload keeps the same status object and so triggers nothing.
    return useSects.subscribe(
      (now, before) => now.status && before.status && now.status !== before.status && loadWorldSects(),
    );
  }, []);
  return apiClient.loggedIn ? <SectPanel /> : <DemoSects />;
}

function SectPanel() {
  const { say } = useI18n();
  const tab = useSects((sects) => sects.tab);
  const notices = useSects(({ status }) => countSectNotices(status));
  useVisit(useSects, reloadSectData);
  useEffect(
    () =>
      useAccount.subscribe(
        (now, before) =>
          (now.badges.sectChanges !== before.badges.sectChanges || now.regionId !== before.regionId) &&
          reloadSectData(),
      ),
    [],
  );
  const options = Object.entries(TABS).map(([value, { zh, en }]) => ({
    value: value as SectTabId,
    label: say(zh, en),
    badge: value === 'my_sect' && notices,
  }));
  const { View } = TABS[tab];
  return (
    <>
      <Tabs rail label={say('宗门', 'Sect')} options={options} value={tab} onChange={showSectTab} />
      <div className={layout.page}>
        <WorldSectStrip />
        <View />
      </div>
    </>
  );
}
