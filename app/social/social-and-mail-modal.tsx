/*
 * Shows friends, bonds, mail and tasks as the tabs of one window, with a count on each tab of what
 * waits for the player. The tab views get no props: they and this window meet in the stores of the
 * friends, mail and tasks models. Opening empties those stores first and then loads them; a new
 * social tick in the account store, or a call from useEachDay, loads them again. A public profile
 * lies on top for as long as the friends store names an inspected player.
 */
import { useEffect, useLayoutEffect, useState } from 'react';
import { useAccount } from '#app/account/account-model';
import { apiClient } from '#app/account/api-client';
import { openParty } from '#app/lobby/party-actions';
import { openChatDrawer } from '#app/shell/lobby-model';
import { closePanel, type PanelProps, useIsInAdventure } from '#app/shell/shell-model';
import { useEachDay } from '#app/shell/use-each-day';
import styles from '#app/shell/window-layout.module.css';
import { isMailPending } from '#shared/account-api/mail';
import { Button } from '#ui/controls/button.tsx';
import { Tabs } from '#ui/controls/tabs.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { lazyWindow } from '#ui/layers/lazy-window.tsx';
import { Window } from '#ui/layers/window.tsx';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import { BondsTab } from './bonds/bonds-tab.tsx';
import { forgetFriends, inspectPlayer, loadFriends, useFriends } from './friends/friends-model';
import { FriendsTab } from './friends/friends-tab.tsx';
import { forgetMail, loadMail, useMail } from './mail/mail-model';
import { MailTab } from './mail/mail-tab.tsx';
import { forgetTasks, isClaimable, loadTasks, useTasks } from './mail/tasks-model';
import { TasksTab } from './mail/tasks-tab.tsx';

const PublicProfileWindow = lazyWindow(
  async () => (await import('./profile/public-profile-window.tsx')).PublicProfileWindow,
);

/**
 * The first entry is the fallback for a subject that names no tab. Each value must also be a key
 * of the badges in SocialWindow, which are looked up by it.
 */
const TABS = [
  { value: 'friends', name: ['道友录', 'Friends'], glyph: 'people', View: FriendsTab },
  { value: 'relations', name: ['仙缘亲密', 'Bonds'], glyph: 'heart', View: BondsTab },
  { value: 'mail', name: ['仙邮传书', 'Mail'], glyph: 'mail', View: MailTab },
  { value: 'tasks', name: ['仙务公告', 'Tasks'], glyph: 'scroll', View: TasksTab },
] as const;

/** The subject is a tab, or the role id of a friend whose private chat is opened. */
export function SocialAndMailModal(props: PanelProps) {
  // A message may be answered while the window is open for something else.
  return <SocialWindow key={props.subject} {...props} />;
}

function SocialWindow({ subject, onClose }: PanelProps) {
  const { say } = useI18n();
  // The subject counts only as the initial state. A later one takes effect because the key in
  // SocialAndMailModal mounts the window anew.
  const [tabId, setTabId] = useState(subject);
  // A role id matches no tab, so a window opened for a friend's chat starts on the friends tab.
  const tab = TABS.find(({ value }) => value === tabId) ?? TABS[0];
  const inspected = useFriends((friends) => friends.inspected);
  useLoading(subject);
  // Friends, mail and tasks have no count, rather than 0, until their lists are loaded.
  const badges = {
    friends: useFriends(({ lists }) => lists?.requests.length),
    relations: useFriends(({ bonds }) => bonds.incoming.length),
    mail: useMail(({ mails }) => mails?.filter(isMailPending).length),
    tasks: useTasks(({ tasks }) => tasks?.filter(isClaimable).length),
  };
  const options = TABS.map(({ value, name: [zh, en], glyph }) => ({
    value,
    label: say<string>(zh, en),
    icon: <LineGlyphIcon name={glyph} />,
    badge: badges[value],
  }));
  // Closes before it goes on: the other way round, closePanel could shut a panel that go has just
  // opened.
  const leaveFor = (go: () => unknown) => () => {
    closePanel();
    go();
  };
  // In an adventure, a friend can be answered, but party and chat are in the lobby.
  const tools = !useIsInAdventure() && (
    <div className={styles.bar}>
      <Button
        size="small"
        variant="quiet"
        glyph="flag"
        disabled={!apiClient.loggedIn}
        onClick={leaveFor(openParty)}
      >
        {say('组队', 'Party')}
      </Button>
      <Button size="small" variant="quiet" glyph="globe" onClick={leaveFor(() => openChatDrawer('world'))}>
        {say('世界传音', 'World chat')}
      </Button>
    </div>
  );
  const title = say('仙缘', 'Social');
  // Takes tab.value and not tabId, which may be a role id that no option has.
  const rail = <Tabs rail label={title} options={options} value={tab.value} onChange={setTabId} />;
  return (
    <Window {...{ title, tools, rail, onClose }} size="large" flush className={styles.body}>
      <tab.View />
      {inspected && <PublicProfileWindow roleId={inspected} onClose={() => inspectPlayer()} />}
    </Window>
  );
}

/** Resets the window when it opens, and loads everything again when the lobby reports a change. */
function useLoading(partnerId: string | undefined): void {
  const socialRefreshTick = useAccount(({ badges }) => badges.social);
  // A layout effect runs before the paint and before the loading effect below, so the content of
  // the last visit does not flash up and the loads start from emptied stores. The partner is set
  // after the reset, which could otherwise wipe it out; a tab name matches no role id and leaves
  // it undefined.
  useLayoutEffect(() => {
    for (const forget of [forgetFriends, forgetMail, forgetTasks]) forget();
    const partner = useAccount.getState().friends.find(({ roleId }) => roleId === partnerId);
    useFriends.setState({ partner });
  }, [partnerId]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the tick is the reason to load.
  useEffect(() => {
    loadAll();
  }, [socialRefreshTick]);
  useEachDay(loadAll);
}

/**
 * The loads run side by side and nobody awaits them, so each loader has to deal with its own
 * failure.
 */
function loadAll(): void {
  for (const load of [loadFriends, loadMail, loadTasks]) void load();
}
