/*
 * Lists the matches that can be watched in the player's region and opens one for a spectator, from
 * its start or live. One request supplies the list, its failure state and the retry, which also
 * serves as the refresh button when nothing is running. Each row works out its title, facts and
 * elapsed time from its own match and the current time.
 */
import { useCallback } from 'react';
import { useAccount } from '#app/account/account-model';
import { apiClient } from '#app/account/api-client';
import { spectateRoom } from '#app/battle/launch/spectator-launches';
import { useLobby } from '#app/shell/lobby-model';
import { useListAnswer } from '#app/shell/use-answer';
import { useNow } from '#app/shell/use-now';
import type { LiveMatch } from '#shared/lobby/running-matches';
import { SPECTATE_DELAY_SEC } from '#shared/lobby/running-matches';
import { Button } from '#ui/controls/button.tsx';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { Icon } from '#ui/icons/icons.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/marks/badge.tsx';
import { Empty, List, Row } from '#ui/surfaces/list.tsx';

/**
 * Limits the avatars only. The row's title still names every friend in the match.
 */
const SHOWN_FRIENDS = 3;

export function LiveMatches() {
  const { t, say } = useI18n();
  const regionId = useAccount((account) => account.regionId);
  // The callback stays the same function until the region changes. Written inline, it would be new
  // on every render, and a hook that asks again for a new function would never settle.
  const { answer, failure } = useListAnswer(useCallback(() => apiClient.liveSpectate(regionId), [regionId]));
  return (
    <List
      items={answer?.matches}
      {...failure}
      keyOf={({ matchId }) => matchId}
      empty={
        <Empty glyph="eye" title={t('lobby.spectate.empty')}>
          <Button size="small" onClick={failure.onRetry}>
            {say('刷新', 'Refresh')}
          </Button>
        </Empty>
      }
    >
      {(match) => <LiveRow {...match} />}
    </List>
  );
}

function LiveRow(match: LiveMatch) {
  const { t, say, translate } = useI18n();
  // The local clock corrected by the lobby's offset, so that a device with a wrong clock doesn't
  // distort the elapsed time.
  const now = useNow(1000) + useLobby((lobby) => lobby.dateOffsetMs);
  // A match without a start time counts as starting now, which makes its elapsed time 0 instead of
  // NaN. These defaults serve the row alone: the buttons pass on the match as it came.
  const {
    matchId,
    mapMode = '5v5',
    ruleset = 'match',
    friends = [],
    startedAt = now,
    spectateDelaySec: sec = SPECTATE_DELAY_SEC,
    avgMmr,
    showcaseTitle,
    showcaseBadge,
    showcaseOrder,
  } = match;
  // Clamped, because a start that lies slightly ahead of the clock would give a negative time. A
  // start 125,400 ms ago gives 125, shown as 2 minutes and 5 seconds.
  const elapsed = Math.max(0, Math.floor((now - startedAt) / 1000));
  const [map, rules] = [mapMode, ruleset].map((id) => id.toUpperCase());
  // Friends come first, then the showcase title, then the map with the match id. Friends A and B
  // on 5v5 give "A / B · 5V5".
  const title =
    friends.length > 0
      ? `${friends.map(({ name }) => name).join(' / ')} · ${map}`
      : translate(showcaseTitle ?? `${map} · ${matchId}`);
  // A missing rating leaves false here, which the filter drops before joining. A rating of 0 is
  // still shown, since it is already part of a text.
  const facts = [
    map,
    rules,
    avgMmr !== undefined && `${say('均分', 'MMR')} ${Math.round(avgMmr)}`,
    t('lobby.spectate.elapsed', { min: Math.floor(elapsed / 60), sec: elapsed % 60 }),
  ];
  // The watch icon fills in when there are no friends to picture. A showcase badge gets its number
  // only if the order is given and not 0.
  const picture = (
    <>
      {friends.slice(0, SHOWN_FRIENDS).map(({ roleId, avatarHeroId }) => (
        <HeroAvatar key={roleId} heroId={avatarHeroId} size={36} frame="blue" />
      ))}
      {friends.length === 0 && <Icon folder="ui" name="menu_watch" size={36} />}
      <Badge tone="cinnabar">LIVE</Badge>
      {showcaseBadge && (
        <Badge tone="gold">{(showcaseOrder ? `#${showcaseOrder} ` : '') + translate(showcaseBadge)}</Badge>
      )}
    </>
  );
  return (
    <Row picture={picture} title={title} detail={facts.filter(Boolean).join(' · ')}>
      <Button size="small" onClick={() => spectateRoom(match, 'start')}>
        {t('lobby.button.spectate_from_start')}
      </Button>
      <Button size="small" variant="jade" onClick={() => spectateRoom(match, 'live')}>
        {sec > 0 ? t('lobby.button.spectate_live_delayed', { sec }) : t('lobby.button.enter_spectate')}
      </Button>
    </Row>
  );
}
