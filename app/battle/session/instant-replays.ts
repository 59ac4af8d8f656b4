import { useBattle } from '#app/battle/battle-model';
import type { BattleSession } from '#app/battle/session/battle-session';
import type { DirectorStyle, HighlightMoment } from '#shared/view/spectate-records';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';

/**
 * Messages for a replay in a small window, for one on the whole screen, and for one that is not available
 * yet.
 */
interface Answers {
  inWindow(title: string): string;
  onScreen(titleZh: string, titleEn: string, wayBackZh: string): string;
  refusedZh: string;
}

const TRIGGERED: Answers = {
  inWindow: (title) => `✦ 已开启画中画小窗回放：${title}`,
  onScreen: (zh, en, wayBackZh) =>
    say(`✦ 60帧慢放回看：${zh}（点上方${wayBackZh}）`, `60fps Slow-Mo Replay: ${en}`),
  refusedZh: '录像缓冲构建中（请等待 2 秒后重试）',
};

const STARTED: Answers = {
  inWindow: (title) => `✦ 小窗慢放回放：${title}（主屏持续直播）`,
  onScreen: (zh, en) => say(`✦ 60帧慢放回看：${zh}`, `Slow-Mo Replay: ${en}`),
  refusedZh: '录像缓存构建中，请稍候 2 秒重试',
};

/**
 * Replays a highlight: as a recorded clip beside the match if there is one, otherwise in place of the match.
 */
export class InstantReplays {
  private lastRequest = 0;

  constructor(private readonly session: BattleSession) {}

  trigger(highlight: HighlightMoment): Promise<void> {
    return this.play(highlight, { rate: 0.65, style: 'cinematic' }, TRIGGERED);
  }

  start(highlight: HighlightMoment, rate: number, style: DirectorStyle): Promise<void> {
    return this.play(highlight, { rate, style }, STARTED);
  }

  /** Returns to the running match. */
  exit(): void {
    const { client, companions } = this.session;
    this.lastRequest++;
    if (client.getActiveInstantReplay()) client.stopInstantHighlightReplay();
    companions.commentary?.syncInstantReplay();
    useBattle.setState({ activeInstantReplay: null, pictureInPicture: null });
  }

  private async play(
    highlight: HighlightMoment,
    look: { rate: number; style: DirectorStyle },
    answers: Answers,
  ): Promise<void> {
    const { session } = this;
    const { client, companions, launch } = session;
    const { id, timeSec, startSec, endSec, titleZh, titleEn } = highlight;
    client.audio.unlock();
    const request = ++this.lastRequest;
    // The last seconds are about no moment, so a clip that another press has just ended shows them well enough.
    const momentSec = timeSec < endSec ? timeSec : undefined;
    const clip = await companions.recorder?.requestClipForWindow(startSec, endSec, id, momentSec);
    if (session.disposed || request !== this.lastRequest || session.spectating.confirmQueue.waiting) return;

    if (clip) {
      useBattle.setState({ pictureInPicture: { ...clip, highlight, initialRate: look.rate } });
      showToast(say(answers.inWindow(titleZh), `PiP Replay: ${titleEn}`));
    } else if (client.startInstantHighlightReplay(highlight, { ...look, replayBytes: launch.replayBytes })) {
      companions.commentary?.syncInstantReplay();
      useBattle.setState({ activeInstantReplay: highlight });
      showToast(answers.onScreen(titleZh, titleEn, launch.kind === 'replay' ? '继续播放' : '返回直播'));
    } else if (timeSec < client.getRecordedFromSec()) {
      showToast(
        say('切换视野或时间之前的画面没有录像', 'Nothing from before you changed the view or the time'),
      );
    } else showToast(say(answers.refusedZh, 'Replay buffer warming up...'));
  }
}
