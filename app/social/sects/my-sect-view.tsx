/*
 * Shows the player's own sect as tabs, chosen by rank, for the roster, chat, duties, applications
 * and settings. All of it hangs on the status in the sect store: without a status there is a
 * loading or failure message, and without a sect a way to the directory. The duties call the sect
 * actions and keep no result themselves; new figures arrive through the store. Chat is the
 * exception, as it joins a loaded history with the live lines of the lobby.
 */
import { useCallback, useEffect, useState } from 'react';
import layout from '#app/collection/prep/prep.module.css';
import { useChoice } from '#app/collection/prep/use-visit';
import { GoalRow, RewardsPicture } from '#app/economy/events/claim-marks.tsx';
import { formatRewardList } from '#app/economy/gift-claims';
import { ChatEntry } from '#app/lobby/chat/chat-entry.tsx';
import { loadChatHistory } from '#app/lobby/chat/chat-history';
import { ChatLines } from '#app/lobby/chat/chat-lines.tsx';
import { sendChat } from '#app/lobby/chat/send-chat';
import { noteChannelSeen, useLobby } from '#app/shell/lobby-model';
import { openPanel } from '#app/shell/shell-model';
import { useListAnswer } from '#app/shell/use-answer';
import type { MySectStatus, OwnSect } from '#shared/account-api/sects';
import { isSectOfficer, mayReviewApplications, SECT_DONATIONS } from '#shared/social/sect-rules';
import { Button } from '#ui/controls/button.tsx';
import { onFirstClick } from '#ui/controls/steady-press';
import { Tabs } from '#ui/controls/tabs.tsx';
import { formatNumber } from '#ui/language/amounts';
import { useI18n } from '#ui/language/use-i18n';
import { ConfirmDialog } from '#ui/layers/confirm-dialog.tsx';
import { Badge } from '#ui/marks/badge.tsx';
import { Empty, Failed, Loading } from '#ui/surfaces/list.tsx';
import { Heading } from '#ui/surfaces/panel.tsx';
import text from '#ui/theme/text.module.css';
import { sectText } from './preset-texts';
import { checkInToSect, claimSectWeeklyQuest, donateToSect, leaveSect } from './sect-actions';
import { SectSettingsForm } from './sect-forms.tsx';
import { SectGrowthBar } from './sect-marks.tsx';
import { countSectNotices, mergeSectChat, reloadSectData, showSectTab, useSects } from './sect-model';
import { Applications, SectRoster } from './sect-roster.tsx';

export function MySectView() {
  const { say } = useI18n();
  const { status, error } = useSects();
  // The tab that was asked for, which may be one that the current rank doesn't offer; subview
  // below settles what is shown.
  const [wished, setWished] = useChoice('ownSectView', 'roster');
  // An error counts only while there is no status, so a failed reload leaves the sect on screen.
  if (!status) return error ? <Failed message={error} onRetry={reloadSectData} /> : <Loading />;
  if (!status.mySect) {
    return (
      <Empty glyph="flag" title={say('尚未加入宗门', "You haven't joined a sect")}>
        <Button size="small" onClick={() => showSectTab('directory')}>
          {say('寻访仙门', 'Find a sect')}
        </Button>
      </Empty>
    );
  }
  const { mySect, myRole, applications } = status;
  // A tab that the rank doesn't allow becomes false and is filtered out. The Duties badge leaves
  // out the applications, since the Requests tab counts them: 5 notices with 3 applications give
  // 2. This relies on countSectNotices including them.
  const options = [
    { value: 'roster', label: say('门人', 'Members') },
    { value: 'chat', label: say('传音', 'Chat') },
    { value: 'duties', label: say('修行', 'Duties'), badge: countSectNotices(status) - applications.length },
    mayReviewApplications(myRole) && {
      value: 'applications',
      label: say('申请', 'Requests'),
      badge: applications.length,
    },
    isSectOfficer(myRole) && { value: 'settings', label: say('设置', 'Settings') },
  ].filter((option) => option !== false);
  // An officer who is demoted while on Requests loses that tab and falls back to the roster. The
  // wish itself is kept, so the tab returns with the rank.
  const subview = options.some(({ value }) => value === wished) ? wished : 'roster';
  // The key on SectChat mounts it anew when the sect changes, so that the history of the former
  // sect is dropped and the new one is loaded.
  return (
    <>
      <Tabs label={mySect.nameZh} options={options} value={subview} onChange={setWished} />
      {subview === 'roster' && <SectRoster sect={mySect} myRole={myRole} />}
      {subview === 'chat' && <SectChat key={mySect.sectId} sectName={mySect.nameZh} />}
      {subview === 'duties' && <Duties sect={mySect} status={status} />}
      {subview === 'applications' && <Applications applications={applications} />}
      {subview === 'settings' && <SectSettingsForm sect={mySect} />}
    </>
  );
}

