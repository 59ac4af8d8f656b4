/*
 * Shows the pause menu of a battle and the questions that come before surrendering, leaving or
 * restarting. `ConnectedPause` reads the session and decides what each entry does, and `PauseMenu`
 * only draws the entries from the handlers it gets. An entry that needs a confirmation sets
 * `question`, which opens a dialog beside the menu. Confirming runs the action, and cancelling
 * clears the question and leaves the menu open.
 */
import { useState } from 'react';
import { type BattlePanel, useBattle } from '#app/battle/battle-model';
import { setBattlePanel } from '#app/battle/battle-panels';
import { useOpensPanel } from '#app/battle/hud/action-bar/slot.tsx';
import { hasHumanTeammate } from '#app/battle/hud/hud-texts';
import { useHud } from '#app/battle/hud/use-hud';
import { leaveBattle, playAgain } from '#app/battle/launch/launch-battle';
import { putOffReturn } from '#app/battle/launch/left-match';
import { hasStakes, LeaveQuestion } from '#app/battle/screen/leave-question.tsx';
import type { BattlePartProps } from '#app/battle/screen/part-props';
import { castSurrenderVote } from '#app/battle/screen/surrender-vote.tsx';
import { useViewport } from '#app/shell/viewport-model';
import { SurrenderVote } from '#shared/wire/command-record';
import { Button } from '#ui/controls/button.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { ConfirmDialog } from '#ui/layers/confirm-dialog.tsx';
import { Window } from '#ui/layers/window.tsx';
import styles from './pause-menu.module.css';

/**
 * The menu remains open (and the match paused) below the panel it opens. Spectators have no skill details
 * and cannot surrender. Players can't pause an online match, and "restart" leaves it for the next one.
 */
export function ConnectedPause({ session, onClose }: BattlePartProps) {
  const { launch } = session;
  const { say } = useI18n();
  const controlMode = useViewport((viewport) => viewport.controlMode);
  // A single value holds the open question, so two dialogs can't appear at once. Undefined means
  // that there is none.
  const [question, setQuestion] = useState<'surrender' | 'leave' | 'restart'>();
  const isOnline = launch.kind === 'online';
  // The hook stands in front of `&&` so that it runs on every render. The other way round it would
  // be skipped offline, which React doesn't allow.
  const needsVotes = useHud(hasHumanTeammate) && isOnline;
  // Returns a handler instead of opening the panel, so it can be called while rendering. The menu
  // isn't closed here.
  const open = (panel: BattlePanel) => () => setBattlePanel(panel, true);
  // Closes the menu and then casts the player's own vote in favour. With human teammates online,
  // that vote alone doesn't settle the match, as the dialog tells the player.
  const surrender = () => {
    onClose();
    castSurrenderVote(session, SurrenderVote.For);
  };
  // Without stakes, restarting and leaving happen at the first click and no question is asked.
  const mustAsk = useBattle(hasStakes);
  // Confirms both questions of `LeaveQuestion`; `question` still tells here which of them was
  // asked.
  const leave = () => {
    // This needs the id of the match that is being left, so it comes before the call that leaves
    // or starts another one.
    if (isOnline) putOffReturn(launch.matchId);
    if (question === 'restart') playAgain();
    else leaveBattle();
  };
  // `goesOn` changes the title, because an online match isn't paused for its players. Spectators
  // get the title of a paused battle, also online.
  return (
    <>
      <PauseMenu
        effectiveControlMode={controlMode}
        onResume={onClose}
        goesOn={isOnline && !launch.spectate}
        onRestart={mustAsk ? () => setQuestion('restart') : playAgain}
        onOpenSettings={open('settings')}
        onOpenHudLayoutEditor={open('hud_editor')}
        onOpenSkillDetails={launch.spectate ? undefined : open('skill_details')}
        onSurrender={launch.spectate ? undefined : () => setQuestion('surrender')}
        onQuitToTitle={mustAsk ? () => setQuestion('leave') : () => leaveBattle()}
      />
      {question === 'surrender' && (
        <ConfirmDialog
          title={say('投降', 'Surrender')}
          danger
          onConfirm={surrender}
          onCancel={() => setQuestion(undefined)}
        >
          {needsVotes
            ? say(
                '过半在线队友同意后，本局以失败告终。',
                'The match is lost once most of the players on your team agree.',
              )
            : say('本局将立即以失败告终。', 'The match ends at once, as a defeat.')}
        </ConfirmDialog>
      )}
      {(question === 'leave' || question === 'restart') && (
        <LeaveQuestion
          restarts={question === 'restart'}
          onConfirm={leave}
          onCancel={() => setQuestion(undefined)}
        />
      )}
    </>
  );
}

