/*
 * Lists the replays kept in the local vault and offers playback, video export, download, pinning
 * and deletion for each. ReplayVaultView owns the list as component state and fills it through
 * refresh, which reads the whole vault again. VaultEntry never edits that list: after a pin or a
 * deletion it calls onChange, which is refresh, so what is shown comes from the vault itself.
 * Playback and video export both go through openVaultReplay, the latter with a second argument of
 * true.
 */
import { useCallback, useEffect, useState } from 'react';
import { heroName } from '#app/battle/hud/hud-texts';
import { openVaultReplay } from '#app/battle/launch/vault-launches';
import layout from '#app/collection/prep/prep.module.css';
import { downloadReplayFile, loadOrShowError, REPLAY_FILE_ENDING } from '#app/replays/vault/replay-actions';
import { deleteVaultReplay, listVaultReplays, toggleVaultReplayPin } from '#app/replays/vault/replay-vault';
import { type ReplayVaultMeta, shownLengthOf } from '#app/replays/vault/vault-records';
import { teamNamesOf } from '#app/shell/team-names';
import { useViewport } from '#app/shell/viewport-model';
import type { TextPair } from '#shared/text/text-pair';
import { Button, IconButton } from '#ui/controls/button.tsx';
import { onFirstClick } from '#ui/controls/steady-press';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { formatDate } from '#ui/language/amounts';
import { useI18n } from '#ui/language/use-i18n';
import { showToast } from '#ui/layers/toast-store';
import { Badge } from '#ui/marks/badge.tsx';
import { Picture } from '#ui/pictures/picture.tsx';
import { Empty, List, Row } from '#ui/surfaces/list.tsx';
import { Heading } from '#ui/surfaces/panel.tsx';
import { classNames } from '#ui/theme/class-names';
import text from '#ui/theme/text.module.css';
import styles from './history.module.css';

/**
 * Badge texts by replay source. A source that isn't listed here is labelled as imported by
 * VaultEntry, so a new kind of source needs an entry to get its own label.
 */
const SOURCES = new Map<string, TextPair>([
  ['self', ['我的对局', 'My Match']],
  ['spectate', ['赛事观战', 'Spectate']],
]);
const PLACEHOLDERS = {
  desk: '/assets/ui/pc-xianxia/icon_director_astrolabe.webp',
  standard: '/assets/ui/spectate/icon_director_mirror.webp',
};

export function ReplayVaultView() {
  const { say } = useI18n();
  // Undefined until the first read of the vault has finished, which is distinct from an empty
  // array for a vault without replays.
  const [replays, setReplays] = useState<ReplayVaultMeta[]>();
  // The empty dependency list keeps this function the same across renders. The effect below
  // depends on it; a new function on each render would run the effect again, which sets a new
  // list, which renders again, without end.
  const refresh = useCallback(async () => setReplays(await listVaultReplays()), []);
  // The void operator drops the promise, since React expects an effect to return either nothing or
  // a cleanup function.
  useEffect(() => void refresh(), [refresh]);
  // The heading shows 0 while the list is still being read.
  const count = replays?.length ?? 0;
  const subtitle = (
    <span className={classNames(text.faint, layout.roomy)}>
      {say('支持慢放复盘与短视频导出', 'Instant replay & export')}
    </span>
  );
  const empty = (
    <Empty
      glyph="replay"
      title={say(
        '暂无本地录影：完成一场个人对战或观战超过 12 秒后，将自动归档于此，可随时回放或导出 16:9 / 9:16 仙侠解说短视频。',
        'No local replays yet: finish any match or spectate >12s to archive it here.',
      )}
    >
      <Button size="small" glyph="refresh" onClick={refresh}>
        {say('刷新本地录影', 'Refresh Vault')}
      </Button>
    </Empty>
  );
  return (
    <div className={layout.page}>
      <Heading tools={subtitle}>{say(`本地精彩录影库 (${count})`, `Local Replay Vault (${count})`)}</Heading>
      <List items={replays} keyOf={({ id }) => id} className={layout.fill} empty={empty}>
        {(replay) => <VaultEntry replay={replay} onChange={refresh} />}
      </List>
    </div>
  );
}

