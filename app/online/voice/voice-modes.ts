/*
 * Holds the wording, colour and icon of each voice mode, in one set for keyboards and one for
 * touch screens. `lookOf` picks the set by the device, so the callers need not know that there are
 * two.
 */
import type { VoiceMode } from '#app/online/voice/team-voice-chat';
import { hasCoarsePointer } from '#client/viewport/device-kind';
import type { TextPair } from '#shared/text/text-pair';
import type { LineGlyphName } from '#ui/ornaments/line-glyphs';
import type { Tone } from '#ui/theme/tone';

interface ModeLook {
  label: TextPair;
  short: TextPair;
  /** Shown after the mode has been chosen. */
  chosen: TextPair;
  tone: Tone;
  glyph: LineGlyphName;
}

/**
 * The `Record` type makes the compiler demand an entry for each mode, so a new mode cannot be left
 * without a look.
 */
const WITH_KEYS: Record<VoiceMode, ModeLook> = {
  off: {
    label: ['语音已关', 'Voice off'],
    short: ['闭麦', 'Off'],
    chosen: ['已退出队伍语音频道', 'You have left team voice'],
    tone: 'plain',
    glyph: 'microphone_off',
  },
  listen: {
    label: ['仅收听', 'Listening'],
    short: ['收听', 'Listen'],
    chosen: ['已加入队伍语音（仅收听）', 'You have joined team voice, listening only'],
    tone: 'azure',
    glyph: 'sound',
  },
  ptt: {
    label: ['按V说话', 'V to talk'],
    short: ['按V', 'V'],
    chosen: ['已开启按键说话（按住 V 键传音）', 'Push to talk is on: hold V'],
    tone: 'gold',
    glyph: 'microphone',
  },
  open: {
    label: ['自由麦', 'Open mic'],
    short: ['开麦', 'Open'],
    chosen: ['已开启队伍自由麦', 'Your microphone is open to the team'],
    tone: 'jade',
    glyph: 'microphone',
  },
};

/**
 * Differs in the texts of `ptt` alone, which must not speak of a key; its tone and icon come from
 * the inner spread.
 */
const WITH_TOUCH: Record<VoiceMode, ModeLook> = {
  ...WITH_KEYS,
  ptt: {
    ...WITH_KEYS.ptt,
    label: ['按住说话', 'Push-talk'],
    short: ['按住', 'Hold'],
    chosen: ['已开启按住说话模式', 'Hold to talk is on'],
  },
};

/**
 * The order in which the buttons stand in the popover.
 */
export const VOICE_MODES: readonly VoiceMode[] = ['off', 'listen', 'ptt', 'open'];

export function lookOf(mode: VoiceMode): ModeLook {
  // The device is asked at each call, not once at the start.
  return (hasCoarsePointer() ? WITH_TOUCH : WITH_KEYS)[mode];
}
