/*
 * Offers quick lines by category, the player's favourite slots and the stickers, one tab at a
 * time. A click on a line normally sends it. After the edit button of a slot was pressed, the same
 * click puts the line into that slot instead, stores the slots and returns to the favourites. The
 * callbacks do the sending; the panel itself keeps just the open tab, the slots and the slot under
 * change.
 */
import { useState } from 'react';
import { CHAT_STICKERS, withStickerGlyphs } from '#shared/chat/chat-stickers';
import {
  getQuickChatMessage,
  QUICK_CHAT_CATEGORIES,
  QUICK_CHAT_MESSAGES,
  type QuickChatMessage,
} from '#shared/chat/quick-chat';
import { Button, IconButton } from '#ui/controls/button.tsx';
import { Tabs } from '#ui/controls/tabs.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/marks/badge.tsx';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import styles from './quick-chat-panel.module.css';
import { loadQuickChatSlots, saveQuickChatSlots } from './quick-chat-slots';

interface QuickChatPanelProps {
  /** Set in a battle, where lines that do not fit the match are left out. */
  isSayable?: (message: QuickChatMessage) => boolean;
  onSendQuick: (message: QuickChatMessage) => void;
  onSendSticker: (code: string, id: string) => void;
  /**
   * Without this callback the panel has no close button.
   */
  onClose?: () => void;
  compact?: boolean;
}

/** Shows ready-made lines, the player's eight favourites and the stickers. */
export function QuickChatPanel({
  isSayable = () => true,
  onSendQuick,
  onSendSticker,
  onClose,
  compact = false,
}: QuickChatPanelProps) {
  const { say, translate } = useI18n();
  const [tab, setTab] = useState('favorites');
  // The ids come from loadQuickChatSlots, which checks that each one has a message. The favourites
  // rely on that when they look up a message without testing for undefined.
  const [slots, setSlots] = useState(loadQuickChatSlots);
  // Index of the slot being changed, or undefined for none. Slot 0 is a valid value, so tests must
  // compare with undefined and not check for truth. The player sees it counted from 1.
  const [edited, setEdited] = useState<number>();
  // Leaves the favourites, where a click sends a line and never assigns it. The player may move on
  // to another category before choosing; the slot stays marked until a line is chosen or the
  // change is cancelled.
  const edit = (slot: number) => {
    setEdited(slot);
    setTab('attack');
  };
  const choose = (message: QuickChatMessage) => {
    if (edited === undefined) return onSendQuick(message);
    // Makes a new array, since React would skip the render if the same one were set again. With
    // slot 2 under change, the third id is replaced and the others keep their places.
    const changed = slots.with(edited, message.id);
    saveQuickChatSlots(changed);
    setSlots(changed);
    setEdited(undefined);
    setTab('favorites');
  };
  const lineOf = ({ text }: QuickChatMessage) => say(text, withStickerGlyphs(translate(text)));
  // The two fixed values share the tab state with the category ids, so no category may be called
  // 'favorites' or 'stickers'; its lines would appear among those buttons.
  const tabs = [
    { value: 'favorites', label: say('常用', 'Mine') },
    ...QUICK_CHAT_CATEGORIES.map(({ id, label }) => ({
      value: id,
      label: say(label.slice(0, 2), translate(label)),
    })),
    {
      value: 'stickers',
      label: say('表情', 'Stickers'),
      icon: <LineGlyphIcon name="smile" size={14} />,
    },
  ];
  // A favourite that can't be said now is disabled and not removed, so that the slots keep their
  // places. While a slot is being changed, the categories offer unsayable lines too, since the
  // slot outlasts the present match.
  return (
    <div className={styles.panel} data-compact={compact}>
      <div className={styles.line}>
        <Tabs
          label={say('快捷语', 'Quick lines')}
          className={styles.tabs}
          options={tabs}
          value={tab}
          onChange={setTab}
        />
        {onClose && (
          <IconButton glyph="close" label={say('关闭快捷语', 'Close quick lines')} onClick={onClose} />
        )}
      </div>
      {edited !== undefined && (
        <div className={styles.line}>
          {say(`选择语录替换常用槽 #${edited + 1}`, `Choose a line for slot #${edited + 1}`)}
          <Button size="small" variant="quiet" onClick={() => setEdited(undefined)}>
            {say('取消', 'Cancel')}
          </Button>
        </div>
      )}
      <div className={styles.choices} data-tab={tab}>
        {tab === 'favorites' &&
          [...slots.map((id) => getQuickChatMessage(id)!).entries()].map(([slot, message]) => (
            <div key={slot}>
              <button
                type="button"
                title={lineOf(message)}
                disabled={!isSayable(message)}
                onClick={() => onSendQuick(message)}
              >
                {translate(message.shortLabel)}
              </button>
              <button
                type="button"
                title={say('自定义该快捷槽', 'Change this slot')}
                onClick={() => edit(slot)}
              >
                <LineGlyphIcon name="edit" size={14} />
              </button>
            </div>
          ))}
        {tab === 'stickers' &&
          CHAT_STICKERS.map(({ id, code, glyph, label }) => (
            <button key={id} type="button" onClick={() => onSendSticker(code, id)}>
              {glyph} {say(label.slice(0, 2), translate(label))}
            </button>
          ))}
        {QUICK_CHAT_MESSAGES.filter(
          (message) => message.category === tab && (edited !== undefined || isSayable(message)),
        ).map((message) => (
          <button key={message.id} type="button" onClick={() => choose(message)}>
            {lineOf(message)} {edited !== undefined && <Badge tone="gold">{say('装配', 'Assign')}</Badge>}
          </button>
        ))}
      </div>
    </div>
  );
}
