/*
 * Lists the replays kept on this device and those kept on the server, and plays them. The vault
 * list holds its own state: a row changes the vault first and then calls onChanged, which reads
 * the list again. The cloud list only asks and shows; its rows fetch the bytes of a replay when
 * play is pressed. Both ways of playing that wait for a file or a download check that their
 * element is still on the page, because starting a replay late could disturb whatever the player
 * has moved on to.
 */
import { type MouseEvent, useCallback, useEffect, useRef, useState } from 'react';
import { apiClient } from '#app/account/api-client';
import { playReplay } from '#app/battle/launch/spectator-launches';
import { openVaultReplay } from '#app/battle/launch/vault-launches';
import { formatRelativeTime, modeTitle } from '#app/lobby/party/lobby-labels';
import { formatBytes } from '#app/release/updater';
import { downloadVaultReplay, importReplayFile, REPLAY_FILE_ENDING } from '#app/replays/vault/replay-actions';
import {
  deleteVaultReplay,
  isKeptOnlyInMemory,
  listVaultReplays,
  toggleVaultReplayPin,
} from '#app/replays/vault/replay-vault';
import { type ReplayVaultMeta, shownLengthOf } from '#app/replays/vault/vault-records';
import { showFailure } from '#app/shell/shell-model';
import { teamNamesOf } from '#app/shell/team-names';
import { useListAnswer } from '#app/shell/use-answer';
import type { CloudReplay } from '#shared/account-api/matches';
import { modeIdFromMatchInfo } from '#shared/lobby/match-modes';
import { clockOf } from '#shared/text/clock';
import { Button, IconButton } from '#ui/controls/button.tsx';
import { onFirstClick } from '#ui/controls/steady-press';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { Icon } from '#ui/icons/icons.tsx';
import { isChinese, say } from '#ui/language/i18n';
import { Badge } from '#ui/marks/badge.tsx';
import { Empty, List, Row } from '#ui/surfaces/list.tsx';
import { Heading } from '#ui/surfaces/panel.tsx';
import text from '#ui/theme/text.module.css';

/**
 * The vault is listed in full and cut for display, whereas the cloud number is sent with the
 * request.
 */
const SHOWN = { vault: 8, cloud: 20 };

export function VaultReplays() {
  // Undefined until the vault has been read for the first time, which differs from an empty vault.
  const [replays, setReplays] = useState<ReplayVaultMeta[]>();
  // The file input is hidden, so the visible button opens it by a click through this reference.
  const chooser = useRef<HTMLInputElement>(null);
  // Keeps its identity between renders, so the effect below reads the vault once on opening and
  // not after each change of state.
  const refresh = useCallback(() => listVaultReplays().then(setReplays), []);
  // The void matters: an effect may return only a cleanup function, not a promise.
  useEffect(() => void refresh(), [refresh]);
  // Imports the chosen file and plays it from the vault by its new id. If no file was chosen or
  // the import gives nothing, playing is skipped.
  const open = async (input: HTMLInputElement): Promise<void> => {
    const file = input.files?.[0];
    const imported = file && (await importReplayFile(file));
    // Browsers report no change when the same file is chosen twice in a row, so the input is
    // emptied after each attempt. The file itself was taken out before.
    input.value = '';
    // The import takes time, and the window may have been closed meanwhile. The input is then
    // detached, and no replay starts.
    if (imported && input.isConnected) await openVaultReplay(imported.id);
  };
  const tools = (
    <Button size="small" glyph="upload" onClick={() => chooser.current?.click()}>
      {say('打开录像文件', 'Open a file')}
    </Button>
  );
  const empty = (
    <Empty
      glyph="replay"
      title={say('还没有录像', 'No replays yet')}
      hint={say(
        '打完一局，或观战超过 12 秒，录像就会存在这里',
        'Finish a match, or watch one for over 12 seconds',
      )}
    />
  );
  return (
    <section>
      <Heading tools={tools}>{say('本机录像', 'On this device')}</Heading>
      <input
        ref={chooser}
        type="file"
        hidden
        accept={REPLAY_FILE_ENDING}
        onChange={({ target }) => open(target)}
      />
      <List items={replays?.slice(0, SHOWN.vault)} keyOf={({ id }) => id} empty={empty}>
        {(replay) => <VaultRow replay={replay} onChanged={refresh} />}
      </List>
    </section>
  );
}

/**
 * Pinning and deleting call onChanged only after the vault has finished, so the list is not read
 * too early. The other buttons leave the list alone.
 */
