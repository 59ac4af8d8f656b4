/*
 * Renders chat lines for any chat of the lobby or draft. ChatLines receives lines with the oldest
 * first and turns them round, so the newest is the first child of the log and scroll offset 0
 * leads to it. ChatLine then chooses the form of a line: a plain notice for system news, a
 * Recruiting card, or a bubble with text and stickers. What a press does is left to the parent,
 * which passes its handlers down through LineActions.
 */
import { useEffect, useRef } from 'react';
import { chatLineText, formatRelativeTime, gameModeLabel } from '#app/lobby/party/lobby-labels';
import { isPlayerRoleId } from '#app/lobby/party/presence';
import { ChatStickerText } from '#app/online/chat/chat-sticker-text.tsx';
import { useLobby } from '#app/shell/lobby-model';
import { KNOWN_LANE_IDS } from '#shared/lanes/lane-roles';
import type { LobbyChatLine, RecruitCard } from '#shared/lobby/lobby-records';
import { Button } from '#ui/controls/button.tsx';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { LaneIcon } from '#ui/icons/icons.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import { Empty, Failed, Loading } from '#ui/surfaces/list.tsx';
import text from '#ui/theme/text.module.css';
import styles from './chat.module.css';

/**
 * The cut comes before unknown lanes are dropped, so fewer than four icons may be shown although
 * more lanes are needed.
 */
const SHOWN_LANES = 4;

/**
 * Both are optional. Without onInspect the sender's buttons are disabled, and without onJoinByCode
 * a recruiting card shows its code but no button.
 */
interface LineActions {
  onInspect?: (line: LobbyChatLine) => void;
  onJoinByCode?: (code: string) => unknown;
}

interface ChatLinesProps extends LineActions {
  lines: readonly LobbyChatLine[];
  /** Whether older lines are still being loaded. */
  isLoading?: boolean;
  /** Why they are missing. */
  error?: string | null;
  /**
   * Handed on to the failure notice, which stands after the oldest line, where the missing ones
   * would be.
   */
  onRetry?: () => unknown;
  /** Whether lines of others, too, take the player away from older ones. */
  followsOthers?: boolean;
}

/** A list of chat lines that stays at the newest one, and returns to it when the player has written. */
export function ChatLines({ lines, isLoading, error, onRetry, followsOthers, ...actions }: ChatLinesProps) {
  const { say } = useI18n();
  const myRoleId = useLobby(({ roleId }) => roleId);
  const log = useRef<HTMLDivElement>(null);
  // The newest line that may move the view. By default only the player's own lines count, so
  // someone reading older ones is not pulled away when others write.
  const followed = lines.findLast((line) => followsOthers || isFrom(myRoleId, line));
  const followedKey = followed && keyOf(followed);
  // The effect depends on the key and not on the line, so a new array with the same followed line
  // does not scroll again.
  useEffect(() => {
    if (followedKey) log.current?.scrollTo(0, 0);
  }, [followedKey]);
  return (
    <div ref={log} role="log" className={styles.log}>
      {lines.length === 0 && !error && !isLoading && (
        <Empty glyph="lantern_chat" title={say('此处尚无人传音', 'Nothing has been said yet')} />
      )}
      {lines.toReversed().map((line) => (
        <ChatLine key={keyOf(line)} line={line} {...actions} />
      ))}
      {error && <Failed message={error} onRetry={onRetry} />}
      {isLoading && <Loading />}
    </div>
  );
}

/**
 * Serves as React key and as the mark of the followed line. Without an id, a line at 1700 from r7
 * gets "1700 r7".
 */
function keyOf({ id, at, fromRoleId }: LobbyChatLine): string {
  return id ?? `${at} ${fromRoleId}`;
}

/**
 * Own lines may carry a placeholder instead of the role id, so both placeholders count as the
 * player too.
 */
function isFrom(myRoleId: string, { fromRoleId }: LobbyChatLine): boolean {
  return [myRoleId, 'me', 'local_me'].includes(fromRoleId);
}

function ChatLine({ line, onInspect, onJoinByCode }: LineActions & { line: LobbyChatLine }) {
  const { say, zh } = useI18n();
  const isMine = useLobby(({ roleId }) => isFrom(roleId, line));
  if (line.channel === 'system' || line.kind === 'system')
    return <p className={styles.notice}>{`✦ ${say('仙界传闻', 'System')} ${chatLineText(line)}`}</p>;
  // Shared by the avatar and the name, so that both open the same card or are both disabled.
  const opens = {
    disabled: !onInspect || !isPlayerRoleId(line.fromRoleId),
    onClick: () => onInspect?.(line),
  };
  return (
    <div className={styles.line} data-tone={isMine ? 'gold' : 'azure'} data-horn={line.kind === 'horn'}>
      {line.fromRoleId !== 'system' && (
        <button type="button" title={say('查看仙友名片', 'View Profile')} {...opens}>
          <HeroAvatar heroId={line.fromAvatarHeroId} size={32} />
        </button>
      )}
      <div>
        <button type="button" className={text.faint} {...opens}>
          {`${line.sectName ? `[${line.sectName}] ` : ''}${line.fromName} · ${formatRelativeTime(line.at, zh)}`}
        </button>
        {line.kind === 'recruit' && line.recruit ? (
          <Recruiting {...line.recruit} title={line.recruit.title || line.text} onJoinByCode={onJoinByCode} />
        ) : (
          <span className={styles.bubble}>
            {line.kind === 'horn' && <LineGlyphIcon name="horn" size={18} />}
            <ChatStickerText text={line.text} />
          </span>
        )}
      </div>
    </div>
  );
}

function Recruiting({
  modeId,
  memberCount,
  maxSize,
  title,
  lanesNeeded,
  code,
  onJoinByCode,
}: RecruitCard & LineActions) {
  const { say } = useI18n();
  // With five lanes of which the second is unknown, the first four are taken and three are shown.
  // The fifth does not move up.
  const lanes = lanesNeeded.slice(0, SHOWN_LANES).filter((lane) => KNOWN_LANE_IDS.has(lane));
  return (
    <div className={styles.bubble}>
      <p
        className={text.soft}
      >{`${gameModeLabel(modeId)} · ${memberCount}/${maxSize}${say('人', ' slots')}`}</p>
      {title && <p>{title}</p>}
      {lanes.length > 0 && (
        <p className={styles.facts}>
          {say('急缺:', 'Need:')}
          {lanes.map((lane) => (
            <LaneIcon key={lane} lane={lane} />
          ))}
        </p>
      )}
      <p className={styles.facts}>
        {`${say('房号', 'Code')}: ${code}`}
        {onJoinByCode && (
          <Button size="small" variant="jade" onClick={() => onJoinByCode(code)}>
            {say('一键入队', 'Join Party')}
          </Button>
        )}
      </p>
    </div>
  );
}
