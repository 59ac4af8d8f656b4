/*
 * Holds the state that the tabs of the watch centre share and starts what they choose. The seed
 * feeds the ranked exhibitions, the casting feeds the picker, and the view settings from the
 * footer go into live matches and exhibitions alike. Replays start from their own rows and don't
 * use these settings. Since the state lives here, it outlasts a change of tab, which removes the
 * contents of the tab before.
 */
import { useState } from 'react';
import { useAccount } from '#app/account/account-model';
import { apiClient } from '#app/account/api-client';
import {
  type Exhibition,
  type FirstView,
  launchExhibition,
  spectateLiveMatch,
} from '#app/battle/launch/spectator-launches';
import { DIRECTOR_STYLE_WORDS, FOG_VIEW_WORDS, viewOptions } from '#app/battle/observer/view-words';
import type { PanelProps } from '#app/shell/shell-model';
import { Button } from '#ui/controls/button.tsx';
import { Select } from '#ui/controls/fields.tsx';
import { Tabs } from '#ui/controls/tabs.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Window } from '#ui/layers/window.tsx';
import { ExhibitionPicker } from './exhibition-picker.tsx';
import { exhibitionOfCasting, freshSeed, startCasting } from './exhibitions';
import { LiveMatches } from './live-matches.tsx';
import { CloudReplays, VaultReplays } from './replay-lists.tsx';
import { TierMatches } from './tier-matches.tsx';
import styles from './watch-centre.module.css';

/**
 * Shows matches of other players, matches between bots, and the player's own replays. `subject` may be
 * "replays" to open that tab.
 */
export function WatchCenterModal({ subject, onClose }: PanelProps) {
  const { say } = useI18n();
  const regionId = useAccount((account) => account.regionId);
  // Live matches need both an online account and a login. The cloud replays below ask for the
  // login alone.
  const isOnline = useAccount((account) => account.online) && apiClient.loggedIn;
  // The subject counts only on opening; later changes of tab are the player's.
  const [tab, setTab] = useState(subject === 'replays' ? 'replays' : 'live');
  // The function itself is passed, so React calls it for the first render only. Calling it here
  // would make an unused seed on each render.
  const [seed, setSeed] = useState(freshSeed);
  // Kept above the picker, so that names and heroes survive a visit to another tab.
  const [casting, setCasting] = useState(() => startCasting('classic_5v5', 'dacheng'));
  // Both settings are required, so the selects have a value from the start.
  const [view, setView] = useState<Required<FirstView>>({
    initialFogView: 'all',
    initialDirectorStyle: 'auto',
  });
  // The view is spread last and wins over any view settings in the exhibition.
  const launch = (exhibition: Exhibition) => launchExhibition({ ...exhibition, ...view });
  // The values must match the comparisons with tab below, or a tab would open empty.
  const tabs = [
    { value: 'live', label: say('实时对局', 'Live') },
    { value: 'custom', label: say('自选演武', 'Exhibition') },
    { value: 'replays', label: say('对局录像', 'Replays') },
  ];
  // The button depends on the tab: the live tab draws a new seed, and otherwise the casting is
  // launched. That second case means the exhibition tab, since the replays tab gets no footer.
  const footer = (
    <div className={styles.foot}>
      <Select
        hideLabel
        label={say('视野', 'Vision')}
        options={viewOptions(FOG_VIEW_WORDS)}
        value={view.initialFogView}
        onChange={(initialFogView) => setView({ ...view, initialFogView })}
      />
      <Select
        hideLabel
        label={say('运镜', 'Camera')}
        options={viewOptions(DIRECTOR_STYLE_WORDS, say('运镜 · ', 'Camera · '))}
        value={view.initialDirectorStyle}
        onChange={(initialDirectorStyle) => setView({ ...view, initialDirectorStyle })}
      />
      {tab === 'live' ? (
        <Button glyph="refresh" onClick={() => setSeed(freshSeed())}>
          {say('换一批对阵', 'New line-ups')}
        </Button>
      ) : (
        <Button variant="gold" glyph="eye" onClick={() => launch(exhibitionOfCasting(casting))}>
          {say('开始演武', 'Start exhibition')}
        </Button>
      )}
    </div>
  );
  return (
    <Window
      title={say('观战中心', 'Watch Center')}
      size="full"
      onClose={onClose}
      tools={<Tabs label={say('观战方式', 'What to watch')} options={tabs} value={tab} onChange={setTab} />}
      footer={tab !== 'replays' && footer}
      className={styles.body}
    >
      {tab === 'live' && isOnline && (
        <LiveMatches
          regionId={regionId}
          onSpectate={(match, startMode) => spectateLiveMatch(match, { ...view, startMode })}
        />
      )}
      {tab === 'live' && <TierMatches seed={seed} onLaunch={launch} />}
      {tab === 'custom' && <ExhibitionPicker casting={casting} onChange={setCasting} />}
      {tab === 'replays' && <VaultReplays />}
      {tab === 'replays' && apiClient.loggedIn && <CloudReplays />}
    </Window>
  );
}
