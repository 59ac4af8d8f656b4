/*
 * Draws a grid of cards that lead to other panels, headed by one that changes the PvP mode. The
 * cards come from the `WAYS` table, so a new destination needs an entry there and no new markup. A
 * click either opens the named panel through `open.showPanel` or, for the settings, calls the
 * callback passed in by the parent.
 */
import { cyclePkMode } from '#adventure/open-world/actions/duels';
import type { WorldPanelProps } from '#adventure/open-world/hud/panel-props';
import type { WorldPanelKind } from '#adventure/open-world/open-world';
import type { TextPair } from '#shared/text/text-pair';
import { Card } from '#ui/controls/card.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Window } from '#ui/layers/window.tsx';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import type { LineGlyphName } from '#ui/ornaments/line-glyphs';
import styles from './menu-panel.module.css';

interface Way {
  /**
   * 'settings' isn't a panel of the world, so it must be told apart before `showPanel` is called.
   */
  panel: WorldPanelKind | 'settings';
  glyph: LineGlyphName;
  name: TextPair;
  note: TextPair;
  /** Hidden when playing by touch. */
  forKeys?: true;
}

/**
 * Cards appear in this order, and `panel` is their React key, so each destination may be listed
 * once.
 */
const WAYS: readonly Way[] = [
  {
    panel: 'realm',
    glyph: 'people',
    name: ['组队秘境', 'Co-op realms'],
    note: ['二至四人同闯', 'For two to four players'],
  },
  {
    panel: 'chat',
    glyph: 'lantern_chat',
    name: ['九州传音', 'Chat'],
    note: ['与同道交谈', 'Talk with other players'],
  },
  {
    panel: 'map',
    glyph: 'map',
    name: ['九州舆图', 'World map'],
    note: ['御剑前往他处', 'Fly to another region'],
  },
  {
    panel: 'keys',
    glyph: 'desktop',
    name: ['键位', 'Keys'],
    note: ['两种走法', 'Two ways to walk'],
    forKeys: true,
  },
  {
    panel: 'settings',
    glyph: 'settings',
    name: ['设置', 'Settings'],
    note: ['画面、声音与操作', 'Picture, sound, controls'],
  },
  {
    panel: 'leave',
    glyph: 'gate_exit',
    name: ['离开九州', 'Leave'],
    note: ['进度将先行保存', 'Your progress is saved first'],
  },
];

/**
 * The keys must cover every value of `player.pkMode`, since the entry is destructured without a
 * check. `as const` keeps each tone a literal and each text a pair, as the card and `say` need
 * them.
 */
const PK_MODES = {
  peace: { tone: 'jade', name: ['和平模式', 'Peace'], note: ['不伤友军', 'No player is harmed'] },
  karma: { tone: 'gold', name: ['善恶模式', 'Karma'], note: ['可惩红名恶徒', 'Outlaws may be punished'] },
  free: { tone: 'cinnabar', name: ['自由切磋', 'Free PvP'], note: ['红名模式', 'Everybody is a foe'] },
} as const;
const SAFE_NOTE = ['此地玩家互不相伤', 'Players are safe in this region'] as const;

/** Opens everything that has no button of its own on the HUD. */
export function MenuPanel({ open, snapshot, onOpenSettings }: WorldPanelProps) {
  const { say } = useI18n();
  const { tone, name, note: modeNote } = PK_MODES[snapshot.player.pkMode];
  // A safe region overrides the note but not the mode: with karma chosen there, the card stays
  // gold and is still named Karma, while its note says that players are safe.
  const note = snapshot.region.pvpRule === 'safe' ? SAFE_NOTE : modeNote;
  // Playing by touch drops the entries marked `forKeys`, which leaves five of the six.
  const ways = open.view.touchHud ? WAYS.filter(({ forKeys }) => !forKeys) : WAYS;
  return (
    <Window title={say('九州行止', 'Menu')} onClose={() => open.closePanel()}>
      <div className={styles.ways}>
        <Card
          tone={tone}
          title={say('切换对战模式', 'Change the PvP mode')}
          onClick={() => cyclePkMode(open)}
        >
          <LineGlyphIcon name="sword_clash" size={28} />
          <b>{say(name[0], name[1])}</b>
          <small>{say(note[0], note[1])}</small>
        </Card>
        {ways.map(({ panel, glyph, name, note }) => (
          <Card key={panel} onClick={panel === 'settings' ? onOpenSettings : () => open.showPanel(panel)}>
            <LineGlyphIcon name={glyph} size={28} />
            <b>{say(name[0], name[1])}</b>
            <small>{say(note[0], note[1])}</small>
          </Card>
        ))}
      </div>
    </Window>
  );
}