function SectChat({ sectName }: { sectName: string }) {
  // The empty dependency list keeps the loader the same function between renders, so the history
  // isn't asked for again with each chat line that arrives.
  const { answer: history, failure } = useListAnswer(useCallback(() => loadChatHistory('sect'), []));
  const live = useLobby((lobby) => lobby.worldChat);
  const unread = useLobby(({ unreadChat }) => unreadChat.sect ?? 0);
  // Runs when the chat opens and again when unread rises while it is open, so lines that arrive
  // before the player's eyes don't stay marked as new. At zero there is nothing to note.
  useEffect(() => {
    if (unread > 0) noteChannelSeen('sect');
  }, [unread]);
  // An undefined history means loading, but live lines are merged with an empty list meanwhile and
  // needn't wait for it. The sect's name goes along for the merge.
  return (
    <>
      <ChatLines
        {...failure}
        isLoading={history === undefined}
        followsOthers
        lines={mergeSectChat(history ?? [], live, sectName)}
        onInspect={({ fromRoleId }) => openPanel('profile', fromRoleId)}
      />
      <ChatEntry
        onSend={(text, options) => sendChat({ channel: 'sect', text, ...options })}
        failure={['宗门传音失败', 'Failed to send message']}
      />
    </>
  );
}

/**
 * Takes the whole status but reads only the check-in flag and the quests. Level, growth, motto and
 * member count come from the sect.
 */
function Duties({ sect, status: { checkedInToday, weeklyQuests } }: { sect: OwnSect; status: MySectStatus }) {
  const { say } = useI18n();
  // Leaving can't be undone from here, so the button only opens the dialog, and leaveSect runs on
  // its confirmation.
  const [isLeaving, setIsLeaving] = useState(false);
  // The dialog's warning depends on memberCount: at 1 the sect itself ends, and above that the
  // player loses only rank and record. Each donation button passes its own amount from
  // SECT_DONATIONS.
  return (
    <>
      <Heading
        tools={
          <>
            <Badge tone="gold">{`Lv.${sect.level}`}</Badge>
            <SectGrowthBar {...sect} />
          </>
        }
      >
        {say('宗门灵脉', 'Spirit vein')}
      </Heading>
      <div className={layout.wrap}>
        <Button variant="jade" disabled={checkedInToday} onClick={checkInToSect}>
          {checkedInToday ? say('今日已签到', 'Checked in today') : say('每日签到', 'Daily check-in')}
        </Button>
        {SECT_DONATIONS.map((amount) => (
          <Button key={amount} glyph="spirit_stone" onClick={onFirstClick(() => donateToSect(amount))}>
            {say(`捐 ${formatNumber(amount)}`, `Donate ${formatNumber(amount)}`)}
          </Button>
        ))}
      </div>
      <Heading>{say('宗门周常', 'Weekly quests')}</Heading>
      {weeklyQuests.map((quest) => (
        <GoalRow
          key={quest.id}
          goal={quest}
          picture={<RewardsPicture {...quest} />}
          title={say(quest.titleZh, quest.titleEn)}
          detail={formatRewardList(quest.rewards)}
          onClaim={() => claimSectWeeklyQuest(quest.id)}
        />
      ))}
      <div className={layout.line}>
        <p className={`${text.faint} ${layout.grow}`}>{sectText(sect.mottoZh)}</p>
        <Button size="small" variant="quiet" glyph="gate_exit" onClick={() => setIsLeaving(true)}>
          {say('退出宗门', 'Leave sect')}
        </Button>
      </div>
      {isLeaving && (
        <ConfirmDialog
          title={say('退出宗门', 'Leave sect')}
          onConfirm={leaveSect}
          onCancel={() => setIsLeaving(false)}
        >
          {sect.memberCount === 1
            ? say(
                '你是最后一名门人，退出后宗门将解散。',
                'You are its last member: the sect will be dissolved.',
              )
            : say(
                '退出后，你的职务与个人贡献将被清空。',
                'Your rank and your record in the sect will be lost.',
              )}
        </ConfirmDialog>
      )}
    </>
  );
}
