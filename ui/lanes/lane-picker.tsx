/*
 * Lays out the team with its chat, the lane map and the action buttons. Lanes, time and chat lines
 * come from the props, and choices go back through callbacks; the only local state is the hovered
 * lane, the typed text and whether quick lines are open. A `LaneBeacon` sets the hovered lane,
 * which changes the tip and draws a preview path, while `myLane` changes only when the parent
 * passes a new one.
 */
import { type FormEvent, useState } from 'react';
import { DUEL_RULE } from '#catalog/mode-cards';
import type { SeatRole } from '#core/model/systems';
import { withStickerGlyphs } from '#shared/chat/chat-stickers';
import { readyLineText } from '#shared/chat/ready-lines';
import { LANE_INFO, LANE_QUICK_CHAT_LINES, LANE_ROLE_IDS } from '#shared/lanes/lane-roles';
import { getLanePath, LANE_PICKER_SIZE } from '#shared/lanes/lane-routes';
import { CHAT_MAX_LENGTH } from '#shared/lobby/lobby-messages';
import { Button, IconButton } from '#ui/controls/button.tsx';
import { TextField } from '#ui/controls/fields.tsx';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { LaneIcon } from '#ui/icons/icons.tsx';
import { LaneBeacon } from '#ui/lanes/lane-beacon.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Picture } from '#ui/pictures/picture.tsx';
import { Row } from '#ui/surfaces/list.tsx';
import { Screen } from '#ui/surfaces/screen.tsx';
import text from '#ui/theme/text.module.css';
import styles from './lane-picker.module.css';

interface LanePickerProps {
  myLane: SeatRole;
  /** Those that the map has. */
  lanes?: readonly SeatRole[];
  /**
   * Decides from which side the paths and anchors are computed, and frames the avatars of the
   * other players.
   */
  mySide: 'blue' | 'red';
  modeLabel: string;
  /**
   * May be fractional or below zero; the clock rounds up and stops at 0.
   */
  remSec: number;
  allies: readonly {
    id: string;
    name: string;
    avatarHeroId?: string | null;
    lane?: SeatRole | null;
    isMe: boolean;
  }[];
  chatLines: readonly { fromName: string; text: string }[];
  onSendChat: (text: string) => void;
  /** Without it the lanes are shown but cannot be selected. */
  onSelectLane?: (lane: SeatRole) => void;
  /**
   * Each of the two action buttons appears only with its handler. Confirming has a default label,
   * but the secondary button has none, so pass `secondaryLabel` along with its handler.
   */
  onConfirmProceed?: () => void;
  confirmLabel?: string;
  onSecondaryAction?: () => void;
  secondaryLabel?: string;
}

/** The screen on which the players of a team see or pick their lanes. */
export function LanePicker(props: LanePickerProps) {
  // The number of lanes matters beyond the beacons: it also shortens the tip and selects the map
  // picture, so a picture has to exist for each length that is passed.
  const { myLane, mySide, modeLabel, remSec, allies, lanes = LANE_ROLE_IDS } = props;
  const { onSelectLane, onConfirmProceed, onSecondaryAction } = props;
  const { say, translate } = useI18n();
  const [hoveredLane, setHoveredLane] = useState<SeatRole | null>(null);
  // The tip follows the pointer and returns to the player's own lane when nothing is hovered.
  const { roleTipZh } = LANE_INFO[hoveredLane ?? myLane];
  // The second half of a tip is about places and lanes that small maps lack.
  const tip = lanes.length < LANE_ROLE_IDS.length ? roleTipZh.split(' · ')[0]! : roleTipZh;
  // A single lane shows the duel rule instead of a tip. The tone changes exactly when the clock
  // first reads 3: with 3.2 seconds left it shows 4 in gold, with 3.0 it shows 3 in cinnabar.
  const clock = (
    <>
      <p className={styles.tip}>{lanes.length === 1 ? say(...DUEL_RULE) : translate(tip)}</p>
      <strong role="timer" className={styles.clock} data-tone={remSec <= 3 ? 'cinnabar' : 'gold'}>
        {Math.max(0, Math.ceil(remSec))}
      </strong>
    </>
  );
  // The drawn paths use the `LANE_PICKER_SIZE` coordinates of the viewBox, while beacons are
  // placed in percent over the same map. The key on `Route` makes React mount a new one when the
  // player's lane changes, rather than altering the old path in place.
  return (
    <Screen title={modeLabel} tools={clock} className={styles.picker}>
      <div className={styles.team}>
        {allies.map(({ id, name, avatarHeroId, lane, isMe }) => (
          <Row
            key={id}
            title={name}
            highlighted={isMe}
            picture={<HeroAvatar heroId={avatarHeroId} size={30} frame={isMe ? 'gold' : mySide} />}
          >
            {lane && <LaneIcon lane={lane} />}
          </Row>
        ))}
        <ChatLines lines={props.chatLines} />
      </div>
      <div className={styles.stage}>
        <div className={styles.map}>
          <Picture src={`/assets/ui/kit/lane_map_${lanes.length}.webp`} />
          <svg viewBox={`0 0 ${LANE_PICKER_SIZE.width} ${LANE_PICKER_SIZE.height}`} aria-hidden="true">
            {hoveredLane && <path d={getLanePath(hoveredLane, mySide).pathD} className={styles.preview} />}
            <Route key={myLane} {...getLanePath(myLane, mySide)} />
          </svg>
          {lanes.map((lane) => (
            <LaneBeacon
              key={lane}
              active={lane === myLane}
              anchor={getLanePath(lane, mySide).anchor}
              {...{ lane, onSelectLane, setHoveredLane }}
            />
          ))}
        </div>
      </div>
      <footer className={styles.foot}>
        <ChatEntry onSend={props.onSendChat} />
        {onSecondaryAction && <Button onClick={onSecondaryAction}>{props.secondaryLabel}</Button>}
        {onConfirmProceed && (
          <Button variant="gold" onClick={onConfirmProceed}>
            {props.confirmLabel ?? say('确定', 'Confirm')}
          </Button>
        )}
      </footer>
    </Screen>
  );
}

