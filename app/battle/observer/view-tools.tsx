/*
 * Draws the row of buttons that control how the match is seen and heard. Labels and pressed states
 * come from the snapshot and the battle store. Presses go three ways: camera and sound to the
 * client, fog and delay to `spectating`, and the viewer's own choices to the store. Nothing is
 * kept here, so a button changes its look only when one of those sources does.
 */
import { useBattle } from '#app/battle/battle-model';
import { setBattlePanel } from '#app/battle/battle-panels';
import { leaveBattle } from '#app/battle/launch/launch-battle';
import {
  choose,
  cycleHudVisibility,
  setChatOpen,
  useArt,
  useObservation,
} from '#app/battle/observer/observer-context';
import { NEXT_FOG_VIEW } from '#app/battle/observer/playback';
import { Tool } from '#app/battle/observer/tool.tsx';
import { DIRECTOR_STYLE_WORDS, FOG_VIEW_WORDS } from '#app/battle/observer/view-words';
import { CASTER_STYLE_PRESETS, normalizeCasterStyle } from '#app/caster/desk/caster-styles';
import { say } from '#ui/language/i18n';
import styles from './controls.module.css';

/**
 * The order of the keys is the order in which the button goes through the styles.
 */
const CASTER_STYLES = Object.keys(CASTER_STYLE_PRESETS);

/** Settings for the camera, the fog, the commentary and the parts of the HUD. */
export function ViewTools() {
  const { session, match, isNarrow } = useObservation();
  const { hudVisibility, showsMinimap, liveCommentary, commentaryVoice, commentaryStyle } = useBattle(
    (battle) => battle.observer,
  );
  const isChatOpen = useBattle((battle) => battle.chatChannel !== null);
  // The button for this only exists if the match can be watched from its beginning. In live mode
  // it leads to the start, and in any other mode back to live.
  const delay = useBattle((battle) => battle.spectateDelay);
  const { client, spectating } = session;
  const { fogViewMode, spectatorDirector } = match.hud;
  // Without a director the label falls back to the automatic style.
  const [styleZh, styleEn] = DIRECTOR_STYLE_WORDS[spectatorDirector?.style ?? 'auto'];
  // The label tells the view of the drawn snapshot, whereas a press moves on from
  // `spectating.fogView`.
  const [fogZh, fogEn] = FOG_VIEW_WORDS[fogViewMode];
  // A stored style is only checked for being a string when it is read back, so it may name no
  // preset. It has to be normalized before it serves as a key.
  const casterStyle = normalizeCasterStyle(commentaryStyle);
  const casters = CASTER_STYLE_PRESETS[casterStyle];
  // The remainder leads from the last style back to the first.
  const nextCasters = CASTER_STYLES[(CASTER_STYLES.indexOf(casterStyle) + 1) % CASTER_STYLES.length]!;
  const resetCamera = (): void => {
    // The reset is reported as manual camera input before the angles change.
    client.notifyManualCameraInput();
    client.camera.resetFreeAngles();
  };
  // The sound button needs `hasBeenActive` to be exactly false. Where the browser lacks
  // `userActivation` the value is undefined and the button is left out, as it is on the next
  // render after the viewer's first interaction.
  return (
    <div className={styles.tools}>
      <Tool
        glyph="camera"
        label={say(`运镜 · ${styleZh}`, `Style · ${styleEn}`)}
        onClick={() => client.cycleDirectorStyle()}
      />
      <Tool glyph="swap" label={say('换机位', 'Next shot')} onClick={() => client.nextCinematicShot()} />
      <Tool glyph="compass" label={say('复位镜头', 'Reset view')} onClick={resetCamera} />
      <Tool
        art={useArt('eye')}
        label={say(fogZh, fogEn)}
        onClick={() => spectating.changeFogView(NEXT_FOG_VIEW[spectating.fogView])}
      />
      {delay?.canStartFromBeginning && (
        <Tool
          glyph="clock"
          label={delay.mode === 'live' ? say('从头观看', 'From start') : say('回到直播', 'Go live')}
          onClick={() => spectating.switchMode(delay.mode === 'live' ? 'start' : 'live')}
        />
      )}
      <hr />
      {navigator.userActivation?.hasBeenActive === false && (
        <Tool
          glyph="sound_off"
          label={say('点击开启声音', 'Enable sound')}
          isOn
          onClick={() => client.audio.unlock()}
        />
      )}
      <Tool
        glyph="microphone"
        label={say('解说', 'Casters')}
        isOn={liveCommentary}
        onClick={() => choose({ liveCommentary: !liveCommentary })}
      />
      {/* They keep their places, so that a second press on the button before them finds it again. */}
      <Tool
        glyph="sound"
        label={say('语音', 'Voice')}
        isOn={commentaryVoice}
        disabled={!liveCommentary}
        onClick={() => choose({ commentaryVoice: !commentaryVoice })}
      />
      <Tool
        glyph="smile"
        label={say(casters.shortZh, casters.shortEn)}
        disabled={!liveCommentary}
        onClick={() => choose({ commentaryStyle: nextCasters })}
      />
      <Tool
        glyph="lantern_chat"
        label={say('弹幕', 'Chat')}
        isOn={isChatOpen}
        onClick={() => setChatOpen(!isChatOpen)}
      />
      <Tool
        glyph="globe"
        label={say('地图', 'Map')}
        isOn={showsMinimap}
        onClick={() => choose({ showsMinimap: !showsMinimap })}
      />
      <Tool glyph="star" label={say('高光工坊', 'Studio')} onClick={() => setBattlePanel('exporter', true)} />
      <Tool
        glyph="fullscreen"
        label={
          hudVisibility === 'full' ? say('简洁', 'Clean') : say('隐藏', 'Hide') + (isNarrow ? '' : ' (H)')
        }
        onClick={cycleHudVisibility}
      />
      <Tool glyph="gate_exit" label={say('退出', 'Exit')} onClick={() => leaveBattle()} />
    </div>
  );
}
