/*
 * Lists the replays saved on this device and lets the player watch, download, pin or delete them.
 * The list is read from the vault once on mount and held in component state. Pinning and deleting
 * write to the vault first and then call back to the list, which reads the vault again instead of
 * patching its own copy, so rows show what is stored. Playing and downloading leave the list as it
 * is.
 */
import { useEffect, useState } from 'react';
import { heroName } from '#app/battle/hud/hud-texts';
import { openVaultReplay } from '#app/battle/launch/vault-launches';
import { downloadReplayFile, loadOrShowError, REPLAY_FILE_ENDING } from '#app/replays/vault/replay-actions';
import { deleteVaultReplay, listVaultReplays, toggleVaultReplayPin } from '#app/replays/vault/replay-vault';
import { type ReplayVaultMeta, shownLengthOf } from '#app/replays/vault/vault-records';
import { closePanel } from '#app/shell/shell-model';
import { teamNamesOf } from '#app/shell/team-names';
import layout from '#app/shell/window-layout.module.css';
import { Button, IconButton } from '#ui/controls/button.tsx';
import { onFirstClick } from '#ui/controls/steady-press';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';
import { Empty, List } from '#ui/surfaces/list.tsx';
import styles from './history.module.css';

export function SavedReplays() {
  // Stays undefined until the first read resolves, so `List` can tell a list that is still loading
  // from an empty one.
  const [replays, setReplays] = useState<ReplayVaultMeta[]>();
  // `void` makes the effect return undefined, because React would take a returned value for a
  // cleanup function.
  useEffect(() => void listVaultReplays().then(setReplays), []);
  const empty = (
    <Empty
      glyph="replay"
      title={say('暂无录像', 'No saved replays')}
      hint={say('打完一局，录像便存于本机', 'Finish a match to keep its replay')}
    />
  );
  return (
    <List items={replays} keyOf={({ id }) => id} className={layout.fill} empty={empty}>
      {(replay) => <ReplayRow replay={replay} onChanged={() => listVaultReplays().then(setReplays)} />}
    </List>
  );
}

/**
 * `onChanged` has to run after the vault write has resolved, or the list would read the old state
 * again. That is why the handlers chain it with `then`.
 */
function ReplayRow({ replay, onChanged }: { replay: ReplayVaultMeta; onChanged: () => unknown }) {
  // Without a `localHeroId` the note under the score shows the length alone.
  const { id, localHeroId, pinned } = replay;
  const { blueTeamName, redTeamName } = teamNamesOf(replay);
  const length = shownLengthOf(replay);
  const play = () => {
    closePanel();
    return openVaultReplay(id, false);
  };
  return (
    <div className={styles.replay} data-tone="plain">
      <p>
        {`${blueTeamName} `}
        <b className={layout.toned} data-tone="azure">
          {replay.blueKills}
        </b>
        {' : '}
        <b className={layout.toned} data-tone="cinnabar">
          {replay.redKills}
        </b>
        {` ${redTeamName}`}
      </p>
      <p className={layout.note}>{localHeroId ? `${heroName(localHeroId)} · ${length}` : length}</p>
      <div className={layout.bar}>
        <Button size="small" variant="jade" onClick={play}>
          {say('回放', 'Play')}
        </Button>
        <IconButton
          glyph="download"
          label={say('下载录像', 'Download')}
          className={layout.end}
          onClick={() => download(id)}
        />
        <IconButton
          glyph="star"
          label={say('收藏', 'Pin')}
          aria-pressed={pinned}
          onClick={() => toggleVaultReplayPin(id).then(onChanged)}
        />
        <IconButton
          glyph="trash"
          label={say('删除', 'Delete')}
          onClick={onFirstClick(() => deleteVaultReplay(id).then(onChanged))}
        />
      </div>
    </div>
  );
}

/**
 * Ends silently when no replay comes back, so the success toast appears only after a file was
 * handed to the browser helper.
 */
async function download(id: string): Promise<void> {
  const replay = await loadOrShowError(id);
  if (!replay) return;
  // The id in the file name keeps downloads of different replays apart, while the prefix follows
  // the chosen language.
  downloadReplayFile(replay.replayBytes, `${say('穹沙冲突', 'Vantor-Rift')}_${id}${REPLAY_FILE_ENDING}`);
  showToast(say('已导出录像文件', 'Downloaded replay'));
}
