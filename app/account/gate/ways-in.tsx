/*
 * Offers the ways into the game and explains why one may be missing. Three facts decide what the
 * buttons say and do: whether the regions are offline, whether the client awaits an account, and
 * whether an account or guest exists. The buttons only call functions of the gate model, which
 * write `entering` and `error` back to the shared state and so redraw this part. RegionPlaque
 * shows the chosen region and opens the list of regions.
 */
import { apiClient } from '#app/account/api-client';
import { whyLoginEnded } from '#app/account/login-takeover';
import { StatusDot, useRegionStatus } from '#app/account/regions/region-row.tsx';
import { useRegions } from '#app/account/regions/regions-model';
import { SERVER_REGIONS } from '#shared/account/server-regions';
import { Button } from '#ui/controls/button.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import styles from './gate.module.css';
import { enterAtOnce, playOffline, showGateWindow, startOver, useGate } from './gate-model';

/**
 * The region, the large start button and smaller buttons beside it. The large one is the way back to the player's
 * progress; without a server, it starts an offline game.
 */
export function WaysIn() {
  const { say } = useI18n();
  const { accountId, entering, error, guestIsUnknown } = useGate();
  // While the player is entering, his own requests tell more than lost answers to probes.
  const offline = useRegions((regions) => regions.offline) && !entering;
  // Opening a window also clears the last error, so the remark below does not keep an outdated
  // message.
  const signIn = () => showGateWindow('sign-in');
  const signInLabel = say('账号登录', 'Sign in');
  const offlineLabel = say('离线进入', 'Play offline');
  // This choice concerns the label only: enterAtOnce is the action in both cases.
  const guestLabel = apiClient.hasGuest
    ? say('继续游客', 'Continue as guest')
    : say('游客进入', 'Play as guest');
  const { awaitsAccount } = apiClient;
  // The order matters: being offline outranks a missing account, since signing in needs the
  // server. For example, online with awaitsAccount false and an accountId, the button says "Enter"
  // and calls enterAtOnce; without an accountId it shows the guest label for the same action.
  const [label, enter] = offline
    ? [offlineLabel, playOffline]
    : awaitsAccount
      ? [signInLabel, signIn]
      : [accountId ? say('进入游戏', 'Enter') : guestLabel, enterAtOnce];
  // The first text that is not empty wins: offline, then the error of the last attempt, then the
  // reason why the login ended. If all are empty, the remark shows the account ID in the plain
  // tone, or nothing when nobody is signed in.
  const warning = offline
    ? say(
        '无法连接服务器。离线仍可与人机对战，进度记在本机。',
        "The server can't be reached. You can still play against bots; progress stays on this device.",
      )
    : error || whyLoginEnded();
  return (
    <div className={styles.ways}>
      <RegionPlaque disabled={entering} />
      <Button variant="gold" size="large" className={styles.enter} waiting={entering} onClick={() => enter()}>
        {label}
      </Button>
      <div className={styles.lesser}>
        {awaitsAccount && !offline ? (
          <Button variant="quiet" glyph="person" disabled={entering} onClick={enterAtOnce}>
            {guestLabel}
          </Button>
        ) : (
          <Button variant="quiet" glyph="key" disabled={entering} onClick={signIn}>
            {accountId ? say('切换账号', 'Switch account') : signInLabel}
          </Button>
        )}
        {!offline && (
          <Button variant="quiet" glyph="compass" disabled={entering} onClick={playOffline}>
            {offlineLabel}
          </Button>
        )}
      </div>
      <p className={styles.remark} role="status" data-tone={warning ? 'cinnabar' : 'plain'}>
        {warning || (accountId && say(`当前账号 ID ${accountId}`, `Signed in · ID ${accountId}`))}
      </p>
      {guestIsUnknown && !offline && (
        <Button variant="jade" onClick={startOver}>
          {say('以新游客重新开始', 'Start over as a new guest')}
        </Button>
      )}
    </div>
  );
}

function RegionPlaque({ disabled }: { disabled: boolean }) {
  const { say } = useI18n();
  const regionId = useGate((gate) => gate.regionId);
  const { tone, latency } = useRegionStatus(regionId);
  // An id that is not in the table gives undefined. The name is then left out, but the button
  // still opens the list.
  const region = SERVER_REGIONS.find(({ id }) => id === regionId);
  return (
    <button
      type="button"
      className={styles.region}
      disabled={disabled}
      onClick={() => showGateWindow('regions')}
    >
      <StatusDot tone={tone} />
      {region && say(region.name, region.nameEn)}
      <small data-tone={tone}>{latency}</small>
      <span className={styles.change}>
        {say('换区', 'Change region')}
        <LineGlyphIcon name="forward" size={12} />
      </span>
    </button>
  );
}
