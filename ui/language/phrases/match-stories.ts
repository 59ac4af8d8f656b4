import type { Phrases } from '#shared/text/phrase-book';

/** The highlight studio: its casters, and the reasons why a film can't be made. */
const FILMS: Phrases = {
  灵汐: 'Lingxi',
  墨渊: 'Moyuan',
  女解说: 'Color caster',
  男主解说: 'Play-by-play',
  男分析: 'Analyst',
  从容: 'Calm',
  紧张: 'Tense',
  激昂: 'Excited',
  高潮: 'Peak',
  诗意: 'Poetic',
  正面战场: 'the front line',
  无法创建视频合成画布: "This browser can't draw the film.",
  已取消导出: 'Cancelled',
  '当前浏览器不支持 MediaRecorder 视频录制，请使用新版 Chrome / Edge / Safari':
    "This browser can't record videos. Use a recent Chrome, Edge or Safari.",
  '历史高光定位失败或可用录像不足，请重选片段、降低播放倍率或缩短台词':
    "This moment can't be found in the replay. Choose another, play slower, or shorten the lines.",
  '回放首帧与所选片段不符，请重试': 'The replay started at the wrong moment. Try again.',
  '等待回放首帧超时，请重试': "The replay didn't start in time. Try again.",
  '视频录制中断，请重试': 'The recording broke off. Try again.',
  '游戏切到后台时无法录制，请重试': "The game can't record while it's hidden. Try again.",
  '配音超出成片时长上限，超长台词已保留为字幕，可缩短文案后重试':
    'The voices outlast the film: long lines are subtitles only. Shorten them and record again.',
};

/**
 * Texts about a match for viewers and for afterwards: objectives, highlights, films, the match chronicle and
 * the inspector.
 */
export const MATCH_STORY_PHRASES: Phrases = {
  ...FILMS,
  一塔: 'outer turret',
  二塔: 'inner turret',
  高地塔: 'inhibitor turret',
  门牙塔: 'nexus turret',
  '{side}拿下{objective}': '{side} took {objective}',
};
