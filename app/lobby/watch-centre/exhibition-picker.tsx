/*
 * Lets the viewer cast a match between bots: the names of both teams, a hero for each seat, the
 * mode and the level of play. The whole choice is one Casting that the parent owns; a control
 * passes a changed copy to onChange and shows the result when the parent renders again. A click on
 * a seat card moves the selection, and a click in the hero pool fills the selected seat and moves
 * on to the next through pickHero. Seats and side tags both read the picks through seatedHeroes,
 * so they agree on how many seats the mode has.
 */
import { SIDE_TONES } from '#app/battle/hud/hud-texts';
import { modeTitle } from '#app/lobby/party/lobby-labels';
import { aiTierNames } from '#catalog/ai-tier-cards';
import { getUiHero, UI_HEROES } from '#catalog/heroes/hero-catalog';
import { ROLE_NAMES_ZH } from '#catalog/heroes/hero-record';
import { BotRealmIds } from '#core/bots/difficulty/realm-profiles';
import type { PlayTeam } from '#core/model/basics';
import { Button } from '#ui/controls/button.tsx';
import { Card } from '#ui/controls/card.tsx';
import { Select, TextField } from '#ui/controls/fields.tsx';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { say } from '#ui/language/i18n';
import { Badge } from '#ui/marks/badge.tsx';
import { Picture } from '#ui/pictures/picture.tsx';
import text from '#ui/theme/text.module.css';
import styles from './exhibition-picker.module.css';
import {
  type Casting,
  changeMode,
  EXHIBITION_MODES,
  pickHero,
  seatedHeroes,
  splitAtRandom,
} from './exhibitions';
import { SIDES } from './line-ups.tsx';

/**
 * Limits what can be typed into the name fields. Spaces at the ends count here, although
 * exhibitionOfCasting trims them later.
 */
const LONGEST_TEAM_NAME = 10;
const CRESTS = {
  blue: '/assets/ui/spectate/crest_celestial.webp',
  red: '/assets/ui/spectate/crest_demon.webp',
};

interface PickerProps {
  casting: Casting;
  /**
   * Takes the complete next casting, not a patch: a caller that doesn't spread the current one
   * loses the other fields.
   */
  onChange: (casting: Casting) => void;
}

/**
 * The mode goes through changeMode, which also selects the first blue seat again, while the level
 * of play replaces a single field. The random button shuffles the ids of the whole catalog and
 * deals the first five to blue and the next five to red, so distinct ids never put one hero on
 * both sides.
 */
export function ExhibitionPicker({ casting, onChange }: PickerProps) {
  const modes = EXHIBITION_MODES.map((value) => ({ value, label: modeTitle(value) }));
  // Each id in BotRealmIds needs a pair of names: without one, the spread would throw while
  // rendering.
  const tiers = BotRealmIds.map((value: string) => ({ value, label: say(...aiTierNames(value)!) }));
  return (
    <>
      <div className={styles.sides}>
        {SIDES.map((team) => (
          <Side key={team} team={team} casting={casting} onChange={onChange} />
        ))}
      </div>
      <div className={styles.rules}>
        <Select
          hideLabel
          label={say('模式', 'Mode')}
          options={modes}
          value={casting.modeId}
          onChange={(modeId) => onChange(changeMode(casting, modeId))}
        />
        <Select
          hideLabel
          label={say('境界', 'Level of play')}
          options={tiers}
          value={casting.aiTier}
          onChange={(aiTier) => onChange({ ...casting, aiTier })}
        />
        <Button
          glyph="swap"
          onClick={() =>
            onChange(
              splitAtRandom(
                casting,
                UI_HEROES.map(({ id }) => id),
              ),
            )
          }
        >
          {say('随机分队', 'Random')}
        </Button>
      </div>
      <HeroPool casting={casting} onChange={onChange} />
    </>
  );
}

function Side({ team, casting, onChange }: PickerProps & { team: PlayTeam }) {
  const { names, seat } = casting;
  // The cut starts at the first pick, so a card's index is also its index in picks, as pickHero
  // needs. With a team size of 3, seats 0 to 2 are shown, and picks 3 and 4 are kept for a larger
  // mode.
  const heroes = seatedHeroes(casting, team).map(getUiHero);
  return (
    <section className={styles.side} data-tone={SIDE_TONES[team]}>
      <header>
        <Picture src={CRESTS[team]} className={styles.crest} />
        <TextField
          hideLabel
          label={team === 'blue' ? say('蓝方队名', 'Blue team name') : say('红方队名', 'Red team name')}
          maxLength={LONGEST_TEAM_NAME}
          value={names[team]}
          onChange={(name) => onChange({ ...casting, names: { ...names, [team]: name } })}
        />
        <p className={text.soft}>{say('点击槽位后从下方点选仙将', 'Select slot, then pick hero')}</p>
      </header>
      <div className={styles.seats}>
        {heroes.map((hero, index) => (
          <Card
            // biome-ignore lint/suspicious/noArrayIndexKey: a seat is its place.
            key={index}
            tone={SIDE_TONES[team]}
            className={styles.tile}
            selected={seat.team === team && seat.index === index}
            onClick={() => onChange({ ...casting, seat: { team, index } })}
          >
            {/* The match assigns the lanes according to the heroes. */}
            <small className={text.oneLine}>{say(`${index + 1}号位`, `Seat ${index + 1}`)}</small>
            <HeroAvatar heroId={hero.id} size={56} frame={team} className={styles.face} />
            <span className={text.oneLine}>{say(hero.nameZh, hero.nameEn)}</span>
          </Card>
        ))}
      </div>
    </section>
  );
}

/**
 * Clicking a hero puts it in the selected seat without checking whether it is seated already, so
 * one hero may play for both teams. The highlight follows the selected seat alone; the tags tell
 * of the other seats.
 */
function HeroPool({ casting, onChange }: PickerProps) {
  const { picks, seat } = casting;
  // Cut to the team size, so a hero in a seat that the mode doesn't use gets no tag.
  const [blue, red] = [seatedHeroes(casting, 'blue'), seatedHeroes(casting, 'red')];
  return (
    <div className={styles.pool}>
      {UI_HEROES.map(({ id, nameZh, nameEn, role }) => (
        <Card
          key={id}
          className={styles.tile}
          title={say(`${nameZh} (${ROLE_NAMES_ZH[role]})`, `${nameEn} (${role})`)}
          selected={picks[seat.team][seat.index] === id}
          onClick={() => onChange(pickHero(casting, id))}
        >
          <HeroAvatar heroId={id} size={80} shape="square" className={styles.face} />
          <span className={text.oneLine}>{say(nameZh, nameEn)}</span>
          <SideTag isBlue={blue.includes(id)} isRed={red.includes(id)} />
        </Card>
      ))}
    </div>
  );
}

/**
 * Blue is tested first, and the case of both sides then overrides tone and word. A hero in both
 * teams gets a gold "B/R", one in red alone a red-side "R".
 */
function SideTag({ isBlue, isRed }: { isBlue: boolean; isRed: boolean }) {
  if (!isBlue && !isRed) return null;
  const side = isBlue ? 'blue' : 'red';
  const word = isBlue ? say('蓝', 'B') : say('红', 'R');
  return (
    <Badge tone={isBlue && isRed ? 'gold' : SIDE_TONES[side]} className={styles.tag}>
      {isBlue && isRed ? say('双', 'B/R') : word}
    </Badge>
  );
}
