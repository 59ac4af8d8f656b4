/*
 * Turns the newest entries of the snapshot's kill feed into lines: an optional mark, the name of
 * the feat, the killer, an icon and the victim. Colours depend on the viewer's team, so the same
 * entry looks different to the two sides. The feat is worked out by featOf, which is exported so
 * that other notices can name kills in the same words.
 */
import type { ReactNode } from 'react';
import { sideName, unitName } from '#app/battle/hud/hud-texts';
import { HeroFace } from '#app/battle/hud/pieces.tsx';
import { useHud } from '#app/battle/hud/use-hud';
import type { Team } from '#core/model/basics';
import type { KillFeedEntry } from '#shared/view/hud-snapshot';
import { ObjectiveIcon } from '#ui/icons/icons.tsx';
import { say } from '#ui/language/i18n';
import { useI18n } from '#ui/language/use-i18n';
import styles from './messages.module.css';

const MOST_LINES = 5;
const MULTI_KILLS = [
  ['双杀', 'Double Kill'],
  ['三杀', 'Triple Kill'],
  ['四杀', 'Quadra Kill'],
  ['五杀', 'Penta Kill'],
] as const;

/** `mark` is shown at the beginning of each line. */
export function KillFeed({ mark }: { mark?: (entry: KillFeedEntry) => ReactNode }) {
  useI18n();
  const { entries, viewerTeam } = useHud(({ killFeed, viewerTeam }) => ({
    entries: killFeed.slice(-MOST_LINES),
    viewerTeam,
  }));
  // Neutral is tested first; of the rest, the viewer's own team is jade and the other is cinnabar.
  // Killer and victim are coloured separately.
  const toneOf = (team: Team) => (team === 'neutral' ? 'gold' : team === viewerTeam ? 'jade' : 'cinnabar');
  return (
    <ol className={styles.feed}>
      {entries.map((entry) => (
        <li key={entry.id} data-tone={toneOf(entry.killerTeam)}>
          {mark?.(entry)}
          <b>{featOf(entry)}</b>
          <Party heroId={entry.killerHeroId} name={entry.killerName || sideName(entry.killerTeam)} />
          <ObjectiveIcon kind={entry.epicKind ?? entry.kind ?? 'kill'} size={18} />
          <span data-tone={toneOf(entry.victimTeam)}>
            <Party heroId={entry.victimHeroId} name={entry.victimName} />
          </span>
        </li>
      ))}
    </ol>
  );
}

function Party({ heroId, name }: { heroId: string | undefined; name: string }) {
  return (
    <span>
      {heroId && <HeroFace heroId={heroId} size={22} />}
      {unitName(name)}
    </span>
  );
}

/** Returns the name of a special kill, such as first blood or a multi-kill. */
export function featOf({
  kind = 'kill',
  multiKill,
  isAce,
  isFirstBlood,
  isShutdown,
  isSteal,
  isSmiteSteal,
}: KillFeedEntry): string | undefined {
  // Steals come before the test of the kind, since they are named for objectives as well as for
  // kills. Any other feat needs a plain kill.
  if (isSmiteSteal) return say('惩戒抢下', 'Smite Steal');
  if (isSteal) return say('抢下', 'Steal');
  if (kind !== 'kill') return undefined;
  // The list starts at two kills: 2 gives index 0, and 7 is held at index 3, the last name. A
  // single kill gives -1, finds nothing and goes on to the checks below.
  const words = MULTI_KILLS[Math.min(multiKill - 2, MULTI_KILLS.length - 1)];
  if (words) return say<string>(words[0], words[1]);
  // One name is returned per entry, so a multi-kill hides an ace, and an ace hides first blood or
  // a shutdown.
  if (isAce) return say('团灭', 'Ace');
  if (isFirstBlood) return say('第一滴血', 'First Blood');
  return isShutdown ? say('终结', 'Shutdown') : undefined;
}
