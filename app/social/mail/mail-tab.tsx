/*
 * Draws the mailbox: a filtered list of envelopes with two sweep buttons on the left, the open
 * letter on the right. Its state sits in `useMail`; clicks call the actions of the mail model, and
 * the changed store redraws both sides. The filter affects just what is displayed, whereas the
 * sweep buttons work on the whole mailbox.
 */
import layout from '#app/shell/window-layout.module.css';
import { hasUnclaimed, isMailPending } from '#shared/account-api/mail';
import { Button, IconButton } from '#ui/controls/button.tsx';
import { Card } from '#ui/controls/card.tsx';
import { Select } from '#ui/controls/fields.tsx';
import { onFirstClick } from '#ui/controls/steady-press';
import { InventoryItemIcon } from '#ui/icons/icons.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/marks/badge.tsx';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import { Empty, List } from '#ui/surfaces/list.tsx';
import { Panel } from '#ui/surfaces/panel.tsx';
import { expiryLabel, type Letter, mailAttachmentLabel } from './letters';
import styles from './mail.module.css';
import {
  claimAllMails,
  claimMail,
  deleteMail,
  deleteReadMails,
  loadMail,
  openMail,
  useMail,
} from './mail-model';

/**
 * The error appears only while there are no mails at all, so a failed refresh leaves the earlier
 * list in view. The highlight of the claim button looks at all mails and not at the filtered ones,
 * in line with what the button claims.
 */
export function MailTab() {
  const { say } = useI18n();
  const { mails, failed, selectedId, filter } = useMail();
  // Stays undefined while nothing is loaded, so `List` is not given an empty list too early.
  const listed = mails?.filter(({ category }) => filter === 'all' || category === filter);
  // If the filter hides the selected letter, the first listed one is shown in its place.
  // `selectedId` keeps its value, so the earlier letter returns with the filter. A letter shown
  // this way has not gone through `openMail` and is not marked as read.
  const shown = listed?.find(({ mailId }) => mailId === selectedId) ?? listed?.[0];
  // The values are compared with the category of each letter, except for `all`, which lets
  // everything through. `as const` keeps them literal, so that they fit the type of the filter in
  // the store.
  const filters = [
    { value: 'all', label: say('全部仙邮', 'All mail') },
    { value: 'system', label: say('系统', 'System') },
    { value: 'social', label: say('道友', 'Friends') },
    { value: 'sect', label: say('宗门', 'Sect') },
    { value: 'tribunal', label: say('天衡司', 'Tribunal') },
  ] as const;
  return (
    <div className={styles.mailbox}>
      <div className={layout.column}>
        <Select
          hideLabel
          label={say('分类', 'Category')}
          options={filters}
          value={filter}
          onChange={(filter) => useMail.setState({ filter })}
        />
        <List
          items={listed}
          error={failed && !mails ? say('仙邮未能载入', "Your mail couldn't be loaded") : null}
          onRetry={loadMail}
          keyOf={({ mailId }) => mailId}
          className={layout.fill}
          empty={<Empty glyph="mail" title={say('暂无仙邮', 'No mail')} />}
        >
          {(mail) => <Envelope mail={mail} selected={mail === shown} />}
        </List>
        <div className={styles.sweeps}>
          <Button size="small" onClick={onFirstClick(deleteReadMails)}>
            {say('清理已读', 'Clear read')}
          </Button>
          <Button
            size="small"
            variant={mails?.some(hasUnclaimed) ? 'jade' : 'ink'}
            onClick={onFirstClick(claimAllMails)}
          >
            {say('一键领取', 'Claim all')}
          </Button>
        </div>
      </div>
      <Panel inset className={styles.letter}>
        {shown ? (
          <OpenLetter key={shown.mailId} mail={shown} />
        ) : (
          <Empty title={say('好友赠礼与系统通知会送到这里', 'Gifts from friends and notices arrive here')} />
        )}
      </Panel>
    </div>
  );
}

function Envelope({ mail, selected }: { mail: Letter; selected: boolean }) {
  const { say } = useI18n();
  const { title, claimed, read } = mail;
  // `claimed` is tested first because claiming sets `read` as well; the other way round, a claimed
  // letter would be labelled "Read". The label is used only when there is no gift left to claim,
  // since the gift badge takes its place otherwise.
  const state = claimed ? say('已领取', 'Claimed') : read ? say('已读', 'Read') : say('未读', 'Unread');
  return (
    <Card selected={selected} title={title} className={styles.envelope} onClick={() => openMail(mail)}>
      <span>{title || say('仙界传书', 'Celestial Mail')}</span>
      <span className={styles.dot} data-pending={isMailPending(mail)} />
      <Expiry {...mail} />
      {hasUnclaimed(mail) ? <Badge tone="gold">{say('含礼盒', 'Gift')}</Badge> : <Badge>{state}</Badge>}
    </Card>
  );
}

/**
 * Keyed by `mailId` where it is used, so another letter mounts afresh and starts at the top
 * instead of at the old scroll position. The delete button is there even with an unclaimed gift,
 * since `deleteMail` deals with that case. The claim button goes away once the store holds the
 * letter as claimed.
 */
function OpenLetter({ mail }: { mail: Letter }) {
  const { say } = useI18n();
  return (
    <>
      <div className={layout.scroll}>
        <h3>{mail.title}</h3>
        <p className={layout.prose}>{mail.body}</p>
        <Expiry {...mail} />
        <div className={styles.attachments} data-claimed={mail.claimed}>
          {mail.attachments.map(mailAttachmentLabel).map(({ label, iconId }) => (
            <span key={label}>
              <InventoryItemIcon itemId={iconId} size={52} />
              {label}
            </span>
          ))}
        </div>
      </div>
      <div className={layout.bar}>
        <IconButton
          glyph="trash"
          label={say('删除', 'Delete')}
          onClick={onFirstClick(() => deleteMail(mail))}
        />
        {hasUnclaimed(mail) && (
          <Button variant="gold" className={layout.end} onClick={() => claimMail(mail)}>
            {say('领取附件', 'Claim gift')}
          </Button>
        )}
      </div>
    </>
  );
}

/**
 * Accepts a whole letter so that callers can spread it, but reads just `expiresAt`. The label is
 * worked out on rendering and does not count down by itself.
 */
function Expiry({ expiresAt }: Letter) {
  return (
    <span className={styles.expiry}>
      <LineGlyphIcon name="clock" size={13} />
      {expiryLabel(expiresAt)}
    </span>
  );
}
