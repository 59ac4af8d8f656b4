/*
 * Draws the events page: a rail of categories and, below it, the body of the chosen one. A table
 * gives each category its label, its body and, for some, a check that lights a badge. All of them
 * read one object made from the events store and the caller's hero callback. The visit hook is
 * given the loader, and until the data that a body needs is in the store, the page shows a loading
 * line or the stored error with a retry.
 */
import type { ReactNode } from 'react';
import layout from '#app/collection/prep/prep.module.css';
import { useChoice, useVisit } from '#app/collection/prep/use-visit';
import type { ActiveEvents } from '#shared/account-api/events';
import { claimableIds, type TaskBoard } from '#shared/economy/events/task-board';
import type { TextPair } from '#shared/text/text-pair';
import { Tabs } from '#ui/controls/tabs.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Failed, Loading } from '#ui/surfaces/list.tsx';
import { CheckInView, GiftCodesView } from './daily-gift-views.tsx';
import { type Extras, loadEvents, useEvents } from './events-model';
import { SkinVoteView, type TryHero, WeekendBuffsView, WeeklyFreeHeroesView } from './festival-views.tsx';
import { ActivityView, BountiesView } from './task-views.tsx';
import { TokenEventView } from './token-event-view.tsx';

/**
 * The three parts are null independently of each other, so a category can be drawn while the data
 * of another is still missing.
 */
interface Shown {
  board: TaskBoard | null;
  active: ActiveEvents | null;
  extras: Extras | null;
  onTryHero: TryHero;
}

interface Category {
  label: TextPair;
  /** Returns null until its part has been loaded. */
  view(shown: Shown): ReactNode;
  /** Whether there is something to claim. */
  hasReward?(shown: Shown): boolean | undefined;
}

/**
 * The order of the entries is the order of the tabs. As a Map, it also answers `has` for its own
 * keys only, not for inherited names such as `toString`.
 */
const CATEGORIES = new Map(
  Object.entries<Category>({
    bounties: {
      label: ['悬赏任务', 'Bounties'],
      view: ({ board }) => board && <BountiesView {...board} />,
      hasReward: ({ board }) =>
        board?.tasks.some(({ progress, target, claimed }) => progress >= target && !claimed),
    },
    activity: {
      label: ['活跃等级', 'Activity'],
      view: ({ board }) => board && <ActivityView {...board} />,
      // With the task list emptied, finished bounties do not count here. They light the badge of
      // their own category instead.
      hasReward: ({ board }) => board !== null && claimableIds({ ...board, tasks: [] }).length > 0,
    },
    checkin: {
      label: ['每日签到', 'Check-in'],
      view: ({ active }) => active && <CheckInView {...active} />,
      // The comparison with `false` matters: before loading, the value is undefined, which must
      // not light the badge as `!undefined` would.
      hasReward: ({ active }) =>
        active?.dailyCheckIn.checkedInToday === false ||
        active?.onlineRewards.tiers.some(({ reached, claimed }) => reached && !claimed),
    },
    token: {
      label: ['英雄狂欢', 'Hero Party'],
      // Only the first event is shown, and the badge check reads its missions directly, so loaded
      // data must hold at least one event.
      view: ({ active }) => active && <TokenEventView {...active.events[0]} />,
      hasReward: ({ active }) => active?.events[0].missions.some(({ claimable }) => claimable),
    },
    codes: {
      label: ['礼包口令', 'Gift codes'],
      view: ({ active }) => active && <GiftCodesView {...active} />,
    },
    vote: { label: ['皮肤票选', 'Skin vote'], view: ({ extras }) => extras && <SkinVoteView {...extras} /> },
    free: {
      label: ['本周限免', 'Free heroes'],
      view: ({ extras, onTryHero }) => extras && <WeeklyFreeHeroesView {...extras} onTry={onTryHero} />,
    },
    buffs: { label: ['周末增益', 'Buffs'], view: ({ extras }) => extras && <WeekendBuffsView {...extras} /> },
  }),
);

interface EventsTabProps {
  initialEventCat?: string;
  onTryHero: TryHero;
}

export function EventsTab({ initialEventCat = '', onTryHero }: EventsTabProps) {
  const { say } = useI18n();
  // The whole state is taken, not just the part of the open category, because the badges of the
  // other categories need theirs too.
  const shown = { ...useEvents(), onTryHero };
  // A key that the table lacks gives way to 'bounties'. The lookup in the page body asserts that
  // it finds an entry, so the choice must stay a key of the table.
  const [category, setCategory] = useChoice(
    'events',
    CATEGORIES.has(initialEventCat) ? initialEventCat : 'bounties',
  );
  useVisit(useEvents, loadEvents);
  // Categories without a reward check, such as the skin vote, get an undefined badge.
  const options = [...CATEGORIES].map(([value, { label, hasReward }]) => ({
    value,
    label: say(...label),
    badge: hasReward?.(shown),
  }));
  // The error appears only where the body is null, so data that is already loaded stays visible if
  // a later load fails. The `key` makes React build a new page element for each category, so no
  // element state carries over from the last one.
  return (
    <>
      <Tabs rail label={say('活动', 'Events')} options={options} value={category} onChange={setCategory} />
      <div key={category} className={layout.page}>
        {CATEGORIES.get(category)!.view(shown) ??
          (shown.error ? <Failed message={shown.error} onRetry={loadEvents} /> : <Loading />)}
      </div>
    </>
  );
}