/**
 * The two optional handlers double as switches: without a handler its entry isn't drawn. The other
 * entries are always there, so their handlers are required.
 */
type PauseMenuProps = { effectiveControlMode: string; goesOn: boolean } & Record<
  'onResume' | 'onRestart' | 'onOpenSettings' | 'onOpenHudLayoutEditor' | 'onQuitToTitle',
  () => void
> &
  Partial<Record<'onOpenSkillDetails' | 'onSurrender', () => void>>;

/**
 * Draws the menu without any knowledge of the match. Closing the window and the resume button do
 * the same thing.
 */
function PauseMenu(props: PauseMenuProps) {
  const { goesOn, onResume, onOpenSkillDetails, onSurrender } = props;
  const { say } = useI18n();
  // The hint for this key also depends on whether K opens a panel at present, so that the menu
  // doesn't promise a key without effect.
  const hasDetailsKey = useOpensPanel('K');
  // Keys are mentioned only in the control mode `pc`. In other modes the introductory line is left
  // out as well.
  const hasKeys = props.effectiveControlMode === 'pc';
  // Gives false when keys aren't shown, and React draws nothing for false, so the buttons can use
  // the result directly.
  const hint = (key: string) => hasKeys && <span className={styles.hint}>{` (${key})`}</span>;
  // The introductory line mentions skills only when the entry for them exists, so a spectator
  // isn't sent to something that the menu lacks.
  return (
    <Window
      title={goesOn ? say('战局仍在进行', 'THE BATTLE GOES ON') : say('战局暂歇', 'BATTLE PAUSED')}
      size="small"
      frame={styles.frame}
      closeLabel={say('关闭暂停菜单', 'Close Pause Menu')}
      onClose={onResume}
    >
      <div className={styles.entries}>
        {hasKeys && (
          <p className={styles.hint}>
            {onOpenSkillDetails
              ? say(
                  '按 Esc 返回战场，或查阅功法、调整操作与画质',
                  'Press Esc to resume, inspect skills, or adjust settings',
                )
              : say('按 Esc 返回战场，或调整操作与画质', 'Press Esc to resume, or adjust settings')}
          </p>
        )}
        <Button variant="gold" className={styles.wide} onClick={onResume}>
          {say('继续征战', 'Resume Battle')}
          {hint('Esc')}
        </Button>
        {onOpenSkillDetails && (
          <Button className={styles.wide} onClick={onOpenSkillDetails}>
            {say('查看功法与技能详情', 'View Skill Codex')}
            {hasDetailsKey && hint('K')}
          </Button>
        )}
        <Button onClick={props.onOpenSettings}>{say('画质与音效', 'Settings')}</Button>
        <Button onClick={props.onOpenHudLayoutEditor}>{say('自定义布局', 'HUD Layout')}</Button>
        <p>{say('— 战局去留 —', '— MATCH EXIT —')}</p>
        <Button onClick={props.onRestart}>{say('重新开局', 'Restart')}</Button>
        <Button onClick={props.onQuitToTitle}>{say('返回大厅', 'Return to Lobby')}</Button>
        {onSurrender && (
          <Button variant="cinnabar" className={styles.wide} onClick={onSurrender}>
            {say('提前结算 / 投降', 'Surrender')}
          </Button>
        )}
      </div>
    </Window>
  );
}
