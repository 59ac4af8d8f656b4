/*
 * Puts the account's recent matches beside the replays saved on the device. The matches come from
 * the profile store, and MissingMatches takes their place while they are absent; SavedReplays gets
 * no props and doesn't depend on them.
 */
import { useStore } from 'zustand';
import layout from '#app/shell/window-layout.module.css';
import { useI18n } from '#ui/language/use-i18n';
import { Failed, Loading } from '#ui/surfaces/list.tsx';
import { Heading } from '#ui/surfaces/panel.tsx';
import type { SectionProps } from '../use-own-profile';
import { MatchList } from './match-list.tsx';
import { SavedReplays } from './saved-replays.tsx';

export function HistorySection({ model }: SectionProps) {
  const { say } = useI18n();
  // An empty array is truthy and goes to MatchList, which has its own message for it.
  // MissingMatches is meant for a history that isn't there at all.
  const history = useStore(model.store, (profile) => profile.history);
  return (
    <div className={layout.columns}>
      <div className={layout.column}>
        <Heading>{say('近期对局', 'Recent matches')}</Heading>
        <div className={layout.scroll}>
          {history ? <MatchList matches={history} /> : <MissingMatches model={model} />}
        </div>
      </div>
      <div className={layout.column}>
        <Heading>{say('本机录像', 'Saved replays')}</Heading>
        <SavedReplays />
      </div>
    </div>
  );
}

/** In place of what the player's matches tell, until they have been loaded. */
export function MissingMatches({ model }: SectionProps) {
  const { say } = useI18n();
  // Loading is checked first, so the failure message with its retry appears only once no load is
  // under way.
  if (useStore(model.store, (profile) => profile.loading)) return <Loading />;
  return <Failed message={say('战绩未能载入', "Couldn't load your matches")} onRetry={() => model.load()} />;
}