function VaultRow({ replay, onChanged }: { replay: ReplayVaultMeta; onChanged: () => Promise<void> }) {
  const { id, source, pinned, localHeroId, blueKills, redKills } = replay;
  const { blueTeamName, redTeamName } = teamNamesOf(replay);
  const foreign = source === 'spectate' ? say('观战', 'Watched') : say('导入', 'Imported');
  // A match of the player's own leads with the score, any other with where it came from. Missing
  // facts are filtered out before joining.
  const facts = [
    source === 'self' ? replay.localKda : foreign,
    modeTitle(replay.modeId),
    shownLengthOf(replay),
    formatRelativeTime(replay.createdAt, isChinese()),
    formatBytes(replay.sizeBytes),
  ];
  // Without a hero of the player's own, a general watch icon takes the portrait's place at the
  // same size.
  const picture = localHeroId ? (
    <HeroAvatar heroId={localHeroId} size={44} frame="gold" />
  ) : (
    <Icon folder="ui" name="menu_watch" size={44} />
  );
  return (
    <Row
      picture={picture}
      title={`${blueTeamName} ${blueKills} : ${redKills} ${redTeamName}`}
      detail={facts.filter(Boolean).join(' · ')}
      highlighted={pinned}
    >
      {isKeptOnlyInMemory(id) && <Badge tone="cinnabar">{say('未能保存', 'Not saved')}</Badge>}
      <IconButton
        glyph="star"
        label={say('置顶保留', 'Pin')}
        aria-pressed={pinned}
        onClick={() => toggleVaultReplayPin(id).then(onChanged)}
      />
      <IconButton
        glyph="download"
        label={say('下载录像', 'Download')}
        onClick={() => downloadVaultReplay(id)}
      />
      <IconButton
        glyph="camera"
        label={say('导出高光', 'Export a highlight')}
        onClick={() => openVaultReplay(id, true)}
      />
      <IconButton
        glyph="trash"
        label={say('删除', 'Delete')}
        onClick={onFirstClick(() => deleteVaultReplay(id).then(onChanged))}
      />
      <Button size="small" variant="jade" glyph="lotus_play" onClick={() => openVaultReplay(id)}>
        {say('播放', 'Play')}
      </Button>
    </Row>
  );
}

/**
 * Stands outside the component to stay the same function on each render. A hook that compares
 * functions, as useAnswer does, would take a new one for a new question and ask again.
 */
const askForCloudReplays = () => apiClient.replays(SHOWN.cloud);

/**
 * Until there is an answer the list gets no items, and the failure's fields are passed on as props
 * of the list.
 */
export function CloudReplays() {
  const { answer, failure } = useListAnswer(askForCloudReplays);
  // One line: the list above may be empty, too, and a second picture would not fit below its own.
  const empty = (
    <p className={text.soft}>
      {say('暂无云端录像，联机对局的录像会存在服务器上', 'None yet. Your online matches are saved here.')}
    </p>
  );
  return (
    <section>
      <Heading>{say('云端录像', 'In the cloud')}</Heading>
      <List items={answer?.replays} {...failure} keyOf={({ replayId }) => replayId} empty={empty}>
        {(replay) => <CloudRow {...replay} />}
      </List>
    </section>
  );
}

function CloudRow(replay: CloudReplay) {
  const { replayId, heroId, kills, deaths, assists, mapMode, ruleset } = replay;
  // The button is taken from the event before the first await, because React clears currentTarget
  // once the handler has returned.
  const play = async ({ currentTarget: button }: MouseEvent): Promise<void> => {
    // A failed download is reported here, so the click leaves no unhandled rejection.
    const bytes = await apiClient.replayBytes(replayId).catch(showFailure);
    // Whoever has left meanwhile may be in a match, which the replay would end.
    if (bytes && button.isConnected) playReplay({ bytes, modeId: modeIdFromMatchInfo(mapMode, ruleset) });
  };
  const facts = [
    `${kills}/${deaths}/${assists}`,
    clockOf(replay.durationSec),
    formatRelativeTime(replay.createdAt, isChinese()),
  ];
  return (
    <Row
      picture={<HeroAvatar heroId={heroId} size={44} frame="gold" />}
      title={`${replay.win ? say('胜利', 'Victory') : say('失败', 'Defeat')} · ${modeTitle(replay.modeId)}`}
      detail={facts.join(' · ')}
    >
      <Button size="small" variant="jade" glyph="lotus_play" onClick={play}>
        {say('播放', 'Play')}
      </Button>
    </Row>
  );
}
