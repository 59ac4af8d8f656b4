/*
 * Draws the world sects in two forms: a strip with a single sect, and a page of halls for players
 * without an account. Both read useWorldSects and pass a sect to the same set of buttons, which
 * works out what the player may do with it. Clicks change that store through the functions of
 * world-sects, and the views redraw from it.
 */
import { apiClient } from '#app/account/api-client';
import layout from '#app/collection/prep/prep.module.css';
import { isPlayerRoleId } from '#app/lobby/party/presence';
import type { WorldSectRecord } from '#shared/account-api/sects';
import { MAX_SECT_MEMBERS } from '#shared/social/sect-rules';
import { shownPlayerName } from '#shared/text/shown-player';
import { Button } from '#ui/controls/button.tsx';
import { onFirstClick } from '#ui/controls/steady-press';
import { formatNumber } from '#ui/language/amounts';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/marks/badge.tsx';
import { Row } from '#ui/surfaces/list.tsx';
import text from '#ui/theme/text.module.css';
import { sectText } from './preset-texts';
import { Crest, SectGrowthBar } from './sect-marks.tsx';
import styles from './sects.module.css';
import {
  checkInWorldSect,
  DONATION,
  donateToWorldSect,
  joinWorldSect,
  leaveSectLocally,
  useWorldSects,
} from './world-sects';

/**
 * These are simply the first three members in the order of the record; nothing here sorts them or
 * looks at their role.
 */
const SHOWN_ELDERS = 3;

/** Shows the player's sect in one line, or one that accepts new members. */
export function WorldSectStrip() {
  const { say } = useI18n();
  const { mySect, sectDirectory, totalCheckIns } = useWorldSects();
  // The player's own sect comes first, then the first one listed. With neither, as before the
  // first load, the strip is left out.
  const sect = mySect ?? sectDirectory[0];
  if (!sect) return null;
  const title = (
    <>
      {say(sect.nameZh, sect.nameEn)}{' '}
      <Badge tone="gold">{mySect ? `Lv.${sect.level}` : say('推荐宗门', 'Suggested')}</Badge>
    </>
  );
  // One's own sect shows the days of checking in, a suggested one its motto in the current
  // language.
  const detail = mySect
    ? say(`累计签到 ${totalCheckIns} 天`, `Check-ins: ${totalCheckIns}`)
    : sectText(say(sect.mottoZh, sect.mottoEn));
  // Spreading the record gives the bar its contribution and nextLevelReq; the bar ignores the
  // other fields.
  return (
    <Row highlighted picture={<Crest crestId={sect.crestId} size={44} />} {...{ title, detail }}>
      <div className={layout.wide}>
        <SectGrowthBar {...sect} />
      </div>
      <SectActions sect={sect} />
    </Row>
  );
}

/**
 * The button to leave stands only on the sect with the player's own id. Without a sect,
 * mySect?.sectId is undefined and matches none. For members who are not real players,
 * shownPlayerName is told so by its second argument.
 */
export function DemoSects() {
  const { say, translate } = useI18n();
  const { mySect, sectDirectory } = useWorldSects();
  return (
    <div className={layout.page}>
      <p className={text.faint}>
        {say(
          '演示宗门：登录后可加入真正的宗门，或开宗立派。',
          'A demonstration: sign in to join a real sect, or to found one.',
        )}
      </p>
      <div className={styles.halls}>
        {sectDirectory.map((sect) => (
          <section key={sect.sectId} className={styles.hall} style={{ color: sect.color }}>
            <Crest crestId={sect.crestId} size={96} className={layout.roomy} />
            <h3 className={layout.title}>{say(sect.nameZh, sect.nameEn)}</h3>
            <Badge>{`Lv.${sect.level} · ${sect.memberCount}/${MAX_SECT_MEMBERS}`}</Badge>
            <p className={text.soft}>{sectText(say(sect.mottoZh, sect.mottoEn))}</p>
            <SectGrowthBar {...sect} />
            <div className={styles.elders}>
              {sect.members.slice(0, SHOWN_ELDERS).map(({ playerId, name, role, level, contribution }) => (
                <Row
                  key={playerId}
                  title={shownPlayerName(name, !isPlayerRoleId(playerId))}
                  detail={`${translate(role)} · Lv.${level}`}
                >
                  {formatNumber(contribution)}
                </Row>
              ))}
            </div>
            <div className={styles.actions}>
              <SectActions sect={sect} />
              {sect.sectId === mySect?.sectId && (
                <Button size="small" variant="quiet" onClick={() => leaveSectLocally(sect)}>
                  {say('退出', 'Leave')}
                </Button>
              )}
            </div>
          </section>
        ))}
      </div>
    </div>
  );
}

/**
 * A sect that is not the player's can be joined; checking in and giving need one's own sect, apart
 * from the exception for the demonstration. That exception compares objects, which works because
 * the views pass records taken from the same store.
 */
function SectActions({ sect }: { sect: WorldSectRecord }) {
  const { say } = useI18n();
  const { mySect, sectDirectory, checkedInToday } = useWorldSects();
  // Ids are compared because the player's sect and its entry in the list may be different objects
  // after a load.
  const isMine = sect.sectId === mySect?.sectId;
  // Without an account the button stays active after a check-in, so the demonstration can be
  // repeated.
  const isDone = checkedInToday && apiClient.loggedIn;
  // Who plays without an account and has no sect yet checks in and gives at the first one.
  const isServed = isMine || (!apiClient.loggedIn && !mySect && sect === sectDirectory[0]);
  // In a demonstration without a sect, the first hall shows all three buttons and the others only
  // the one to join. After joining the second, that hall has check-in and donation, and the first
  // falls back to joining.
  return (
    <>
      {!isMine && (
        <Button size="small" variant="jade" onClick={() => joinWorldSect(sect)}>
          {say('快速加入', 'Quick join')}
        </Button>
      )}
      {isServed && (
        <>
          <Button size="small" variant="jade" disabled={isDone} onClick={checkInWorldSect}>
            {isDone ? say('已签到', 'Checked in') : say('签到', 'Check in')}
          </Button>
          <Button size="small" onClick={onFirstClick(donateToWorldSect)}>
            {say(`捐献 ${DONATION}`, `Give ${DONATION}`)}
          </Button>
        </>
      )}
    </>
  );
}