function VaultEntry({ replay, onChange }: { replay: ReplayVaultMeta; onChange: () => Promise<void> }) {
  const { say } = useI18n();
  // The desk placeholder needs PC controls and a viewport of more than 960 by 560. Both bounds are
  // exclusive, so a width of exactly 960 gets the standard picture. This affects just the replays
  // without a local hero.
  const isAtDesk = useViewport(
    ({ controlMode, width, height }) => controlMode === 'pc' && width > 960 && height > 560,
  );
  // The default of 'blue' applies when a replay names no local team. It decides the avatar's
  // frame: gold if the winner equals the local team, otherwise red, which also covers a replay
  // without a winner.
  const { id, winner, localTeam = 'blue', localHeroId, highlights, pinned } = replay;
  const { blueTeamName, redTeamName } = teamNamesOf(replay);
  const download = async () => {
    // The list holds metadata, so the replay's bytes are loaded at the time of the download.
    const entry = await loadOrShowError(id);
    // With no entry there is nothing to save, and the success message must not appear.
    if (!entry) return;
    downloadReplayFile(
      entry.replayBytes,
      say(`穹沙冲突_${blueTeamName}vs${redTeamName}`, `Vantor-Rift_${blueTeamName} vs ${redTeamName}`) +
        REPLAY_FILE_ENDING,
    );
    showToast(say('已导出 .vrreplay 录像文件', 'Downloaded .vrreplay'));
  };
  const remove = async () => {
    // Deletion has to finish before the list is read again, or the removed replay could still turn
    // up in it. The message follows once both steps have succeeded.
    await deleteVaultReplay(id);
    await onChange();
    showToast(say('已删除该本地录影', 'Deleted local replay'));
  };
  const picture = localHeroId ? (
    <HeroAvatar heroId={localHeroId} size={38} frame={winner === localTeam ? 'gold' : 'red'} />
  ) : (
    <Picture src={isAtDesk ? PLACEHOLDERS.desk : PLACEHOLDERS.standard} className={styles.placeholder} />
  );
  // The cast keeps the fallback a pair. Without it the array literal would be typed as string[],
  // which can't be spread into the parameters of say.
  const title = (
    <>
      <Badge tone="azure">
        {say(...(SOURCES.get(replay.source) ?? (['导入录像', 'Imported'] as [string, string])))}
      </Badge>
      {` ${blueTeamName} ${replay.blueKills} : ${replay.redKills} ${redTeamName} `}
      {highlights.length > 0 && <Badge tone="gold">{`${highlights.length} ${say('精彩', 'Clips')}`}</Badge>}
    </>
  );
  // The first entry is falsy for a replay without a local hero and is filtered out before joining.
  // A missing tally leaves empty brackets after the hero's name. Sizes are divided by 2^20, so
  // 5242880 bytes read as 5.0 MB.
  const facts = [
    localHeroId && `${heroName(localHeroId)} (${replay.localKda ?? ''})`,
    shownLengthOf(replay),
    `${(replay.sizeBytes / 2 ** 20).toFixed(1)} MB`,
    formatDate(replay.createdAt),
  ];
  return (
    <div className={styles.entry}>
      <Row detail={facts.filter(Boolean).join(' · ')} {...{ picture, title }}>
        <div className={layout.line}>
          <Button size="small" variant="jade" onClick={() => openVaultReplay(id)}>
            {say('观战回放', 'Replay')}
          </Button>
          <Button size="small" onClick={() => openVaultReplay(id, true)}>
            {say('导出解说视频', 'Export Video')}
          </Button>
          <IconButton
            glyph="download"
            label={say('下载 .vrreplay 录像', 'Download .vrreplay')}
            onClick={download}
          />
          <IconButton
            glyph="star"
            aria-pressed={pinned}
            label={pinned ? say('取消收藏', 'Unpin') : say('收藏防自动清理', 'Pin Replay')}
            onClick={() => toggleVaultReplayPin(id).then(onChange)}
          />
          <IconButton glyph="trash" label={say('删除录影', 'Delete')} onClick={onFirstClick(remove)} />
        </div>
      </Row>
    </div>
  );
}
