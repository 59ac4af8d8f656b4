/*
 * The views around the hero on show: his plaque, the arrows to his neighbours, the strip of all
 * heroes and the tools of the stage. They keep no state of their own. All of them read one
 * carousel and call its methods on a click, so they stay in step as long as they are given the
 * same one. The choice of a skin is the exception and goes to a callback.
 */
import { SkinChips } from '#app/lobby/pictures/skin-chips.tsx';
import { UI_HEROES } from '#catalog/heroes/hero-catalog';
import { ROLE_NAMES_ZH } from '#catalog/heroes/hero-record';
import { Button, IconButton } from '#ui/controls/button.tsx';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { Icon } from '#ui/icons/icons.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { OrnamentDivider } from '#ui/ornaments/plaques.tsx';
import text from '#ui/theme/text.module.css';
import styles from './hero-views.module.css';
import type { HeroCarousel } from './use-hero-carousel';

interface CarouselProps {
  carousel: HeroCarousel;
}

/** The name of the hero on the pedestal. */
export function HeroPlaque({
  carousel,
  onSelectSkin,
}: CarouselProps & { onSelectSkin: (skinId: string) => void }) {
  // The key on the plaque's outer element makes React build it anew for each hero instead of
  // patching the old one, so nothing inside carries over and CSS animations start again. Skin
  // chips appear only from two skins upwards, since a single one leaves no choice.
  const { say } = useI18n();
  const { hero, skin } = carousel;
  return (
    <div key={hero.id} className={styles.plaque}>
      <p className={styles.title}>{say(hero.titleZh, hero.titleEn)}</p>
      <h1 className={text.lettering}>{say(hero.nameZh, hero.nameEn)}</h1>
      <p className={styles.role}>
        <Icon folder="roles" name={hero.role} size={20} />
        {say(`${ROLE_NAMES_ZH[hero.role]} · ${hero.lanesZh}`, `${hero.role} · ${hero.lanesEn}`)}
      </p>
      <OrnamentDivider className={styles.wordy} />
      <p className={styles.lore}>{say(hero.loreZh, hero.loreEn)}</p>
      {hero.skins.length > 1 && <SkinChips heroId={hero.id} skinId={skin.id} onSelect={onSelectSkin} />}
    </div>
  );
}

/**
 * The number is both the direction and the step: its sign picks the glyph and the label, and its
 * value goes to the carousel unchanged.
 */
export function HeroStep({ carousel, by }: CarouselProps & { by: -1 | 1 }) {
  const { say } = useI18n();
  const label = by < 0 ? say('上一位仙将', 'Previous hero') : say('下一位仙将', 'Next hero');
  return <IconButton glyph={by < 0 ? 'back' : 'forward'} label={label} onClick={() => carousel.step(by)} />;
}

/**
 * Shows the heroes in the order of the catalog. The one on show is marked twice, as pressed for
 * screen readers and as active on his avatar, and both marks compare with the carousel's hero, not
 * with a choice kept here.
 */
export function HeroStrip({ carousel }: CarouselProps) {
  const { say } = useI18n();
  return (
    <div className={styles.strip}>
      {UI_HEROES.map(({ id, nameZh, nameEn }) => (
        <button
          key={id}
          type="button"
          title={say(nameZh, nameEn)}
          aria-pressed={id === carousel.hero.id}
          onClick={() => carousel.goTo(id)}
        >
          <HeroAvatar heroId={id} size={32} active={id === carousel.hero.id} />
        </button>
      ))}
    </div>
  );
}

/**
 * The two toggles send the opposite of the value they were drawn with, and show that value as
 * pressed.
 */
export function StageTools({ carousel, withCamera }: CarouselProps & { withCamera?: boolean }) {
  const { say } = useI18n();
  // The button for the next move needs isAlive, and the camera button needs withCamera as well.
  // Until the carousel names a camera, that button reads 3/4.
  const { advances, camera, isAlive, stage } = carousel;
  return (
    <>
      <IconButton
        glyph={advances ? 'lotus_pause' : 'lotus_play'}
        label={say('自动轮播', 'Auto-advance')}
        aria-pressed={advances}
        onClick={() => carousel.setAdvances(!advances)}
      />
      <IconButton
        glyph="mirror"
        label={say('2D 立绘', '2D picture')}
        aria-pressed={stage.flat}
        onClick={() => carousel.setFlat(!stage.flat)}
      />
      {isAlive && (
        <IconButton glyph="salute" label={say('演武', 'Next move')} onClick={carousel.playNextClip} />
      )}
      {isAlive && withCamera && (
        <Button size="small" variant="quiet" glyph="camera" onClick={carousel.turnCamera}>
          {camera ? say(camera.zh, camera.en) : '3/4'}
        </Button>
      )}
    </>
  );
}
