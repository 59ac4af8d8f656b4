/*
 * A window with two tabs, one for custom rooms and one for running matches to watch. On the first
 * tab, the lobby's custom room decides: with a room the player sees it, without one he sees the
 * ways to create or join one, subject to the state of the connection. Creating and joining pass
 * the lobby client's request to enterRoom, and the view changes once the lobby store holds a room.
 */
import { Activity, useState } from 'react';
import { BotDifficulty, chooseDifficulty } from '#app/lobby/modes/bot-difficulty.tsx';
import { enterRoom } from '#app/lobby/party-actions';
import { lobbyClient } from '#app/online/link/lobby-client';
import { hasMates, useLobby } from '#app/shell/lobby-model';
import { useSelections } from '#app/shell/selections-model';
import { type PanelProps, showFailure } from '#app/shell/shell-model';
import { Button } from '#ui/controls/button.tsx';
import { Select, TextField } from '#ui/controls/fields.tsx';
import { onFirstClick } from '#ui/controls/steady-press';
import { Tabs } from '#ui/controls/tabs.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Window } from '#ui/layers/window.tsx';
import { Failed, Loading } from '#ui/surfaces/list.tsx';
import { Panel } from '#ui/surfaces/panel.tsx';
import text from '#ui/theme/text.module.css';
import { CustomRoom } from './custom-room.tsx';
import { LiveMatches } from './live-matches.tsx';
import { ROOM_MAPS, roomChoiceName, roomRulesOn } from './room-words';
import styles from './rooms.module.css';

/**
 * A known room is shown whatever the state of the line; only the ways into rooms depend on it. The
 * panel's subject is passed on as the map to start with.
 */
export function OnlineRooms({ subject, onClose }: PanelProps) {
  const { t, say } = useI18n();
  const [tab, setTab] = useState('party');
  const room = useLobby((lobby) => lobby.customRoom);
  // The values are also the ends of the text keys, so a new tab needs a text under lobby.tab as
  // well as a branch below.
  const tabs = ['party', 'spectate'].map((value) => ({ value, label: t(`lobby.tab.${value}`) }));
  const line = useLobby((lobby) => lobby.line);
  // Only a lost line keeps the state of the hidden forms. Entering a room or turning to the other
  // tab unmounts them, so the code and the choices start afresh afterwards.
  const others = (
    <>
      {/* The player may still be in a room, which returns with the connection. If not, a typed code is still there. */}
      <Activity mode={line === 'connected' ? 'visible' : 'hidden'}>
        <WaysIntoRooms wantedMap={subject} />
      </Activity>
      {line === 'reconnecting' && <Loading />}
      {line === 'closed' && (
        <Failed
          message={say('与大厅的连接已断开', 'Disconnected from the lobby')}
          onRetry={() => lobbyClient.connect().catch(showFailure)}
        />
      )}
    </>
  );
  const rooms = room ? <CustomRoom room={room} /> : others;
  return (
    <Window
      title={say('自定义房间', 'Custom rooms')}
      size="large"
      onClose={onClose}
      tools={<Tabs label={t('lobby.modal.aria')} options={tabs} value={tab} onChange={setTab} />}
      className={styles.body}
    >
      {tab === 'party' ? rooms : <LiveMatches />}
    </Window>
  );
}

/**
 * Two forms side by side: one creates a room from a map, rules and a bot tier, the other joins one
 * by its code. Players with mates are told first that a room takes them out of their party.
 */
function WaysIntoRooms({ wantedMap }: { wantedMap: string | undefined }) {
  const { t, say } = useI18n();
  const leavesMates = useLobby(hasMates);
  // The wanted map only sets the first value, so a later change of the prop has no effect while
  // the form is mounted. Anything that ROOM_MAPS lacks, such as royale, falls back to 5v5.
  const [mapMode, setMapMode] = useState<string>(ROOM_MAPS.find((id) => id === wantedMap) ?? '5v5');
  // What the player last picked, kept even while the chosen map doesn't offer it. Going back to a
  // map that does brings the pick back.
  const [wantedRules, setWantedRules] = useState('match');
  const aiTier = useSelections((selections) => selections.aiTier);
  // Spaces alone don't enable the join button.
  const [code, setCode] = useState('');
  const rules = roomRulesOn(mapMode);
  // The rules that count, worked out on every render rather than stored, so they can't disagree
  // with the map. If clone is wanted and the map offers only match, this is match. The exclamation
  // mark relies on roomRulesOn giving at least one entry.
  const ruleset = rules.includes(wantedRules) ? wantedRules : rules[0]!;
  const optionsOf = (ids: readonly string[]) => ids.map((value) => ({ value, label: roomChoiceName(value) }));
  // Sends the rules that count, not the wanted ones. The bot tier goes along even under doom,
  // where its control is hidden.
  const create = () => enterRoom(lobbyClient.createCustomRoom(mapMode, ruleset, aiTier));
  return (
    <>
      {leavesMates && (
        <p role="note">
          {say(
            '进入房间会离开当前队伍，道友将留在队中，之后可从好友列表邀请。',
            'A room takes you out of your party. The others stay. Invite them from your friends list.',
          )}
        </p>
      )}
      <div className={styles.columns}>
        <Panel inset title={t('lobby.button.create_room')}>
          <p className={text.soft}>{t('lobby.party.create_desc')}</p>
          <div className={styles.pair}>
            <Select
              label={say('地图', 'Map')}
              options={optionsOf(ROOM_MAPS)}
              value={mapMode}
              onChange={setMapMode}
            />
            <Select
              label={say('规则', 'Rules')}
              options={optionsOf(rules)}
              value={ruleset}
              onChange={setWantedRules}
            />
          </div>
          {ruleset !== 'doom' && <BotDifficulty value={aiTier} onChange={chooseDifficulty} />}
          {/* It appears under the pointer of whoever leaves a room. */}
          <Button variant="gold" onClick={onFirstClick(create)}>
            {t('lobby.button.create_room')}
          </Button>
        </Panel>
        <Panel inset title={t('lobby.party.join_code_label')}>
          <TextField label={t('lobby.party.join_code_placeholder')} value={code} onChange={setCode} />
          <Button disabled={!code.trim()} onClick={() => enterRoom(lobbyClient.joinCustomRoom(code))}>
            {t('lobby.button.join_room')}
          </Button>
        </Panel>
      </div>
    </>
  );
}
