/*
 * Shows a button that opens the ad reward panel in a window. The panel is mounted only while the
 * window is open, so each opening starts with a new one. It gets the button's own props unchanged.
 */
import { useState } from 'react';
import { Button } from '#ui/controls/button.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Window } from '#ui/layers/window.tsx';
import { AdRewardPanel, type AdRewardPanelProps } from './ad-reward-panel.tsx';

/** For the result screen of matches that the server has recorded. */
export function MatchSupplyButton(props: AdRewardPanelProps) {
  const { say } = useI18n();
  const [isOpen, setOpen] = useState(false);
  // The amounts in the label are fixed text, and `pre` keeps the two spaces between them.
  return (
    <>
      <Button glyph="gift" style={{ whiteSpace: 'pre' }} onClick={() => setOpen(true)}>
        {say('视频补给 · 金币 +240  钻石 +25', 'Video bonus · +240 G  +25 D')}
      </Button>
      {isOpen && (
        <Window title={say('战后补给', 'Match bonus')} onClose={() => setOpen(false)}>
          <AdRewardPanel {...props} />
        </Window>
      )}
    </>
  );
}
