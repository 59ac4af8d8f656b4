/*
 * Lists the matches running on the server for one region and offers to watch each from its start
 * or live. useLiveMatches asks at once and then every 15 seconds, and turns a failure into an
 * empty list with a message, so the section has three states: waiting, nothing to show, and cards.
 * A card doesn't start anything itself; it passes the match and the chosen start to onSpectate.
 */
import { type CSSProperties, useEffect, useState } from 'react';
import { apiClient } from '#app/account/api-client';
import { matchLabel } from '#app/lobby/party/lobby-labels';
import { SpectatorTierCatalog } from '#core/bots/exhibitions/spectator-tiers';
import type { LiveMatch } from '#shared/lobby/running-matches';
import { SPECTATE_DELAY_SEC } from '#shared/lobby/running-matches';
import { minutesAndSeconds } from '#shared/text/clock';
import { translate } from '#shared/text/translate';
import type { SpectateStart } from '#shared/transport/battle-transport';
import { Button } from '#ui/controls/button.tsx';
import { say } from '#ui/language/i18n';
import { Badge } from '#ui/marks/badge.tsx';
import { Spinner } from '#ui/marks/progress.tsx';
import { Heading } from '#ui/surfaces/panel.tsx';
import text from '#ui/theme/text.module.css';
import { LineUps } from './line-ups.tsx';
import styles from './watch-centre.module.css';

const REFRESH_MS = 15_000;
/** For matches without a skill level to show. */
const USUAL_ACCENT = '#dfb658';

/**
 * The start is "start" for the opening of the match or "live" for its current state. The result is
 * ignored.
 */
type Spectate = (match: LiveMatch, startMode: SpectateStart) => unknown;

export function LiveMatches({ regionId, onSpectate }: { regionId: string; onSpectate: Spectate }) {
  const { matches, error } = useLiveMatches(regionId);
  const quiet = say(
    '本区暂无可观战的联机对局，先看一场排位演武吧',
    'No online match to watch right now. Try an exhibition.',
  );
  // No list yet means that the first answer is awaited. An empty list shows the failure if there
  // was one, otherwise the hint to try an exhibition. The heading drops the note as soon as there
  // is a match.
  const note = matches ? <p className={text.soft}>{error ?? quiet}</p> : <Spinner />;
  return (
    <section>
      <Heading tools={!matches?.length && note}>{say('服务器实时对局', 'Live on the server')}</Heading>
      {matches && matches.length > 0 && (
        <div className={styles.matches}>
          {matches.map((match) => (
            <LiveMatchCard key={match.matchId} match={match} onSpectate={onSpectate} />
          ))}
        </div>
      )}
    </section>
  );
}

/**
 * Starts with an empty object, which is how the section tells waiting from an empty list. A new
 * region stops the old timer and asks at once.
 */
function useLiveMatches(regionId: string) {
  const [answer, setAnswer] = useState<{ matches?: LiveMatch[]; error?: string }>({});
  useEffect(() => {
    let isWanted = true;
    const refresh = async (): Promise<void> => {
      // Both outcomes are handled in one call, so refresh doesn't reject and can be called without
      // a catch. A failure replaces the earlier list, so old matches don't stay on screen.
      const latest = await apiClient.liveSpectate(regionId).then(
        ({ matches = [] }) => ({ matches }),
        (failure) => ({ matches: [], error: failureText(failure) }),
      );
      // An answer may arrive after the region has changed or the section has closed; it must not
      // overwrite the newer one.
      if (isWanted) setAnswer(latest);
    };
    void refresh();
    const timer = setInterval(refresh, REFRESH_MS);
    return () => {
      isWanted = false;
      clearInterval(timer);
    };
  }, [regionId]);
  return answer;
}

/**
 * The error's own message comes first. The general text serves for an empty message or a thrown
 * value that is no Error.
 */
function failureText(failure: unknown): string {
  if (failure instanceof Error && failure.message) return failure.message;
  return say(
    '加载实时对局失败，已展示本地 10 局排位演武',
    'Failed to load live server matches; showing 10 local ranked tiers',
  );
}

export function LiveMatchCard({ match, onSpectate }: { match: LiveMatch; onSpectate: Spectate }) {
  const { showcaseTierKey, showcaseOrder, showcaseBadge = '', avgMmr, spectatorCount = 0 } = match;
  // The usual delay stands in only when the match gives none. An explicit 0 is kept and means no
  // delay: the badge goes and the live button changes its words.
  const { spectateDelaySec: delay = SPECTATE_DELAY_SEC, friends = [] } = match;
  // Without a known tier key nothing is found, and the card takes the usual accent.
  const tier = SpectatorTierCatalog.find(({ tierKey }) => tierKey === showcaseTierKey);
  const accent = tier?.accentHex ?? USUAL_ACCENT;
  const names = friends.map(({ name }) => name);
  // Entries that don't apply are false and are filtered out before joining, so no stray dots
  // appear. An average of 1499.6 reads 1500.
  const facts = [
    names.length > 0 && say(`好友：${names.join('、')}`, `Friends: ${names.join(', ')}`),
    typeof avgMmr === 'number' && `${say('均分 ', 'Avg MMR ')}${Math.round(avgMmr)}`,
    `${spectatorCount}${say(' 人观战', ' watching')}`,
  ];
  // Each language supplies a pair, the button's label and its tooltip, so both switch together.
  const [live, liveTip] =
    delay > 0
      ? say(
          [`实时（延迟${delay}秒）`, `直达最新实时进度（防窥屏固定延迟 ${delay} 秒）`],
          [`Live (-${delay}s)`, `Join live view (${delay}s anti-ghosting delay)`],
        )
      : say(['实时观战', '直达实时战况'], ['Spectate Live', 'Join live view']);
  return (
    <article className={styles.match} style={{ '--accent': accent } as CSSProperties}>
      <header>
        {showcaseOrder !== undefined && (
          <b className={styles.tier}>{`#${showcaseOrder} ${translate(showcaseBadge)}`}</b>
        )}
        <Badge tone="cinnabar" className={styles.onAir}>{`LIVE · ${elapsedOf(match)}`}</Badge>
        {delay > 0 && <Badge>{say(`延迟 ${delay}秒`, `${delay}s Delay`)}</Badge>}
        <h4>{translate(match.showcaseTitle ?? matchLabel(match))}</h4>
        <p>{facts.filter(Boolean).join(' · ')}</p>
      </header>
      <footer>
        <Button
          size="small"
          title={say(
            '从 00:00 开局完整观看，可倍速追赶或随时跳回实时进度',
            'Watch from 00:00 with speed controls; jump to live anytime',
          )}
          onClick={() => onSpectate(match, 'start')}
        >
          {say('从头开始', 'From Start')}
        </Button>
        <Button size="small" variant="jade" title={liveTip} onClick={() => onSpectate(match, 'live')}>
          {live}
        </Button>
      </footer>
      <LineUps {...match} />
    </article>
  );
}

/**
 * Prefers the seconds given by the match; otherwise it counts from startedAt, in milliseconds, so
 * a start 90,000 ms ago gives 90 seconds. With neither, the time is about zero. It is worked out
 * on rendering and has no clock of its own.
 */
function elapsedOf({ elapsedSec, startedAt = Date.now() }: LiveMatch): string {
  return minutesAndSeconds(elapsedSec ?? (Date.now() - startedAt) / 1000);
}