/**
 * Stacks a wide faint stroke, a solid one and thin threads on top. The two silk strings are joined
 * into one path, so the second must begin with its own move command.
 */
function Route({ pathD, silkUpperD, silkLowerD }: ReturnType<typeof getLanePath>) {
  return (
    <g className={styles.route}>
      <path d={pathD} strokeWidth={22} opacity={0.22} />
      <path d={pathD} strokeWidth={6} />
      <path d={silkUpperD + silkLowerD} strokeWidth={1.5} opacity={0.7} />
    </g>
  );
}

/**
 * Lines have no ids and may repeat, so their position is the key. That suits a list that grows at
 * its end; dropping lines from the front would make React reuse elements for other lines.
 */
function ChatLines({ lines }: { lines: LanePickerProps['chatLines'] }) {
  return (
    <div className={styles.lines} role="log">
      <div>
        {[...lines.entries()].map(([place, line]) => (
          <p key={place}>
            <span className={text.faint}>{line.fromName}</span> {withStickerGlyphs(readyLineText(line.text))}
          </p>
        ))}
      </div>
    </div>
  );
}

function ChatEntry({ onSend }: { onSend: (text: string) => void }) {
  const { say } = useI18n();
  const [typed, setTyped] = useState('');
  const [offering, setOffering] = useState(false);
  // Without `preventDefault` the browser would submit the form itself and reload the page. The
  // text is trimmed, so "  gg " sends "gg"; blank input sends nothing and is merely cleared.
  const send = (event: FormEvent) => {
    event.preventDefault();
    if (typed.trim()) onSend(typed.trim());
    setTyped('');
  };
  // Sends the line as listed, not the button's translated label, because `ChatLines` runs
  // `readyLineText` when it shows the line. A half-typed message stays in the field.
  const pick = (line: string) => {
    onSend(line);
    setOffering(false);
  };
  const label = say('对队友说…', 'Tell your team…');
  return (
    <form className={styles.entry} onSubmit={send}>
      <IconButton
        glyph="lantern_chat"
        label={say('快捷语', 'Quick lines')}
        aria-pressed={offering}
        onClick={() => setOffering(!offering)}
      />
      <TextField
        label={label}
        hideLabel
        placeholder={label}
        maxLength={CHAT_MAX_LENGTH}
        value={typed}
        onChange={setTyped}
        after={<IconButton type="submit" glyph="send" label={say('发送', 'Send')} />}
      />
      {offering && (
        <div className={styles.quickLines}>
          {LANE_QUICK_CHAT_LINES.map((line) => (
            <Button key={line} variant="quiet" size="small" onClick={() => pick(line)}>
              {readyLineText(line)}
            </Button>
          ))}
        </div>
      )}
    </form>
  );
}
